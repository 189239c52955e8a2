#pragma once

#include "cstl/Singleton.h"

#include <cstdint>

namespace notify {

/// Reminds the player to come back: it schedules local notifications whenever the game goes to the
/// background, and cancels them on its return. A start-up step owns it. UI thread only.
class GameNotify : public cstl::Singleton<GameNotify> {
public:
    GameNotify();
    /// Leaves what is scheduled.
    ~GameNotify();

    /// Counted from each departure to the background; 0 is no reminder.
    void setComeBackTime(unsigned seconds) { _comeBackDelay = seconds; }

    /// Both are counted from now.
    void setTimeToManaRestore(unsigned seconds);
    void setTimeToTournamentTimeout(unsigned seconds);

private:
    void _onBecomeBackground();
    void _onBecomeForeground();

    uint32_t _comeBackDelay = 0;
    /// Seconds on the engine's clock.
    uint32_t _manaRestoreTime = 0;
    uint32_t _tournamentTimeoutTime = 0;
};

} // namespace notify
