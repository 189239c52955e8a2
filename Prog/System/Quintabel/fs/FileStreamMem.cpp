#include "fs/FileStreamMem.h"

#include "fs/System.h"
#include "mem/Malloc.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace fs {
namespace {

/// The most that one read delivers or one block holds.
constexpr uint64_t largestCount = std::numeric_limits<int32_t>::max();

} // namespace

template <class Visitor>
void FILE_STREAM_MEM::_forEachPart(uint64_t from, uint64_t to, Visitor visit) const {
    auto block =
        std::ranges::partition_point(_blocks, [=](Block const& b) { return b.start + b.capacity <= from; });
    for (; from < to; ++block) {
        auto const count = static_cast<size_t>(std::min(to, block->start + block->capacity) - from);
        visit(block->data + (from - block->start), from, count);
        from += count;
    }
}

bool FILE_STREAM_MEM::InitRead(void const* data, uint64_t size) {
    _reset();
    _mode = Mode::Reading;
    _data = static_cast<uint8_t const*>(data);
    _size = data ? size : 0;
    return true;
}

bool FILE_STREAM_MEM::InitWrite(uint64_t blockSize) {
    if (_mode == Mode::Writing) {
        _reset();
        return false;
    }
    if (_mode == Mode::Reading || blockSize == 0) {
        return false;
    }
    _mode = Mode::Writing;
    _blockSize = blockSize;
    return true;
}

bool FILE_STREAM_MEM::Close() {
    delete this;
    return true;
}

uint64_t FILE_STREAM_MEM::Seek(int64_t offset, int origin) {
    if (_mode == Mode::Closed) {
        return 0;
    }
    // Unsigned, so that any offset wraps harmlessly.
    auto target = static_cast<uint64_t>(offset);
    if (origin == FS_SEEK_CUR) {
        target = _position + target;
    } else if (origin == FS_SEEK_END) {
        target = _size - target;
    } else if (origin != FS_SEEK_SET) {
        return _position;
    }
    _position = static_cast<int64_t>(target) < 0 ? 0 : target;
    return _position;
}

uint64_t FILE_STREAM_MEM::Read(void* buffer, uint64_t size) {
    uint64_t const count = std::min(size, _bytesLeft());
    if (_mode != Mode::Reading || !buffer || count == 0 || count > largestCount) {
        return 0;
    }
    std::memcpy(buffer, _data + _position, static_cast<size_t>(count));
    _position += count;
    return count;
}

uint64_t FILE_STREAM_MEM::ReadString(char* buffer, unsigned size, int terminator) {
    if (_mode != Mode::Reading || !buffer || size == 0) {
        return 0;
    }
    uint64_t const limit = std::min<uint64_t>(size - 1, _bytesLeft());
    size_t count = 0;
    while (count < limit) {
        uint8_t const byte = _data[_position++];
        buffer[count++] = static_cast<char>(byte);
        if (byte == terminator) {
            break;
        }
    }
    buffer[count] = '\0';
    return count;
}

uint64_t FILE_STREAM_MEM::Write(void const* buffer, uint64_t size) {
    if (_mode != Mode::Writing || !buffer || size == 0 || size > largestCount) {
        return 0;
    }
    uint64_t const start = _position;
    if (start + size > _allocated()) {
        _appendBlock(std::max(start + size - _allocated(), _blockSize));
    }
    uint64_t const end = std::min(start + size, _allocated());
    if (end <= start) {
        return 0;
    }
    _forEachPart(_size, start, [](uint8_t* bytes, uint64_t, size_t count) { std::memset(bytes, 0, count); });
    _forEachPart(start, end, [&](uint8_t* bytes, uint64_t offset, size_t count) {
        std::memcpy(bytes, static_cast<uint8_t const*>(buffer) + (offset - start), count);
    });
    _position = end;
    _size = std::max(_size, end);
    return end - start;
}

uint64_t FILE_STREAM_MEM::SaveToFile(char const* path) {
    if (_mode != Mode::Writing || !path) {
        return 0;
    }
    Closing<FILE_STREAM> const file(
        System::OpenFile(path, OPEN_FILE_WRITE, OPEN_FILE_SHARE_READ, OPEN_FILE_CREATEALWAYS));
    return WriteTo(file.get());
}

uint64_t FILE_STREAM_MEM::WriteTo(FILE_STREAM* destination) {
    if (_mode != Mode::Writing || !destination || destination == this) {
        return 0;
    }
    uint64_t accepted = 0;
    _forEachPart(0, _size, [&](uint8_t* bytes, uint64_t, size_t count) {
        accepted += destination->Write(bytes, count);
    });
    return accepted;
}

bool FILE_STREAM_MEM::FillMemoryPtr(void* destination, uint64_t count) {
    uint64_t const wanted = count == 0 ? _size : count;
    if (_mode != Mode::Writing || (!destination && wanted != 0)) {
        return false;
    }
    _forEachPart(0, std::min(wanted, _size), [&](uint8_t* bytes, uint64_t offset, size_t partSize) {
        std::memcpy(static_cast<uint8_t*>(destination) + offset, bytes, partSize);
    });
    return true;
}

void FILE_STREAM_MEM::_reset() {
    for (Block const& block : _blocks) {
        ovsFree(block.data);
    }
    _blocks.clear();
    _mode = Mode::Closed;
    _data = nullptr;
    _size = 0;
    _position = 0;
}

void FILE_STREAM_MEM::_appendBlock(uint64_t capacity) {
    void* const data = capacity <= largestCount ? ovsMalloc(static_cast<size_t>(capacity)) : nullptr;
    if (data) {
        _blocks.push_back({static_cast<uint8_t*>(data), _allocated(), capacity});
    }
}

FILE_STREAM_MEM_CONST::FILE_STREAM_MEM_CONST(void const* data, uint64_t size) {
    InitRead(data, size == 0 && data ? std::strlen(static_cast<char const*>(data)) + 1 : size);
}

FILE_STREAM_MEM* openMemoryStream(void const* data, uint64_t size) {
    auto* const stream = new (std::nothrow) FILE_STREAM_MEM;
    if (stream) {
        stream->InitRead(data, size);
    }
    return stream;
}

} // namespace fs
