#pragma once

#include "datamng/ExtPtr.h"

namespace datamng {

namespace detail {

/// Blocks until the file that `file` names is completely loaded, with all it refers to.
bool ensureLoaded(ExtPointerData const& file);
void logWrongRoot(char const* name);

} // namespace detail

/// The file of this name, loaded now unless it was already. Null, with an error logged, when it is missing or
/// damaged, or when its root is no `T`.
template <class T = char>
ExtPtr<T> loadFile(char const* name) {
    ExtPtr<T> file(name);
    if (!detail::ensureLoaded(file)) {
        file.reset();
    } else if (!file.getChecked()) {
        detail::logWrongRoot(name);
        file.reset();
    }
    return file;
}

} // namespace datamng
