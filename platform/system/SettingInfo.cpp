/*
 * Looks a key up in a table of defaults, then lets the settings file override the value. The
 * integer and boolean forms get their text through the string form and convert it, so all three
 * share one lookup and one set of known keys.
 */
#include "platform/system/SettingInfo.h"

#include "platform/base/Numbers.h"
#include "platform/io/Registry.h"

namespace Tizen::System {
namespace {

constexpr int maxVolume = 15;

constexpr std::pair<char const*, char const*> defaults[] = {
    {SettingInfo::DeviceName, "Linux desktop"},
    {SettingInfo::Gps, "1"},
    {SettingInfo::SilentMode, "0"},
    {SettingInfo::MediaVolume, "12"},
    {SettingInfo::SystemVolume, "12"},
    {SettingInfo::NotificationVolume, "12"},
    {SettingInfo::RingtoneVolume, "12"},
};

} // namespace

result SettingInfo::GetValue(Base::String const& key, Base::String& value) {
    for (auto const& [name, defaultValue] : defaults) {
        if (key == name) {
            // The default goes in first, and the results of opening and reading the file are
            // ignored: having no file or entry is not a failure.
            value = defaultValue;
            Io::Registry settings;
            settings.Construct("/Home/phone-settings.ini", false);
            settings.GetValue("Settings", key, value);
            return Result::Success;
        }
    }
    return Result::ObjectNotFound;
}

result SettingInfo::GetValue(Base::String const& key, int& value) {
    Base::String text;
    result const found = GetValue(key, text);
    int number = 0;
    // The volume limit holds for every key read as a number, so a 16 is an `InvalidFormat`.
    if (IsFailed(found) || IsFailed(Base::Integer::Parse(text, number)) || number < 0 || number > maxVolume) {
        return IsFailed(found) ? found : Result::InvalidFormat;
    }
    value = number;
    return Result::Success;
}

result SettingInfo::GetValue(Base::String const& key, bool& value) {
    int number = 0;
    result const found = GetValue(key, number);
    if (!IsFailed(found)) {
        value = number != 0;
    }
    return found;
}

} // namespace Tizen::System
