/*
 * Nests the encoded message in a wrapper and measures the whole wrapper, id included, because that
 * is what the frame's length has to cover.
 */
#include "game/net/proxy/WrapMessage.h"

#include "game/net/proxy/ReliableBoundary.h"
#include "protocol/wrapper.pb.h"

namespace net::proxy {

std::unique_ptr<proto::BufferOutputZeroStream> wrapMessage(google::protobuf::MessageLite const& message,
                                                           char const* id) {
    wrapper::Wrapper wrapper;
    wrapper.set_id(id);
    if (!message.SerializePartialToString(wrapper.mutable_data()) || !fitsInFrame(wrapper.ByteSizeLong())) {
        return nullptr;
    }
    return proto::serializeMessage(wrapper);
}

} // namespace net::proxy
