#pragma once

#include "cstl/Saturate.h"
#include "cstl/WeakHandle.h"
#include "lua/system/CallFrame.h"
#include "lua/wrap/Messenger.h"

#include <initializer_list>

namespace lua::wrap {

/// The member through which a native override reaches its Lua function:
///
///     struct Timer final : gmp::HDL_TIMER {
///         void OnTimer(float elapsed) override {
///             _luawrap_OnTimerMessenger.callPure("gmp::HDL_TIMER::OnTimer", elapsed);
///         }
///
///         lua::wrap::MessengerSlot _luawrap_OnTimerMessenger;
///     };
///
/// A destroyed messenger counts as unset. The handler may destroy the slot's object, so a call should be the
/// last thing that an override does. A call from any thread but Lua's is dropped: the caller has to queue it.
class MessengerSlot {
public:
    /// Whether there is a handler, and the caller may enter Lua.
    bool isCallable() const { return system::isLuaThread() && _messenger && _messenger->handler().isSet(); }

    /// Gives the handler's result as an integer; 0 without a handler, after an error, and for what is no
    /// number.
    template <class... Args>
    int call(Args&&... args) const {
        if (!isCallable()) {
            return 0;
        }
        system::CallFrame frame(*system::lua_instance, _messenger->handler());
        (frame.pushArgument(std::forward<Args>(args)), ...);
        frame.call(1);
        return cstl::saturate<int>(frame.numberResult());
    }

    /// For a method that scripts must override: a missing handler is logged with the qualified `method` name.
    template <class... Args>
    int callPure(char const* method, Args&&... args) const {
        if (system::isLuaThread() && !isCallable()) {
            _logMissingHandler(method);
        }
        return call(std::forward<Args>(args)...);
    }

    /// The accessors that `bind::Class::messenger` binds.
    template <class T, auto Slot>
    static Messenger* get(T& object) {
        return (object.*Slot)._messenger.get();
    }

    template <class T, auto Slot>
    static void set(T& object, Messenger* messenger) {
        (object.*Slot)._messenger = messenger;
    }

private:
    static void _logMissingHandler(char const* method);

    cstl::WeakPtr<Messenger> _messenger;
};

/// Defines the Lua class that scripts derive from in order to override `methods`. For the `path`
/// "ui.InputHandler" its instances hold a `ui.luawrap.InputHandler` in their field `this`, made from the
/// argument of `construct`. `forwarded` are bound methods of that native class, which instances then offer
/// themselves.
void defineScriptClass(lua_State* state, std::string_view path, std::initializer_list<char const*> methods,
                       std::initializer_list<char const*> forwarded = {});

} // namespace lua::wrap
