#pragma once

#include "cstl/Singleton.h"
#include "game/model/RemoteSyncBase.h"
#include "net/core/IncomingLinksSource.h"

namespace model {

/// Serves one client at a time, and begins by sending it the whole tree. The Manager destroys the singleton.
class RemoteSyncServer final : public cstl::Singleton<RemoteSyncServer>,
                               public RemoteSyncBase,
                               private net::core::IncomingLinksProcessor {
public:
    /// For port 0 the system picks a free one.
    explicit RemoteSyncServer(Manager* manager, uint16_t port = syncPort);
    ~RemoteSyncServer() override;

    /// 0 when the server could not be started.
    uint16_t getPort() const;

    void update(float dt) override;

private:
    void onIncomingLink(net::core::IncomingLinksSource* source, net::core::LinkPtr const& link) override;

    net::core::IncomingLinksSource* _source = nullptr;
};

} // namespace model
