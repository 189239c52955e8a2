/*
 * Reads, writes and deletes named text properties in the application's registry. Failures pass
 * through `check`, which logs the complaint with the property's name and turns the result code
 * into a bool. A successful change is saved at once, and a failed one skips the save; a null value
 * deletes the property.
 */
#include "game/propertyStorage/TizenPropertyStorage.h"

#include "os/tizen/Tackle.h"
#include "ovs/Log.h"
#include "platform/app/App.h"

namespace propertyStorage {
namespace {

constexpr char const* logChannel = "propertyStorage";

Tizen::App::AppRegistry& registry() {
    return *os::tizen::Tackle::configuration.app->GetAppRegistry();
}

bool check(result code, char const* complaint, char const* name) {
    if (Tizen::IsFailed(code)) {
        OVS_LOG_ERROR(logChannel) << complaint << name;
    }
    return !Tizen::IsFailed(code);
}

bool removeValue(char const* name) {
    return check(registry().Remove(name), "Error deleting property with name", name);
}

bool writeValue(char const* name, char const* value) {
    // `Set` answers `KeyNotFound` for a name that isn't there yet, so that code leads to `Add` and
    // is logged only if the `Add` fails too.
    switch (result const code = registry().Set(name, value)) {
    case Tizen::Result::KeyNotFound:
        return check(registry().Add(name, value), "Error creating property with name", name);
    case Tizen::Result::InvalidArgument:
        return check(code, "Bad value for property with name", name);
    default:
        return check(code, "Unknown error when setting property with name", name);
    }
}

} // namespace

char const* TizenPropertyStorage::getProperty(char const* name) {
    Tizen::Base::String value;
    if (!check(registry().Get(name, value), "Error getting property with name", name)) {
        return nullptr;
    }
    if (value.IsEmpty()) {
        OVS_LOG_ERROR(logChannel) << "Property " << name << " is empty";
        return nullptr;
    }
    // Held in a member because the caller gets a bare pointer, which lasts until the next
    // successful read or the end of this object.
    _result = value.ToUtf8();
    return _result.c_str();
}

void TizenPropertyStorage::setProperty(char const* name, char const* value) {
    if (value ? writeValue(name, value) : removeValue(name)) {
        check(registry().Save(), "Error saving property with name", name);
    }
}

} // namespace propertyStorage
