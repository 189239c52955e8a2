/*
 * Stores settings as text in a registry file and reads the phone's own settings. Integers and
 * colours are turned into text and go through SetRegString() and GetRegString(), which do the file
 * work. The overloads without a path get theirs from _defaultPath(), which builds it on first use,
 * so callers need not call InitRegFilePath() first. The getters for the phone's settings do not
 * touch the file.
 */
#include "apps/ocarina/NLib.h"

#include "platform/app/App.h"
#include "platform/base/Numbers.h"
#include "platform/io/Registry.h"
#include "platform/system/SettingInfo.h"

#include <algorithm>

namespace ocarina {

using Tizen::Io::Registry;
using Tizen::System::SettingInfo;

bool NLib::SetRegString(String const& path, String const& section, String const& key, String const& value) {
    Registry registry;
    // The section must exist before a value can be put into it.
    if (IsFailed(registry.Construct(path, true)) || !EnsureSection(registry, section)) {
        return false;
    }
    // Tries to change an existing value first, and adds the key only if that fails.
    if (IsFailed(registry.SetValue(section, key, value)) &&
        IsFailed(registry.AddValue(section, key, value))) {
        return false;
    }
    // The write counts as done only once the flush has succeeded.
    return !IsFailed(registry.Flush());
}

bool NLib::SetRegString(String const& section, String const& key, String const& value) {
    return SetRegString(_defaultPath(), section, key, value);
}

bool NLib::GetRegString(String const& path, String const& section, String const& key, String& value,
                        String const& defaultValue) {
    Registry registry;
    if (IsFailed(registry.Construct(path, true)) || IsFailed(registry.GetValue(section, key, value))) {
        // Replaces whatever the failed read may have left in `value`.
        value = defaultValue;
        return false;
    }
    return true;
}

bool NLib::GetRegString(String const& section, String const& key, String& value, String const& defaultValue) {
    return GetRegString(_defaultPath(), section, key, value, defaultValue);
}

bool NLib::SetRegInt(String const& path, String const& section, String const& key, int value) {
    return SetRegString(path, section, key, Integer::ToString(value));
}

bool NLib::SetRegInt(String const& section, String const& key, int value) {
    return SetRegInt(_defaultPath(), section, key, value);
}

bool NLib::GetRegInt(String const& path, String const& section, String const& key, int& value,
                     int defaultValue) {
    String text;
    // The text default is not used: on failure the integer default is set below.
    if (!GetRegString(path, section, key, text, "")) {
        value = defaultValue;
        return false;
    }
    Integer::Parse(text, value);
    // True means that a text was read, not that it was a number. A caller that wants a fallback
    // for such a text sets `value` beforehand.
    return true;
}

bool NLib::GetRegInt(String const& section, String const& key, int& value, int defaultValue) {
    return GetRegInt(_defaultPath(), section, key, value, defaultValue);
}

bool NLib::SetRegColor(String const& path, String const& section, String const& key, Color color) {
    // The longest text, 255,255,255,255, has 15 characters.
    constexpr int maxLength = 16;
    return SetRegString(
        path, section, key,
        String::Format(maxLength, "%d,%d,%d,%d", color.red, color.green, color.blue, color.alpha));
}

bool NLib::SetRegColor(String const& section, String const& key, Color color) {
    return SetRegColor(_defaultPath(), section, key, color);
}

bool NLib::GetRegColor(String const& section, String const& key, Color& color, Color defaultColor) {
    String text;
    if (!GetRegString(section, key, text, "")) {
        color = defaultColor;
        return false;
    }
    ArrayListT<int> const numbers = ParseColor(text, ",");
    auto const component = [&](int index) {
        // A text of 10,20 gives 10, 20, 255, 255. The cast keeps the low eight bits, so 300
        // becomes 44.
        return static_cast<std::uint8_t>(numbers.GetAt(index) ? *numbers.GetAt(index) : 255);
    };
    color = {component(0), component(1), component(2), component(3)};
    return true;
}

void NLib::InitRegFilePath() {
    // The path is built once and kept for later calls.
    if (__strRegFilePath.IsEmpty()) {
        __strRegFilePath = Tizen::App::App::GetAppDataPath() + "info.ini";
    }
}

bool NLib::EnsureSection(Registry& registry, String const& section) {
    ArrayListT<String> const names = registry.GetAllSectionNamesN();
    // The section is added only if the search does not find it.
    return std::ranges::find(names, section) != names.end() || !IsFailed(registry.AddSection(section));
}

ArrayListT<String> NLib::Split(String const& text, String const& separator) {
    ArrayListT<String> pieces;
    int start = 0;
    // Each search resumes one character after the last match, so the separator must be one
    // character long. Empty pieces are kept: a,,b gives three, which holds later components in
    // their places.
    for (int end; (end = text.IndexOf(separator, start)) != String::NotFound; start = end + 1) {
        pieces.Add(text.SubString(start, end - start));
    }
    // The rest after the last separator, or the whole text if there was none.
    pieces.Add(text.SubString(start));
    return pieces;
}

ArrayListT<int> NLib::ParseColor(String const& text, String const& separator) {
    ArrayListT<int> numbers;
    for (String const& piece : Split(text, separator)) {
        // Set anew for each piece, so one that is no number becomes 255 and does not repeat its
        // neighbour: 10,x,30 gives 10, 255, 30.
        int number = 255;
        Integer::Parse(piece, number);
        numbers.Add(number);
    }
    return numbers;
}

String const& NLib::_defaultPath() {
    InitRegFilePath();
    return __strRegFilePath;
}

bool NLib::GetSettingBool(String const& key) {
    // The starting value is the answer when the query does not write one.
    bool value = false;
    SettingInfo::GetValue(key, value);
    return value;
}

int NLib::GetSettingInt(String const& key) {
    int value = 0;
    SettingInfo::GetValue(key, value);
    return value;
}

bool NLib::IsGpsEnabled() {
    return GetSettingBool(SettingInfo::Gps);
}

bool NLib::IsSilentMode() {
    return GetSettingBool(SettingInfo::SilentMode);
}

int NLib::GetMediaVolume() {
    return GetSettingInt(SettingInfo::MediaVolume);
}

int NLib::GetSystemVolume() {
    return GetSettingInt(SettingInfo::SystemVolume);
}

int NLib::GetNotificationVolume() {
    return GetSettingInt(SettingInfo::NotificationVolume);
}

int NLib::GetRingtoneVolume() {
    return GetSettingInt(SettingInfo::RingtoneVolume);
}

int NLib::GetPlayerVolume() {
    // The phone's 15 steps reach 99 of the player's 100.
    constexpr float volumePerStep = 6.6f;
    // The fraction is dropped: step 7 gives 46.2, which becomes 46.
    return static_cast<int>(static_cast<float>(GetRingtoneVolume()) * volumePerStep);
}

} // namespace ocarina
