/*
 * Serves files from a server whose first message is a tree of names and whose later ones carry
 * file data, all over one link. The constructor connects, waits for the tree, walks to the
 * documents root and only then starts the worker. Opens are answered from the tree; read publishes
 * a transfer, sends a request and sleeps until the link's callback has filled the destination or
 * the link is lost. _lock guards the tree's arrival, the transfer and _linkLost, and _changed
 * reports their changes.
 */
#include "fs/networking/TurboClientDriver.h"

#include "cstl/ByteWriter.h"
#include "net/core/drivers/PosixTcp.h"
#include "ovs/Log.h"

namespace fs::async::networking {
namespace {

constexpr char logChannel[] = "fs::async::networking::TurboClient";
constexpr uint16_t defaultPort = 20123;
constexpr uint32_t defaultChunkSize = 262144;

/// A tree's node is its name, file id, size, child count and children.
constexpr NameTree::Layout treeLayout{20, 12};
constexpr uint32_t nodeIdOffset = 4;
constexpr uint32_t nodeSizeOffset = 8;

class TurboClientFile final : public File {
public:
    TurboClientFile(Driver* driver, char const* path, NameTree::Node const& node)
        : File(driver, path), _node(node) {}

    uint32_t getSize() const override { return _node.field(nodeSizeOffset); }
    uint32_t getId() const { return _node.field(nodeIdOffset); }

private:
    // The node lies in the driver's tree, which is loaded once and must outlive the file.
    NameTree::Node const& _node;
};

} // namespace

// Names match by case unless nameMode is IgnoreCase, and a chunk size of zero asks the server for
// chunks of 262144.
TurboClientDriver::TurboClientDriver(uint32_t slotCount, char const* networkAddress,
                                     char const* documentsRoot, uint32_t chunkSize, uint32_t nameMode)
    : ServerDriver(slotCount, logChannel),
      _documentsRoot(documentsRoot ? documentsRoot : ""),
      _chunkSize(chunkSize != 0 ? chunkSize : defaultChunkSize),
      _matchCase(nameMode != IgnoreCase) {
    OVS_LOG_REPORT(logChannel) << "creating driver with networkAddress=[" << networkAddress
                               << "] documentsRoot=[" << _documentsRoot << "]";
    _ready = _start(networkAddress, chunkSize);
}

TurboClientDriver::~TurboClientDriver() {
    if (_link) {
        _link->removeProcessor(this);
    }
    stopWorker();
}

bool TurboClientDriver::_start(char const* networkAddress, uint32_t socketBufferSize) {
    mem::PoolPtr const& pool = net::core::getDefaultPool();
    auto const stream =
        net::core::drivers::createPosixTcpClient(true, 1, defaultPort, socketBufferSize, false, pool);
    _transport = net::core::wrapForCapabilities(stream, net::core::kCapBoundaries, 1, pool);
    _link = connect(networkAddress);
    if (!_link || !_link->addProcessor(this)) {
        OVS_LOG_ERROR(logChannel) << "failed connect to turbo server";
        return false;
    }

    OVS_LOG_REPORT(logChannel) << "awaiting for the dirinfo from server";
    if (!_awaitTree()) {
        OVS_LOG_REPORT(logChannel) << "failed to retrieve dirinfo";
        return false;
    }
    OVS_LOG_REPORT(logChannel) << "dirinfo is ok, applying documentsRoot";
    _root = _findDocumentsRoot();
    if (!_root || !startWorker()) {
        return false;
    }
    if (!_link->isOpen()) {
        OVS_LOG_REPORT(logChannel) << "failed due link to server failure";
        return false;
    }
    return true;
}

bool TurboClientDriver::_awaitTree() {
    bool const wasOpen = _link->isOpen(); // If not, it may have ended before we listened.
    thread::ScopedLock const guard(_lock);
    _changed.wait(_lock, [&] { return _treeArrived || _linkLost || !wasOpen; });
    // The message may have arrived and still not have loaded as a tree, so the tree itself
    // decides.
    return _tree.has_value();
}

NameTree::Node const* TurboClientDriver::_findDocumentsRoot() const {
    auto const refuse = [this](auto const&... reason) {
        OVS_LOG_ERROR(logChannel) << "failed to find documentsRoot={" << _documentsRoot << "},"
                                  << (std::string() += ... += reason);
        return nullptr;
    };
    NameTree::Node const* node = &_tree->root();
    std::string_view const path = _documentsRoot;
    // For /data//maps/ the names are data and maps: repeated and closing slashes are skipped. A
    // backslash counts as a separator only at the front. An empty root gives the root of the tree.
    for (size_t start = path.find_first_not_of("/\\"); start != path.npos;) {
        std::string_view const name = path.substr(start, path.find('/', start) - start);
        if (node->childCount == 0) {
            return refuse(" node {", node->name, "} has no children");
        }
        NameTree::Node const* const child = _tree->findChild(*node, name);
        if (!child) {
            return refuse(" node {", node->name, "} has no child with name=", name);
        }
        node = child;
        start = path.find_first_not_of('/', start + name.size());
    }
    return node->field(nodeSizeOffset) == folderSize ? node : refuse("final node is file, not a directory");
}

File* TurboClientDriver::openFile(char const* path) {
    path = skipLeadingSeparator(path);
    // _ready is tested first: without it _link, _tree or _root may be missing.
    NameTree::Node const* const node = _ready && _link->isOpen() ? _tree->find(*_root, path) : nullptr;
    return node && node->field(nodeSizeOffset) != folderSize ? new TurboClientFile(this, path, *node)
                                                             : nullptr;
}

bool TurboClientDriver::read(Request const& request) {
    uint32_t const offset = request.getOffset();
    // Marks the answers to this read. It is the address that file offset 0 would have, cut to 32
    // bits: destination 0x10005000 and offset 0x1000 give 0x10004000.
    auto const reference =
        static_cast<uint32_t>(reinterpret_cast<uintptr_t>(request.getDestination()) - offset);
    {
        thread::ScopedLock const guard(_lock);
        // Set before the request goes out, as the answer may come before send returns.
        _transfer = Transfer{{request.getDestination(), request.getSize()}, offset, reference};
    }

    std::byte message[5 * sizeof(uint32_t)];
    // The numbers go out big-endian, but the reference as raw bytes. onIncomingPackets reads it
    // back raw too, so the server only has to return it unchanged.
    cstl::ByteWriter(message, std::endian::big)
        .write(static_cast<TurboClientFile const*>(request.getFile())->getId())
        .write(offset)
        .write(request.getSize())
        .write(_chunkSize)
        .writeBytes(&reference, sizeof(reference));
    _link->send(message);

    thread::ScopedLock const guard(_lock);
    _changed.wait(_lock, [this] { return _transfer->isComplete() || _linkLost; });
    bool const succeeded = _transfer->isComplete();
    // With the transfer gone, a late block finds no destination to write to.
    _transfer.reset();
    return succeeded;
}

void TurboClientDriver::onIncomingPackets(net::core::LinkPtr const&, cstl::Bytes message) {
    thread::ScopedLock const guard(_lock);
    _changed.signal();
    // The first message is taken as the tree, whether or not it loads; all later ones are data.
    if (!std::exchange(_treeArrived, true)) {
        _tree = NameTree::load({message.begin(), message.end()}, treeLayout, _matchCase);
        return;
    }

    cstl::ByteReader reader(message, std::endian::big);
    reader.skip(sizeof(uint32_t));
    auto const offset = reader.read<uint32_t>();
    auto const length = reader.read<uint32_t>();
    uint32_t reference = 0;
    reader.readInto(&reference, sizeof(reference));
    if (reader.ok() && length == reader.remaining() && _transfer && reference == _transfer->reference) {
        _transfer->accept(offset, reader.rest());
    }
}

void TurboClientDriver::onLinkDisconnected(net::core::LinkPtr const&) {
    OVS_LOG_REPORT(logChannel) << "link to turboserver lost";
    thread::ScopedLock const guard(_lock);
    _linkLost = true;
    _changed.signal();
}

void TurboClientDriver::Transfer::accept(uint32_t offset, cstl::Bytes data) {
    // start wraps when offset lies before fileOffset; the test below catches that before start is
    // used to address memory. The size is compared by subtraction so that no sum can overflow.
    size_t const start = offset - fileOffset;
    if (data.empty() || offset < fileOffset || start > destination.size() ||
        data.size() > destination.size() - start) {
        return;
    }
    std::memcpy(destination.data() + start, data.data(), data.size());

    // `early` is a heap with the lowest start on top.
    if (start > received) {
        early.emplace_back(start, start + data.size());
        std::ranges::push_heap(early, std::greater());
        return;
    }
    // received is the length of the unbroken run from the start, and max keeps a repeated block
    // from shrinking it. With 100 bytes received, a block from 200 to 300 waits in early; when 100
    // to 200 comes, received rises to 200, the loop takes the waiting block and ends at 300.
    received = std::max(received, start + data.size());
    for (; !early.empty() && early.front().first <= received; early.pop_back()) {
        received = std::max(received, early.front().second);
        std::ranges::pop_heap(early, std::greater());
    }
}

void createTurboClientDriver(DriverPtr& out, uint32_t slotCount, char const* networkAddress,
                             char const* documentsRoot, uint32_t chunkSize, uint32_t nameMode) {
    auto const driver =
        cstl::makeRef<TurboClientDriver>(slotCount, networkAddress, documentsRoot, chunkSize, nameMode);
    out = driver && driver->isReady() ? driver.get() : nullptr;
}

} // namespace fs::async::networking
