#include "os/tizen/LocalNotificationManager.h"

#include "os/tizen/Tackle.h"
#include "ovs/Log.h"
#include "platform/system/NotificationManager.h"
#include "platform/system/SystemTime.h"

namespace os::tizen {
namespace {

using Tizen::System::SystemTime;

constexpr char const* logChannel = "os.tizen.LocalNotificationManager";

std::string_view cutBetweenCharacters(std::string_view utf8, size_t maxBytes) {
    auto const continuesCharacter = [&](size_t index) { return (utf8[index] & 0xC0) == 0x80; };
    while (maxBytes > 0 && maxBytes < utf8.size() && continuesCharacter(maxBytes)) {
        --maxBytes;
    }
    return utf8.substr(0, maxBytes);
}

} // namespace

LocalNotificationManager::LocalNotificationManager() {
    _alarm.Construct(*this);
    alarmWentOffEvent.connect(this, &LocalNotificationManager::_postDueTexts);
}

LocalNotificationManager::~LocalNotificationManager() {
    alarmWentOffEvent.disconnect(this, &LocalNotificationManager::_postDueTexts);
}

void LocalNotificationManager::add(unsigned seconds, char const* utf8Text) {
    Tizen::Base::DateTime moment = SystemTime::GetCurrentTime();
    moment.AddSeconds(seconds);
    _pending.emplace(moment, cutBetweenCharacters(utf8Text ? utf8Text : "", maxTextBytes));
    _setAlarm();
}

void LocalNotificationManager::clear() {
    _alarm.Cancel();
    for (auto const& [moment, text] : _pending) {
        OVS_LOG_REPORT(logChannel) << "Notification alarm removed at " << moment.ToString().ToUtf8();
    }
    _pending.clear();
}

void LocalNotificationManager::OnAlarmExpired(Tizen::System::Alarm&) {
    alarmWentOffEvent.emit();
}

void LocalNotificationManager::_postDueTexts() {
    auto const firstLater = _pending.upper_bound(SystemTime::GetCurrentTime());
    for (auto due = _pending.begin(); due != firstLater; due = _pending.erase(due)) {
        Tizen::Shell::NotificationManager().Notify(due->second);
    }
    _setAlarm();
}

void LocalNotificationManager::_setAlarm() {
    if (!_pending.empty()) {
        Tizen::Base::DateTime const& earliest = _pending.begin()->first;
        _alarm.Set(earliest);
        OVS_LOG_REPORT(logChannel) << "Notification alarm set at " << earliest.ToString().ToUtf8();
    }
}

} // namespace os::tizen
