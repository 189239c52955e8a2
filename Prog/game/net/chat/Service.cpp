#include "game/net/chat/Service.h"

#include "game/net/chat/LuaEventHandler.h"
#include "game/net/proto/ParseMessage.h"
#include "game/net/proxy/ReliableBoundary.h"
#include "game/net/proxy/WrapMessage.h"
#include "net/core/drivers/PosixTcp.h"
#include "net/rpc/Manager.h"
#include "net/rpc/groups/DeferredDirectCall.h"
#include "ovs/Log.h"
#include "protocol/wrapper.pb.h"
#include "thread/ThreadObject.h"

namespace net::chat {
namespace {

using NoWaitScope = rpc::groups::DeferredDirectCall::NoWaitScope;

constexpr char const* logChannel = "net::chat::Service";
constexpr uint32_t connectThreadStackBytes = 128 * 1024;

core::DriverPtr createDriver() {
    // The reader thread may still hold a lost link when the scripts connect again.
    constexpr uint32_t linkCount = 2;
    core::DriverPtr const tcp =
        core::drivers::createPosixTcpClient(/*threaded=*/true, linkCount, /*defaultPort=*/0,
                                            /*bufferSize=*/0, /*noDelay=*/true, core::getDefaultPool());
    return proxy::createReliableBoundary(tcp, linkCount, core::getDefaultPool());
}

} // namespace

/// The waiting events and their listeners. A drain holds it too, so it outlives a service that a listener
/// destroys.
struct Service::Inbox final : cstl::RefObject {
    static constexpr uint32_t groupCapacity = 4;
    static constexpr size_t bufferSize = 65536;

    Inbox() {
        // An older service may still be waiting for the collector.
        groups->unregisterGroup(deferredGroupName);
        groups->registerGroup(deferredGroupName, &group);
        handler.attach(&group);
    }

    ~Inbox() override {
        if (groups->findGroup(deferredGroupName) == &group) {
            groups->unregisterGroup(deferredGroupName);
        }
    }

    crt::ComponentUse<rpc::Manager> groups;
    std::byte buffer[bufferSize];
    rpc::groups::DeferredDirectCall group{groupCapacity, buffer};
    LuaEventHandler handler;
};

class Service::ConnectThreadObject final : public thread::ThreadObject {
public:
    explicit ConnectThreadObject(Service& service)
        : ThreadObject(thread::Priority::current(), thread::StackSize(connectThreadStackBytes)),
          _service(service) {}
    ~ConnectThreadObject() override { wait(); }

private:
    void run() override { _service.doConnect(); }

    Service& _service;
};

Service::Service(char const* host) : _host(host), _inbox(new Inbox), _driver(createDriver()) {
    if (!_driver) {
        OVS_LOG_REPORT(logChannel) << "Failed to create tcp driver";
    }
}

Service::~Service() {
    // This drops the waiting events and all later ones.
    NoWaitScope const noWait(_inbox->group);
    _inbox->handler.detach();
    cstl::notifyDestroyed(&_inbox->handler);

    if (_driver) {
        _driver->asStringAddressableDriver()->cancelConnects();
    }
    _connectThread.reset();
    disconnect();

    // A link is left only if another thread has ended it and not told us yet.
    core::LinkPtr link;
    {
        thread::ScopedLock const lock(_lock);
        link = std::move(_link);
    }
    if (link) {
        link->removeProcessor(this);
    }
}

void Service::connect() {
    if (thread::ScopedLock const lock(_lock); std::exchange(_isConnecting, true)) {
        return;
    }
    _connectThread = std::make_unique<ConnectThreadObject>(*this);
    if (!_connectThread->start()) {
        thread::ScopedLock const lock(_lock);
        _isConnecting = false;
        _inbox->handler.rpc_onFailedConnect();
    }
}

void Service::doConnect() {
    core::LinkPtr link;
    if (_driver && _isIdle()) {
        link = _driver->asStringAddressableDriver()->connect(_host.data());
    }
    if (link && _adopt(link)) {
        link->startReceiving();
        return;
    }
    if (link) {
        link->removeProcessor(this);
    }
    OVS_LOG_REPORT(logChannel) << (link ? "Failed to connect to " : "Failed to create link to ")
                               << _host.data();
    NoWaitScope const noWait(_inbox->group);
    thread::ScopedLock const lock(_lock);
    _isConnecting = false;
    _inbox->handler.rpc_onFailedConnect();
}

bool Service::_adopt(core::LinkPtr const& link) {
    NoWaitScope const noWait(_inbox->group);
    thread::ScopedLock const lock(_lock);
    // Checked only once we listen, or an end in between would go unnoticed.
    if (!link->attachProcessor(this) || !link->isOpen()) {
        return false;
    }
    OVS_LOG_REPORT(logChannel) << "Connected to " << _host.data();
    _link = link;
    _isConnecting = false;
    _inbox->handler.rpc_onConnected();
    return true;
}

bool Service::_isIdle() const {
    thread::ScopedLock const lock(_lock);
    return !_link;
}

core::LinkPtr Service::_openLink() const {
    thread::ScopedLock const lock(_lock);
    return _link && _link->isOpen() ? _link : nullptr;
}

void Service::disconnect() {
    if (core::LinkPtr const link = _openLink()) {
        link->disconnect();
    }
}

bool Service::sendMessage(google::protobuf::MessageLite const* message, char const* id) {
    core::LinkPtr const link = _openLink();
    auto const wrapped = link && message ? proxy::wrapMessage(*message, id ? id : "") : nullptr;
    if (wrapped) {
        link->send(wrapped->bytes());
    }
    return wrapped != nullptr;
}

void Service::processReceivedMessages() {
    cstl::RefPtr<Inbox> const inbox = _inbox;
    inbox->group.processCalls();
}

LuaEventHandler* Service::getLuaEventHandler() const {
    return &_inbox->handler;
}

void Service::onIncomingPackets(core::LinkPtr const&, cstl::Bytes bytes) {
    wrapper::Wrapper wrapper;
    if (!proto::parseMessage(wrapper, bytes)) {
        if (_faults.mayLog()) {
            OVS_LOG_ERROR(logChannel) << "Failed to parse wrapped message";
        }
        return;
    }
    if (auto const data = cstl::makeRef<proto::BufferInputZeroStream>(cstl::asBytes(wrapper.data()))) {
        _inbox->handler.rpc_onServerMsg(data, wrapper.id().c_str());
    }
}

void Service::onLinkDisconnected(core::LinkPtr const& link) {
    thread::ScopedLock const lock(_lock);
    if (_link != link) {
        return;
    }
    OVS_LOG_REPORT(logChannel) << "Connection with " << _host.data() << " is lost";
    // The removal waits for a delivery on the reader thread, which must not be waiting for the next drain.
    NoWaitScope const noWait(_inbox->group);
    link->removeProcessor(this);
    _link.reset();
    _inbox->handler.rpc_onDisconnect();
}

} // namespace net::chat
