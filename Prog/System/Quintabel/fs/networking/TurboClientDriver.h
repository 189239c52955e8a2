#pragma once

#include "fs/networking/ServerDriver.h"

#include <string>

namespace fs::async::networking {

/// Serves files from a file server over one framed TCP link. The server sends its whole tree when the link
/// opens, so opens cost no exchange. Once the link is lost, every open and read fails.
class TurboClientDriver final : public ServerDriver, private net::core::IncomingPacketsProcessor {
public:
    /// Blocks until the tree has arrived. `documentsRoot`, which may be null, names the folder to serve.
    /// `chunkSize` is the most data that one message should carry; 0 chooses. Any `nameMode` but 0 keeps
    /// case.
    TurboClientDriver(uint32_t slotCount, char const* networkAddress, char const* documentsRoot,
                      uint32_t chunkSize, uint32_t nameMode);
    ~TurboClientDriver() override;

    /// False when the start failed, which is logged.
    bool isReady() const { return _ready; }

private:
    /// The read that is in flight. Its data may come in any order.
    struct Transfer {
        /// Stores a data message's bytes, unless they lie outside the read.
        void accept(uint32_t offset, cstl::Bytes data);
        bool isComplete() const { return received == destination.size(); }

        std::span<uint8_t> destination;
        uint32_t fileOffset = 0;
        /// The server returns it with every message of this read.
        uint32_t reference = 0;
        /// How much has arrived from the start without a gap, and the ranges that came ahead of that.
        size_t received = 0;
        std::vector<std::pair<size_t, size_t>> early = {};
    };

    File* openFile(char const* path) override;
    bool read(Request const& request) override;
    void onIncomingPackets(net::core::LinkPtr const& link, cstl::Bytes message) override;
    void onLinkDisconnected(net::core::LinkPtr const& link) override;

    bool _start(char const* networkAddress, uint32_t socketBufferSize);
    bool _awaitTree();
    NameTree::Node const* _findDocumentsRoot() const;

    std::string const _documentsRoot;
    uint32_t const _chunkSize;
    bool const _matchCase;
    net::core::LinkPtr _link;
    NameTree::Node const* _root = nullptr;
    bool _ready = false;

    /// Guards what follows, which the transport's thread fills in. The tree never changes once it has
    /// arrived.
    thread::CriticalSection _lock;
    thread::Condition _changed;
    bool _treeArrived = false;
    std::optional<NameTree> _tree;
    std::optional<Transfer> _transfer;
    bool _linkLost = false;
};

/// `out` is left empty when the driver is not ready.
void createTurboClientDriver(DriverPtr& out, uint32_t slotCount, char const* networkAddress,
                             char const* documentsRoot, uint32_t chunkSize, uint32_t nameMode);

} // namespace fs::async::networking
