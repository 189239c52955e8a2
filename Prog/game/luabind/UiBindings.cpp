/*
 * Binds the input classes and the on-screen keyboard for Lua, and lets scripts implement input
 * handlers and device listeners. Calls from a script go straight to the bound methods, while calls
 * from the engine arrive at a virtual method of a `luawrap` struct and pass through its messenger
 * to the script. The proxy's older device methods still work, but each logs a warning and then
 * calls its replacement on the input map. Several functions open the `ui` namespace in turn, so
 * opening it again must add to what is already there.
 */
#include "game/luabind/Registrars.h"
#include "game/ui/InputHandler.h"
#include "game/ui/InputProxy.h"
#include "game/ui/OnScreenKeyboard.h"
#include "lua/bind/Namespace.h"
#include "lua/wrap/MessengerSlot.h"
#include "ovs/Log.h"
#include "swf/FlashInstance.h"

using namespace lua::bind;

namespace ui::luawrap {

/// An input handler whose `processInput` is a script's.
struct InputHandler final : ui::InputHandler {
    // The first argument names the method for the messenger, and the four values follow in the
    // order in which the engine gave them.
    void processInput(int code, int value, float x, float y) override {
        _luawrap_processInputMessenger.callPure("ui::InputHandler::processInput", code, value, x, y);
    }

    // Filled by name: `bindInputHandler` ties it to the script's `processInput`.
    lua::wrap::MessengerSlot _luawrap_processInputMessenger;
};

/// Scripts know the devices listener under two names.
struct DevicesListener final : input::DevicesListener {
    // Passes the engine's notice on to the script, under the name that belongs to the `ui` scope.
    void onRealDeviceChange(uint32_t realDevice, bool isConnected) override {
        _luawrap_onRealDeviceChangeMessenger.callPure("ui::DevicesListener::onRealDeviceChange", realDevice,
                                                      isConnected);
    }

    lua::wrap::MessengerSlot _luawrap_onRealDeviceChangeMessenger;
};

} // namespace ui::luawrap

namespace ui::input::luawrap {

// The twin of the struct above for the other scope. The two differ only in the name given to
// `callPure`, but they must be separate types, since each is bound as a class of its own.
struct DevicesListener final : input::DevicesListener {
    void onRealDeviceChange(uint32_t realDevice, bool isConnected) override {
        _luawrap_onRealDeviceChangeMessenger.callPure("ui::input::DevicesListener::onRealDeviceChange",
                                                      realDevice, isConnected);
    }

    lua::wrap::MessengerSlot _luawrap_onRealDeviceChangeMessenger;
};

} // namespace ui::input::luawrap

