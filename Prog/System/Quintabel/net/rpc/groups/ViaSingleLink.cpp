#include "net/rpc/groups/ViaSingleLink.h"

#include "net/rpc/LogChannel.h"

namespace net::rpc::groups {

ViaSingleLink::ViaSingleLink(uint32_t capacity, core::LinkPtr link, bool withChecks)
    : Group(capacity, Reach::Outside), _link(std::move(link)), _withChecks(withChecks) {
    if (_link) {
        _link->addProcessor(this);
    }
}

ViaSingleLink::~ViaSingleLink() {
    if (_link) {
        _link->removeProcessor(this);
    }
}

void ViaSingleLink::beginCall(Method const& method, StreamBoth& stream) {
    stream.writeVarUInt64(static_cast<uint32_t>(method.owner().id()));
    if (_withChecks) {
        stream.write(method.owner().signature());
    }
    stream.writeVarUInt64(method.index());
    if (_withChecks) {
        stream.write(method.hash());
    }
}

void ViaSingleLink::endCall(Method const&, StreamBoth& stream) {
    if (_link && _link->isOpen()) {
        _link->send(stream.written());
    }
}

void ViaSingleLink::receiveCall(cstl::Bytes message) {
    StreamBoth stream = StreamBoth::reader(message);
    uint32_t const objectId = stream.readVarUInt32();
    uint32_t const signature = _withChecks ? stream.read<uint32_t>() : 0;
    uint32_t const methodIndex = stream.readVarUInt32();
    uint32_t const hash = _withChecks ? stream.read<uint32_t>() : 0;

    thread::ScopedLock lock(dispatchLock());
    Method const* const method = stream.ok() ? findCallee(objectId, methodIndex) : nullptr;
    if (!method || (_withChecks && (signature != method->owner().signature() || hash != method->hash()))) {
        return;
    }
    if (!method->invoke(stream) && _faults.mayLog()) {
        OVS_LOG_ERROR(logChannel) << "message overflow, dropping a received call of " << method->name();
    }
}

} // namespace net::rpc::groups
