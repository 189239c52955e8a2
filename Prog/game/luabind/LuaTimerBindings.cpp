#include "gmp/Handlers.h"
#include "lua/bind/Namespace.h"
#include "lua/wrap/MessengerSlot.h"

using namespace lua::bind;

namespace gmp::luawrap {

/// A kernel timer whose `OnTimer` is a script's. A missing one is reported only once, and not in every frame.
struct HDL_TIMER final : gmp::HDL_TIMER {
    explicit HDL_TIMER(int priority) : gmp::HDL_TIMER(priority) {}

    void OnTimer(float elapsed) override {
        if (_luawrap_OnTimerMessenger.isCallable() || !std::exchange(_isReported, true)) {
            _luawrap_OnTimerMessenger.callPure("gmp::HDL_TIMER::OnTimer", elapsed);
        }
    }

    lua::wrap::MessengerSlot _luawrap_OnTimerMessenger;

private:
    bool _isReported = false;
};

} // namespace gmp::luawrap

void registerLuaTimerBindings(lua_State* state) {
    using gmp::luawrap::HDL_TIMER;
    Namespace(state, "gmp.luawrap")
        .beginClass<HDL_TIMER>("HDL_TIMER")
        .constructor<int>()
        .messenger<&HDL_TIMER::_luawrap_OnTimerMessenger>("OnTimer");
    lua::wrap::defineScriptClass(state, "gmp.HDL_TIMER", {"OnTimer"});
}
