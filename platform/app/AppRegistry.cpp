/*
 * Keeps the application's settings as keys of one section in an ini file, to which the reading and
 * changing methods pass their arguments and whose results they return unchanged.
 */
#include "platform/app/AppRegistry.h"

namespace Tizen::App {
namespace {

constexpr char const* section = "Application";

} // namespace

AppRegistry::AppRegistry() {
    _file.Construct("/Home/app-registry.ini", true);
    // The result is ignored, as a file from an earlier run may already hold the section.
    _file.AddSection(section);
}

result AppRegistry::Get(Base::String const& key, Base::String& value) const {
    return _file.GetValue(section, key, value);
}

result AppRegistry::Set(Base::String const& key, Base::String const& value) {
    return _file.SetValue(section, key, value);
}

result AppRegistry::Add(Base::String const& key, Base::String const& value) {
    return _file.AddValue(section, key, value);
}

result AppRegistry::Remove(Base::String const& key) {
    return _file.RemoveValue(section, key);
}

} // namespace Tizen::App
