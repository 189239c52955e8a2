/*
 * Turns one delay and two stored deadlines into local notifications whenever the game goes to the
 * background. The deadlines are compared with the clock only at that moment, and a return to the
 * foreground clears what was scheduled.
 */
#include "game/notify/GameNotify.h"

#include "gprj/StringTranslator.h"
#include "os/tizen/LocalNotificationManager.h"
#include "ovs/Log.h"
#include "shell/Main.h"
#include "thread/Clock.h"

namespace notify {
namespace {

using crt::ext::main::becomeBackgroundEvent;
using crt::ext::main::becomeForegroundEvent;
using os::tizen::LocalNotificationManager;

// A UTF-16 unit needs at most three bytes, and a surrogate pair four for its two units. A text of
// 10 units thus gets 31 bytes, with the terminator.
constexpr size_t maxUtf8BytesPerUnit = 3;

uint32_t secondsNow() {
    return static_cast<uint32_t>(timer::getMilliseconds() / 1000);
}

void schedule(char const* key, uint32_t delay) {
    gprj::StringTranslator translator;
    translator.appendLoc(key);
    utils::Utf16 const* const text = translator.getText();

    std::string utf8(text ? utils::wideText(text).size() * maxUtf8BytesPerUnit + 1 : 0, '\0');
    if (!text || !utils::utf16Toutf8(text, utf8.data(), utf8.size())) {
        OVS_LOG_REPORT("notify") << "Failed to convert text string to utf8";
        return;
    }
    LocalNotificationManager::instance()->add(delay, utf8.c_str());
}

} // namespace

GameNotify::GameNotify() {
    // Reminders from an earlier run may still be waiting, since the destructor leaves them, so a
    // start clears them too.
    _onBecomeForeground();
    becomeBackgroundEvent.connect(this, &GameNotify::_onBecomeBackground);
    becomeForegroundEvent.connect(this, &GameNotify::_onBecomeForeground);
}

GameNotify::~GameNotify() {
    becomeBackgroundEvent.disconnect(this, &GameNotify::_onBecomeBackground);
    becomeForegroundEvent.disconnect(this, &GameNotify::_onBecomeForeground);
}

void GameNotify::setTimeToManaRestore(unsigned seconds) {
    _manaRestoreTime = secondsNow() + seconds;
}

void GameNotify::setTimeToTournamentTimeout(unsigned seconds) {
    _tournamentTimeoutTime = secondsNow() + seconds;
}

void GameNotify::_onBecomeBackground() {
    if (_comeBackDelay != 0) {
        schedule("Come back to game, please...", _comeBackDelay);
    }
    uint32_t const now = secondsNow();
    // A deadline that has passed, or was never set and is 0, gives no reminder, and the unsigned
    // difference can't wrap. With 60 seconds set at 100 the deadline is 160, so leaving at 130
    // schedules a delay of 30.
    if (now < _manaRestoreTime) {
        schedule("Mana is restored. Go kill more mages...", _manaRestoreTime - now);
    }
    if (now < _tournamentTimeoutTime) {
        schedule("Tournament is restored. Go kill more mages...", _tournamentTimeoutTime - now);
    }
}

void GameNotify::_onBecomeForeground() {
    LocalNotificationManager::instance()->clear();
}

} // namespace notify
