#pragma once

#include "cstl/RefPtr.h"
#include "luax/Native.h"

namespace net {

/// A handle of an event's object that dies at the end of the scope. The poster may still hold the object
/// then, and will destroy it on its own thread, so scripts must not reach it any more.
template <class T>
class LentToScripts {
public:
    /// `object` may be null, and must outlive the loan.
    explicit LentToScripts(cstl::RefPtr<T> const& object)
        : _object(object.get()), _handle(luax::fromNative(_object)) {}
    LentToScripts(LentToScripts const&) = delete;
    LentToScripts& operator=(LentToScripts const&) = delete;

    ~LentToScripts() {
        if (_object) {
            cstl::notifyDestroyed(_object);
        }
    }

    luax::Object const& handle() const { return _handle; }

private:
    T* const _object;
    luax::Object const _handle;
};

} // namespace net
