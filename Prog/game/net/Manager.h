#pragma once

#include "crt/Component.h"
#include "cstl/Singleton.h"
#include "game/net/LuaEventHandler.h"
#include "game/net/events/PeerEvents.h"
#include "game/net/proxy/INetEventHandler.h"

#include <memory>

namespace social {
class Facebook;
}

namespace net {

class RpcGameController;

namespace proxy {
class Driver;
}

/// The game's one network object: it hands network and platform results to the scripts once a frame, and
/// keeps the tunnel to the opponent of a duel.
///
/// It belongs to the UI thread. Any thread may post to the scripts, with `postToScripts`.
class Manager final : public cstl::Singleton<Manager>, private proxy::INetEventHandler {
public:
    /// The calls of this group go to the opponent. It exists from the tunnel's opening until `disconnect`.
    static constexpr char const* outboundGroupName = "netOutbound";

    Manager();
    ~Manager() override;

    /// Tells the scripts what has been posted since the last frame.
    void update() { _events->deliver(); }

    LuaEventHandler* getLuaEventHandler() { return &_eventHandler; }

    /// Leaves the present duel and asks the traffic proxy for a tunnel, blocking while TCP connects. The
    /// outcome is an event; false only when there is no driver to try with.
    bool connect(char const* host, uint16_t port, char const* myId, char const* otherId);

    /// Raises no event, and drops those of the duel that the scripts haven't heard yet.
    void disconnect();

    bool isConnected() const;

    /// Null unless connected. It lives until `disconnect`.
    RpcGameController* getRpcGameController() const;

    void sendPing();

    /// Kept for the scripts; nothing acts on it.
    void setBackgroundGraceTime(int seconds) { _backgroundGraceTime = seconds; }
    int getBackgroundGraceTime() const { return _backgroundGraceTime; }

    /// The device's name, which lasts until the next call.
    static char const* getPCName();
    /// Null where the platform can't tell.
    static char const* getIP();

private:
    class Duel;

    void onConnected(core::LinkPtr const& link) override;
    void onConnectFailed(core::LinkPtr const& link) override;
    void onDisconnected(core::LinkPtr const& link) override;
    void onDisconnectedFromServer(core::LinkPtr const& link) override;

    /// Null until the tunnel has opened. Only the UI thread destroys it, so that thread may keep the pointer.
    Duel* _currentDuel() const;

    LuaEventHandler _eventHandler;
    crt::ComponentUse<social::Facebook> _facebook;
    cstl::ScopedSingleton<EventQueue> _events;
    int _backgroundGraceTime = 8;

    cstl::RefPtr<proxy::Driver> _driver;
    /// Those of the present duel, from before its driver until after it.
    cstl::RefPtr<PeerEvents> _duelEvents;

    /// The tunnel's reader thread makes the duel, so that it is there for the very next message.
    mutable thread::CriticalSection _duelLock;
    std::unique_ptr<Duel> _duel;
};

} // namespace net