namespace {

using ui::InputAdaptor;
using ui::InputMap;
using ui::InputProxy;
using ui::OnScreenKeyboard;
using ui::input::VirtualDeviceMap;

// `getState` is wrapped so that scripts receive the state as a plain 32-bit number, and the other
// methods are bound as they are.
void bindAdaptor(lua_State* state) {
    Namespace(state, "ui")
        .beginClass<InputAdaptor>("InputAdaptor")
        .method<&InputAdaptor::setDevice>("setDevice")
        .method<&InputAdaptor::getDevice>("getDevice")
        .method<&InputAdaptor::setState>("setState")
        .method("getState", [](InputAdaptor& self) { return static_cast<uint32_t>(self.getState()); })
        .method<&InputAdaptor::addInputCode>("addInputCode")
        .method<&InputAdaptor::delInputCode>("delInputCode")
        .method<&InputAdaptor::clearCodes>("clearCodes")
        .method<&InputAdaptor::hasInputCodes>("hasInputCodes")
        .method<&InputAdaptor::addFlashInstanceCharacterHandler, NilAllowed>(
            "addFlashInstanceCharacterHandler")
        .method<&InputAdaptor::setCursorRect>("setCursorRect")
        .method<&InputAdaptor::clearCursorRect>("clearCursorRect")
        .method<&InputAdaptor::isValid>("isValid")
        .method<&InputAdaptor::isValidCursor>("isValidCursor");
}

// Two namespaces are needed here: `VirtualDeviceMap` belongs to `ui.input`, and `InputMap` to
// `ui`.
void bindMaps(lua_State* state) {
    Namespace(state, "ui.input")
        .beginClass<VirtualDeviceMap>("VirtualDeviceMap")
        .method<&VirtualDeviceMap::clear>("clear")
        .method<&VirtualDeviceMap::add>("add")
        .method<&VirtualDeviceMap::del>("del")
        .method<&VirtualDeviceMap::has>("has")
        .method<&VirtualDeviceMap::size>("size")
        .method<&VirtualDeviceMap::item>("item")
        .method<&VirtualDeviceMap::swapWith>("swapWith");

    Namespace(state, "ui")
        .beginClass<InputMap>("InputMap")
        .method<&InputMap::resetVirtualDevicesToDefault>("resetVirtualDevicesToDefault")
        .method<&InputMap::resetVirtualDevicesToNone>("resetVirtualDevicesToNone")
        // Read with its sign, so that a negative index is out of range and not 0.
        .method("getVirtualDevice", [](InputMap& self, int device) { return self.getVirtualDevice(device); })
        .method<&InputMap::setVirtualDeviceAsRealDevice>("setVirtualDeviceAsRealDevice")
        .method<&InputMap::getOneRealDeviceByVirtualDevice>("getOneRealDeviceByVirtualDevice")
        .method<&InputMap::swapVirtualDeviceMaps>("swapVirtualDeviceMaps")
        .method<&InputMap::getFirstVirtualDeviceByRealDevice>("getFirstVirtualDeviceByRealDevice")
        .method<&InputMap::enableAllRealDevices>("enableAllRealDevices")
        .method<&InputMap::setRealDeviceEnabled>("setRealDeviceEnabled")
        .method<&InputMap::isRealDeviceEnabled>("isRealDeviceEnabled")
        .method<&InputMap::setRealDeviceInputCodeSens>("setRealDeviceInputCodeSens")
        .method<&InputMap::setAllRealDevicesInputCodeSens>("setAllRealDevicesInputCodeSens")
        .method<&InputMap::setAllRealDevicesAllInputCodesSens>("setAllRealDevicesAllInputCodesSens")
        .method<&InputMap::isRealDeviceConnected>("isRealDeviceConnected")
        .method<&InputMap::setDevicesListener, NilAllowed>("setDevicesListener")
        .method<&InputMap::getDevicesListener>("getDevicesListener");
}

/// The proxy's map, after a warning that `method` has moved there. `how` is "the same" or "the same from".
InputMap& mapForObsolete(InputProxy& proxy, char const* method, char const* how, char const* replacement) {
    // For `setDeviceMap` the text reads "ui::InputProxy::setDeviceMap() is obsolete and will be
    // removed, use the same ui::InputProxy::getInputMap().swapVirtualDeviceMaps() instead". The
    // names are only text, so nothing checks them against the method that the caller goes on to
    // call.
    OVS_LOG_WARNING(InputProxy::logChannel)
        << "ui::InputProxy::" << method << "() is obsolete and will be removed, use " << how
        << " ui::InputProxy::getInputMap()." << replacement << "() instead";
    // Returned by reference, so that callers can chain the replacement and change the proxy's own
    // map.
    return proxy.getInputMap();
}

// Each old name takes its old arguments and hands them on in the same order to the map's method.
// In each lambda the replacement stands twice, as a string for the warning and as the real call,
// and the two have to be kept in step.
void bindObsoleteMethods(Class<InputProxy>& proxy) {
    // The only one of these methods that gives the script a result, the real device found by the
    // map.
    proxy.method("getDeviceMap", [](InputProxy& self, uint32_t device) {
        return mapForObsolete(self, "getDeviceMap", "the same", "getOneRealDeviceByVirtualDevice")
            .getOneRealDeviceByVirtualDevice(device);
    });
    // Despite the `set` in its name, this calls the map's swap, with both devices passed on as
    // they came.
    proxy.method("setDeviceMap", [](InputProxy& self, uint32_t first, uint32_t second) {
        mapForObsolete(self, "setDeviceMap", "the same", "swapVirtualDeviceMaps")
            .swapVirtualDeviceMaps(first, second);
    });
    proxy.method("resetDeviceMap", [](InputProxy& self) {
        mapForObsolete(self, "resetDeviceMap", "the same", "resetVirtualDevicesToDefault")
            .resetVirtualDevicesToDefault();
    });
    proxy.method("setDeviceMask", [](InputProxy& self, uint32_t device, bool enabled) {
        mapForObsolete(self, "setDeviceMask", "the same", "setRealDeviceEnabled")
            .setRealDeviceEnabled(device, enabled);
    });
    // Clearing the mask means enabling all real devices, the counterpart of `setDeviceMask` above,
    // which switches a single one.
    proxy.method("resetDeviceMask", [](InputProxy& self) {
        mapForObsolete(self, "resetDeviceMask", "the same", "enableAllRealDevices").enableAllRealDevices();
    });
    // Here and in the two methods below, the warning says "the same from", while the methods above
    // say "the same". The code comes before the device in the argument list, and the replacement
    // takes them in that order too.
    proxy.method("setInputCodeSens",
                 [](InputProxy& self, int code, uint32_t device, float press, float release) {
                     mapForObsolete(self, "setInputCodeSens", "the same from", "setRealDeviceInputCodeSens")
                         .setRealDeviceInputCodeSens(code, device, press, release);
                 });
    proxy.method("setInputCodeSensForAllDevices", [](InputProxy& self, int code, float press, float release) {
        mapForObsolete(self, "setInputCodeSensForAllDevices", "the same from",
                       "setAllRealDevicesInputCodeSens")
            .setAllRealDevicesInputCodeSens(code, press, release);
    });
    proxy.method("setInputCodeSensForAllDevicesAllCodes", [](InputProxy& self, float press, float release) {
        mapForObsolete(self, "setInputCodeSensForAllDevicesAllCodes", "the same from",
                       "setAllRealDevicesAllInputCodesSens")
            .setAllRealDevicesAllInputCodesSens(press, release);
    });
}

// `getInputMap` is a plain function, so a script needs no proxy in hand to call it, and it gives
// null while there is no proxy instance. `getAdapter` is also plain and takes the handler as its
// argument; its script name is spelt differently from the engine's `getAdaptor`. The obsolete
// methods are added last, through `with`, to the same class.
void bindProxy(lua_State* state) {
    Namespace(state, "ui")
        .beginClass<InputProxy>("InputProxy")
        .singleton("instance")
        .function("getInputMap",
                  [] { return InputProxy::instance() ? &InputProxy::instance()->getInputMap() : nullptr; })
        .function("getAdapter", [](ui::InputHandler& handler) { return &handler.getAdaptor(); })
        .method<&InputProxy::addHandler>("addHandler")
        .method<&InputProxy::delHandler>("delHandler")
        .method<&InputProxy::addCursorHandler>("addCursorHandler")
        .method<&InputProxy::delCursorHandler>("delCursorHandler")
        .method<&InputProxy::isDefaultUi>("isDefaultUi")
        .with(bindObsoleteMethods);
}

// Here `instance` is a function that calls `acquireForScripts`, not the `singleton` binding that
// `InputProxy` uses, so fetching the keyboard runs the engine's acquiring step.
void bindKeyboard(lua_State* state) {
    Namespace(state, "ui")
        .beginClass<OnScreenKeyboard>("OnScreenKeyboard")
        .function<&OnScreenKeyboard::acquireForScripts>("instance")
        .method<&OnScreenKeyboard::show>("show")
        .method<&OnScreenKeyboard::hide>("hide")
        .method<&OnScreenKeyboard::visible>("visible")
        .method<&OnScreenKeyboard::setCharAddCallback, NilAllowed>("setCharAddCallback")
        .method<&OnScreenKeyboard::setCharDeleteCallback, NilAllowed>("setCharDeleteCallback")
        .method<&OnScreenKeyboard::setKeyboardCloseCallback, NilAllowed>("setKeyboardCloseCallback");
}

// Binds the C++ side in `ui.luawrap` and the class for scripts as `ui.InputHandler`. The using
// declaration makes the bare name mean the `luawrap` struct, so the engine's base has to be
// written in full.
void bindInputHandler(lua_State* state) {
    using ui::luawrap::InputHandler;
    Namespace(state, "ui.luawrap")
        .beginClass<InputHandler>("InputHandler")
        .base<ui::InputHandler>()
        .constructor<>()
        .messenger<&InputHandler::_luawrap_processInputMessenger>("processInput");
    lua::wrap::defineScriptClass(state, "ui.InputHandler", {"processInput"});
}

// Serves both device listeners. With the scope "ui.input" the bound class goes into
// "ui.input.luawrap" and the script class becomes "ui.input.DevicesListener". Both get the same
// engine base, whichever scope they are in.
template <class Listener>
void bindDevicesListener(lua_State* state, std::string const& scope) {
    Namespace(state, scope + ".luawrap")
        .beginClass<Listener>("DevicesListener")
        .template base<ui::input::DevicesListener>()
        .template constructor<>()
        .template messenger<&Listener::_luawrap_onRealDeviceChangeMessenger>("onRealDeviceChange");
    lua::wrap::defineScriptClass(state, scope + ".DevicesListener", {"onRealDeviceChange"});
}

} // namespace

void registerUiBindings(lua_State* state) {
    bindAdaptor(state);
    bindMaps(state);
    bindProxy(state);
    bindKeyboard(state);
    bindInputHandler(state);
    // The type and the scope must match in these two calls, because each struct carries its own
    // scope's name in its `callPure` text.
    bindDevicesListener<ui::input::luawrap::DevicesListener>(state, "ui.input");
    bindDevicesListener<ui::luawrap::DevicesListener>(state, "ui");
    registerUiConstants(state);
}
