/*
 * Opens and closes the tunnel of a duel and turns its events into calls of the scripts. `connect`
 * stacks a reliable boundary and the proxy driver on a TCP client and asks for the tunnel. The
 * driver's events come back to the handlers at the end, which post them through `_duelEvents`; the
 * first connection also makes the duel. Since another thread makes it, `_duelLock` guards the
 * pointer, and `disconnect` takes everything down in a fixed order.
 */
#include "game/net/Manager.h"

#include "game/net/Device.h"
#include "game/net/RpcGameController.h"
#include "game/net/proxy/Driver.h"
#include "game/net/proxy/ReliableBoundary.h"
#include "game/social/Facebook.h"
#include "net/core/drivers/PosixTcp.h"
#include "net/rpc/Manager.h"
#include "net/rpc/groups/ViaSingleLink.h"
#include "ovs/Log.h"
#include "shell/Main.h"
#include "thread/CountedCondition.h"
#include "thread/ThreadObject.h"

namespace net {
namespace {

constexpr char const* logChannel = "net::Manager";
constexpr size_t textBufferSize = 1024;

/// While one lives, the application's end calls off the driver's connects. The UI thread can't, since it is
/// waiting in one.
class ConnectWatch final : public thread::ThreadObject {
public:
    explicit ConnectWatch(core::DriverPtr const& driver)
        : ThreadObject(thread::Priority::current(), thread::StackSize(thread::StackSize::minimumBytes)),
          _driver(driver) {
        // The class is final and its members are ready by now, so the new thread finds its own
        // `run` and a valid driver.
        start();
    }

    ~ConnectWatch() override {
        // Wakes the thread at once instead of letting its step run out. The thread must be over
        // before the members it uses are destroyed.
        _isOver.post();
        wait();
    }

private:
    void run() override {
        constexpr uint64_t stepMicroseconds = 50'000;
        // Each wait runs out after 50 ms, so the application's end is noticed about that soon. The
        // destructor's post ends the loop.
        while (!_isOver.timedWait(stepMicroseconds)) {
            if (crt::ext::main::isTerminationRequested()) {
                _driver->asStringAddressableDriver()->cancelConnects();
                return;
            }
        }
    }

    core::DriverPtr const _driver;
    thread::CountedCondition _isOver;
};

} // namespace

/// What exists while a tunnel is held: the outbound group on its link, with the controller in it.
class Manager::Duel {
public:
    Duel(core::LinkPtr const& link, cstl::RefPtr<PeerEvents> const& events, LuaEventHandler& eventHandler)
        : _controller(events, eventHandler), _group(groupCapacity, link, true) {
        _groups->registerGroup(outboundGroupName, &_group);
        _controller.attach(&_group);
    }

    ~Duel() {
        // Unregistered first, so that the group can't be found by name while its link closes.
        _groups->unregisterGroup(outboundGroupName);
        link().disconnect();
    }

    // The cast is unchecked: it relies on the link coming from the proxy driver that `connect`
    // makes.
    proxy::Link& link() const { return static_cast<proxy::Link&>(*_group.link()); }
    RpcGameController& controller() { return _controller; }

private:
    static constexpr uint32_t groupCapacity = 10;

    crt::ComponentUse<rpc::Manager> _groups;
    RpcGameController _controller;
    /// Last, so that it leaves the link before the controller goes.
    rpc::groups::ViaSingleLink _group;
};

Manager::Manager() = default;

Manager::~Manager() {
    // Also drops the undelivered posts, which capture `this`, before the members they use go.
    disconnect();
}

bool Manager::connect(char const* host, uint16_t port, char const* myId, char const* otherId) {
    disconnect();
    constexpr uint32_t linkCount = 1;
    core::DriverPtr const tcp =
        core::drivers::createPosixTcpClient(/*threaded=*/true, linkCount, port, /*bufferSize=*/0,
                                            /*noDelay=*/true, core::getDefaultPool());
    _driver =
        proxy::createDriver(proxy::createReliableBoundary(tcp, linkCount, core::getDefaultPool()), this);
    if (!_driver) {
        OVS_LOG_ERROR(logChannel) << "Failed to create tcp driver";
        return false;
    }
    // Needed before the tunnel is asked for, because each event handler posts through it and the
    // duel keeps a reference.
    _duelEvents = new PeerEvents(*_events);
    // Lives until the return, so it covers the blocking call below.
    ConnectWatch const watch(tcp);
    _driver->createTunnel(host, myId, otherId);
    return true;
}

void Manager::disconnect() {
    // A driver implies that `_duelEvents` is set, since `connect` returns early without one.
    if (!_driver) {
        return;
    }
    // First, because what follows waits for the reader thread, which may be waiting for our next update.
    _duelEvents->drop();
    _driver->close();
    // No event comes any more, so the duel is this thread's alone.
    _duel.reset();
    _driver.reset();
}

Manager::Duel* Manager::_currentDuel() const {
    // Guards the reading of the pointer against its assignment in `onConnected`, not the later use
    // of the duel.
    thread::ScopedLock const lock(_duelLock);
    return _duel.get();
}

bool Manager::isConnected() const {
    return getRpcGameController() != nullptr;
}

RpcGameController* Manager::getRpcGameController() const {
    Duel* const duel = _currentDuel();
    // A duel stays after its link has closed, so its existence alone doesn't mean a connection.
    return duel && duel->link().isOpen() ? &duel->controller() : nullptr;
}

void Manager::sendPing() {
    if (Duel* const duel = _currentDuel()) {
        duel->link().sendPing();
    }
}

char const* Manager::getPCName() {
    static char name[textBufferSize];
    getDeviceName(name, sizeof(name));
    return name;
}

char const* Manager::getIP() {
    static char address[textBufferSize];
    return getLocalIP(address, sizeof(address)) ? address : nullptr;
}

void Manager::onConnected(core::LinkPtr const& link) {
    char address[textBufferSize] = {};
    link->describe(address, sizeof(address));
    OVS_LOG_REPORT(logChannel) << "Connected to " << address;
    // An existing duel is kept. The lock lasts for this `if` alone and is released before the
    // post.
    if (thread::ScopedLock const lock(_duelLock); !_duel) {
        _duel = std::make_unique<Duel>(link, _duelEvents, _eventHandler);
        OVS_LOG_REPORT(logChannel) << "rpc group " << outboundGroupName << " is created";
    }
    // Posted after the duel is made, so that the scripts can get the controller when they hear of
    // it.
    _duelEvents->post([this] { _eventHandler.onConnected(); });
}

void Manager::onConnectFailed(core::LinkPtr const&) {
    OVS_LOG_REPORT(logChannel) << "Failed to connect";
    _duelEvents->post([this] { _eventHandler.onConnectFailed(); });
}

void Manager::onDisconnected(core::LinkPtr const&) {
    OVS_LOG_REPORT(logChannel) << "Disconnected";
    _duelEvents->post([this] { _eventHandler.onDisconnected(); });
}

void Manager::onDisconnectedFromServer(core::LinkPtr const&) {
    OVS_LOG_REPORT(logChannel) << "DisconnectedFromServer";
    _duelEvents->post([this] { _eventHandler.onDisconnectedFromServer(); });
}

} // namespace net
