#pragma once

#include "cstl/Singleton.h"
#include "platform/system/Alarm.h"

#include <map>
#include <string>

namespace os::tizen {

/// Shows texts in the phone's notification tray at later moments, with one platform alarm that is always set
/// to the earliest. A start-up step owns the instance. UI thread only.
class LocalNotificationManager final : public cstl::Singleton<LocalNotificationManager>,
                                       private Tizen::System::IAlarmEventListener {
public:
    static constexpr size_t maxTextBytes = 1023;

    LocalNotificationManager();
    ~LocalNotificationManager() override;

    /// A longer text is cut between two characters.
    void add(unsigned seconds, char const* utf8Text);
    /// Drops every pending text.
    void clear();

    size_t pendingCount() const { return _pending.size(); }

private:
    void OnAlarmExpired(Tizen::System::Alarm&) override;
    void _postDueTexts();
    void _setAlarm();

    Tizen::System::Alarm _alarm;
    std::multimap<Tizen::Base::DateTime, std::string> _pending;
};

} // namespace os::tizen
