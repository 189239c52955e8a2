#pragma once

#include "platform/io/Registry.h"

namespace Tizen::App {

/// The application's own settings, in data/app-registry.ini. `UiApp::Execute` saves them when the application
/// ends. UI thread only. An empty key is an `InvalidArgument`.
class AppRegistry {
public:
    /// Reads the file; without a usable one the registry works in memory, and only `Save` fails.
    AppRegistry();

    // All but `Add` answer `KeyNotFound` for a missing key, and then change nothing.
    result Get(Base::String const& key, Base::String& value) const;
    result Set(Base::String const& key, Base::String const& value);
    result Add(Base::String const& key, Base::String const& value);
    result Remove(Base::String const& key);

    result Save() { return _file.Flush(); }

private:
    Io::Registry _file;
};

} // namespace Tizen::App
