#include "fs/object_loader/Loader.h"

#include "cstl/ByteReader.h"
#include "ovs/Log.h"

namespace fs::object_loader {
namespace {

constexpr uint32_t skippedBlockId = 0;
constexpr size_t blockAlignment = 4;

struct TypeEntry {
    uint32_t typeId;
    Loader::Creator creator;
    uint32_t objectCount;
};

// Plain zeroed storage, because types may register from static initialisers.
constinit TypeEntry typesTable[Loader::maxTypes] = {};
constinit uint32_t typesNum = 0;

TypeEntry* findType(uint32_t typeId) {
    TypeEntry* const found = std::ranges::find(typesTable, typesTable + typesNum, typeId, &TypeEntry::typeId);
    return found != typesTable + typesNum ? found : nullptr;
}

} // namespace

bool Loader::registerType(uint32_t typeId, Creator creator) {
    if (typesNum == maxTypes) {
        return false;
    }
    typesTable[typesNum++] = {typeId, creator, 0};
    return true;
}

uint32_t Loader::getObjectCount(uint32_t typeId) {
    TypeEntry const* const type = findType(typeId);
    return type ? type->objectCount : 0;
}

bool Loader::load() {
    cstl::ByteReader stream(_bytes);
    while (!stream.atEnd()) {
        size_t const blockStart = stream.position();
        if (!_loadBlock(stream) || _hasLostWork) {
            OVS_LOG_ERROR("fs::object_loader") << "Cannot load the block at " << blockStart;
            return false;
        }
        stream.skipPadding(blockAlignment);
    }
    for (IPostContructor* const work : _postConstructors) {
        work->run();
    }
    return true;
}

void Loader::addPostConstructor(IPostContructor& work) {
    _hasLostWork |= !_postConstructors.push_back(&work);
}

bool Loader::_loadBlock(cstl::ByteReader& stream) {
    auto const typeId = stream.read<uint32_t>();
    auto const size = stream.read<uint32_t>();
    size_t const start = stream.position();
    if (!stream.skip(size) || typeId == skippedBlockId) {
        return stream.ok();
    }

    std::span<std::byte> const upToBlockEnd = _bytes.first(stream.position());
    cstl::ByteReader block(upToBlockEnd);
    block.seek(start);
    auto const alignment = block.read<uint32_t>();
    TypeEntry* const type = findType(typeId);
    if (!type || !std::has_single_bit(alignment)) {
        return false;
    }
    for (block.skipPadding(alignment); !block.atEnd(); block.skipPadding(alignment)) {
        size_t const objectSize = type->creator(upToBlockEnd.subspan(block.position()), *this);
        if (objectSize == 0 || !block.skip(objectSize)) {
            return false;
        }
        ++type->objectCount;
    }
    return true;
}

} // namespace fs::object_loader
