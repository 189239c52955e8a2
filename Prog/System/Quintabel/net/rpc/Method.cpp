/*
 * Enters methods into their owner and guards the way from a finished call to the group.
 * `beginCall` and `endCall` each look the group up afresh, since the owner may be detached between
 * them.
 */
#include "net/rpc/Method.h"

#include "cstl/Crc32.h"
#include "net/rpc/Group.h"
#include "net/rpc/LogChannel.h"

namespace net::rpc {

Method::Method(AddressableBase& owner, char const* name, Thunks const& thunks)
    : _owner(owner),
      _thunks(thunks),
      _previous(owner._lastMethod),
      _name(name),
      _index(owner._methodCount),
      _hash(typeIdOfName(name)) {
    owner._lastMethod = this;
    ++owner._methodCount;
    // The rotation makes the order of the methods count, which a plain XOR would not; index 33
    // rotates by 1 again.
    owner._signature ^= std::rotl(_hash, static_cast<int>(_index % 32));
}

void Method::beginCall(StreamBoth& stream) {
    if (Group* const group = _owner.group()) {
        group->beginCall(*this, stream);
    }
}

void Method::endCall(StreamBoth& stream) {
    Group* const group = _owner.group();
    if (group && _isDeliverable(*group, stream)) {
        group->endCall(*this, stream);
    }
}

bool Method::_isDeliverable(Group const& group, StreamBoth const& stream) const {
    if (!stream.ok()) {
        OVS_LOG_ERROR(logChannel) << "call buffer overflow, dropping a call of " << _name;
        return false;
    }
    if (isLocal() && group.reach() != Group::Reach::Process) {
        OVS_LOG_ERROR(logChannel) << "addresses cannot leave the process, dropping a call of " << _name;
        return false;
    }
    return true;
}

} // namespace net::rpc
