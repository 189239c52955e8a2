/*
 * Keeps one chat connection, which a thread of its own opens. That thread connects, attaches this
 * object to the link and starts receiving; each packet is then unwrapped and posted to the
 * scripts. `_state` goes from Connecting to Open to Over, or straight to Over, under `_lock`, and
 * each change posts its event.
 */
#include "game/net/chat/Connection.h"

#include "game/net/chat/LuaEventHandler.h"
#include "game/net/proto/ParseMessage.h"
#include "game/net/proxy/ReliableBoundary.h"
#include "net/core/drivers/PosixTcp.h"
#include "ovs/Log.h"
#include "protocol/wrapper.pb.h"

namespace net::chat {
namespace {

constexpr uint32_t connectThreadStackBytes = 128 * 1024;

core::DriverPtr createDriver() {
    constexpr uint32_t linkCount = 1;
    core::DriverPtr const tcp =
        core::drivers::createPosixTcpClient(/*threaded=*/true, linkCount, /*defaultPort=*/0,
                                            /*bufferSize=*/0, /*noDelay=*/true, core::getDefaultPool());
    return proxy::createReliableBoundary(tcp, linkCount, core::getDefaultPool());
}

} // namespace

Connection::Connection(char const* host, EventQueue& events, cstl::RefPtr<PeerEvents> messages,
                       LuaEventHandler& scripts)
    : ThreadObject(thread::Priority::current(), thread::StackSize(connectThreadStackBytes)),
      _host(host ? host : ""),
      _events(events),
      _scripts(scripts),
      _messages(std::move(messages)),
      _driver(createDriver()) {
    // The thread is started even so: `run` finds no driver and ends the connection as failed.
    if (!_driver) {
        OVS_LOG_REPORT(logChannel) << "Failed to create tcp driver";
    }
    if (!start()) {
        // Without a thread `run` never comes, so the failure is posted from here.
        _end();
    }
}

Connection::~Connection() {
    // The reader thread, which is waited for below, may be waiting for the scripts.
    _messages->setMayWait(false);
    if (_driver) {
        // Comes before the wait, which a connect under way would hold up.
        _driver->asStringAddressableDriver()->cancelConnects();
    }
    // From here on `run` no longer writes `_link`, so it can be read without the lock.
    wait();
    if (_link) {
        _link->removeProcessor(this);
        _link->disconnect();
    }
    _messages->setMayWait(true);
    _end();
}

void Connection::run() {
    if (_driver) {
        _link = _driver->asStringAddressableDriver()->connect(_host.c_str());
    }
    if (_link && _open()) {
        _link->startReceiving();
        return;
    }
    OVS_LOG_REPORT(logChannel) << (_link ? "Failed to connect to " : "Failed to create link to ") << _host;
    _end();
}

bool Connection::_open() {
    // Held throughout, so an end on another thread waits in `_end` and is posted after the
    // connection.
    thread::ScopedLock const lock(_lock);
    // Checked only once we listen, or an end in between would go unnoticed.
    if (!_link->attachProcessor(this) || !_link->isOpen() || _state != State::Connecting) {
        return false;
    }
    OVS_LOG_REPORT(logChannel) << "Connected to " << _host;
    _state = State::Open;
    // Captures the scripts' handler and not `this`, so the post doesn't depend on the connection
    // still being there.
    _events.post([&scripts = _scripts] { scripts.onConnected(); });
    return true;
}

void Connection::_end() {
    thread::ScopedLock const lock(_lock);
    // A repeated call finds Over and posts nothing, which lets the destructor call this in any
    // state.
    State const before = std::exchange(_state, State::Over);
    if (before == State::Connecting) {
        _events.post([&scripts = _scripts] { scripts.onFailedConnect(); });
    } else if (before == State::Open) {
        OVS_LOG_REPORT(logChannel) << "Connection with " << _host << " is lost";
        _events.post([&scripts = _scripts] { scripts.onDisconnect(); });
    }
}

bool Connection::isConnecting() const {
    thread::ScopedLock const lock(_lock);
    return _state == State::Connecting;
}

core::LinkPtr Connection::openLink() const {
    thread::ScopedLock const lock(_lock);
    // The state is tested first because `run` sets `_link` without the lock, before `_open`
    // changes the state under it.
    return _state == State::Open && _link->isOpen() ? _link : nullptr;
}

void Connection::onIncomingPackets(core::LinkPtr const&, cstl::Bytes bytes) {
    wrapper::Wrapper wrapper;
    if (!proto::parseMessage(wrapper, bytes)) {
        if (_faults.mayLog()) {
            OVS_LOG_ERROR(logChannel) << "Failed to parse wrapped message";
        }
        return;
    }
    if (auto const data = cstl::makeRef<proto::BufferInputZeroStream>(cstl::asBytes(wrapper.data()))) {
        // The id is captured as a copy, since `wrapper` ends with this call.
        _messages->postReceived(bytes.size(), [&scripts = _scripts, data, id = wrapper.id()] {
            scripts.onServerMsg(data, id.c_str());
        });
    }
}

} // namespace net::chat
