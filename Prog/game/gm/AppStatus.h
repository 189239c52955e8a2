#pragma once

#include "cstl/Event.h"
#include "cstl/Singleton.h"
#include "platform/base/DateTime.h"

#include <optional>

namespace appStatus {

/// Notices returns from the background. UI thread only.
class AppStatus : public cstl::Singleton<AppStatus> {
public:
    AppStatus();
    ~AppStatus();

    /// From the return to the foreground until `update`; that frame lets no time pass.
    bool isJustResumed() const { return _justResumed; }
    void update(float /*elapsed*/) { _justResumed = false; }

    /// Fired on each return, with the whole seconds spent in the background.
    cstl::Event1<int> awakeEvent;

private:
    void _onForeground();
    void _onBackground();

    bool _justResumed = false;
    /// By the calendar, since the engine's clock stands still while the phone sleeps.
    std::optional<Tizen::Base::DateTime> _leftAt;
};

} // namespace appStatus
