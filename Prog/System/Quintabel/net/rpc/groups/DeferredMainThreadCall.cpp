#include "net/rpc/groups/DeferredMainThreadCall.h"

namespace net::rpc::groups {

void DeferredMainThreadCall::endCall(Method const& method, StreamBoth& stream) {
    if (!isOwningThread()) {
        DeferredDirectCall::endCall(method, stream);
        return;
    }
    thread::ScopedLock lock(dispatchLock());
    StreamBoth arguments = StreamBoth::reader(stream.written());
    if (method.owner().group() == this) {
        method.invoke(arguments);
    } else {
        method.discard(arguments);
    }
}

} // namespace net::rpc::groups
