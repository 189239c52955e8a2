#pragma once

#include "cstl/Singleton.h"
#include "game/model/RemoteSyncBase.h"

namespace model {

/// The end that connects, and is sent the server's tree. The Manager destroys the singleton.
class RemoteSyncClient final : public cstl::Singleton<RemoteSyncClient>, public RemoteSyncBase {
public:
    explicit RemoteSyncClient(Manager* manager);

    /// A host, optionally followed by a colon and a port. Blocks until it answers; a failure is logged.
    void connect(char const* address);
};

} // namespace model
