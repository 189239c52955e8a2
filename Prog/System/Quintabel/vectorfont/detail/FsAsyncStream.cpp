/*
 * Serves FreeType's reads from a file through a small set of cached blocks. A request larger than
 * one block goes straight to the file; a smaller one is pieced together from blocks, and a missing
 * block replaces the one unused for longest. FreeType reaches the object through the callbacks set
 * in the constructor, and the stream record it passes back is the object itself.
 */
#include "vectorfont/detail/FsAsyncStream.h"

#include "fs/async/File.h"

#include <algorithm>

namespace vectorfont::detail {

mem::Owned<FsAsyncStream> FsAsyncStream::create(char const* path, mem::PoolPtr const& pool) {
    fs::async::FileHandle file(path);
    return file ? mem::makeOwned<FsAsyncStream>(pool, std::move(file)) : nullptr;
}

FsAsyncStream::FsAsyncStream(fs::async::FileHandle file) : FT_StreamRec{}, _file(std::move(file)) {
    size = _file->getSize();
    descriptor.pointer = this;
    read = _freetype_read;
    close = _freetype_close;
    // All blocks enter the list at once, because `_blockAt` takes the first without checking for
    // an empty list.
    for (Block& block : _blocks) {
        _byUse.push_back(block);
    }
}

unsigned long FsAsyncStream::_freetype_read(FT_Stream stream, unsigned long offset, unsigned char* buffer,
                                            unsigned long count) {
    // A count of 0 is a seek, for which 0 means success.
    auto& self = *static_cast<FsAsyncStream*>(stream);
    if (count == 0 || offset >= self.size || !self._file) {
        return 0;
    }
    // A request past the end is shortened: with 10000 bytes in the file, 64 bytes at offset 9990
    // become 10.
    unsigned long const available = std::min(count, self.size - offset);
    return self._read(static_cast<uint32_t>(offset), {buffer, available}) ? available : 0;
}

void FsAsyncStream::_freetype_close(FT_Stream stream) {
    static_cast<FsAsyncStream*>(stream)->_file.close();
}

bool FsAsyncStream::_read(uint32_t offset, std::span<unsigned char> out) {
    if (out.size() > blockSize) {
        // A whole table, which FreeType keeps itself.
        return _file->readSync(offset, static_cast<uint32_t>(out.size()), out.data());
    }
    while (!out.empty()) {
        // Ten bytes at offset 4090 take 6 from the block at 0, then 4 from the block at 4096.
        uint32_t const skipped = offset % blockSize;
        size_t const length = std::min<size_t>(out.size(), blockSize - skipped);
        Block const* const block = _blockAt(offset - skipped);
        if (!block) {
            return false;
        }
        std::copy_n(block->bytes.begin() + skipped, length, out.begin());
        out = out.subspan(length);
        offset += static_cast<uint32_t>(length);
    }
    return true;
}

FsAsyncStream::Block const* FsAsyncStream::_blockAt(uint32_t start) {
    auto const known = std::ranges::find(_blocks, start, &Block::start);
    Block& block = known != _blocks.end() ? *known : *_byUse.first();
    if (known == _blocks.end()) {
        // The last block may be short: in a file of 10000 bytes, the one at 8192 has 1808.
        auto const length = static_cast<uint32_t>(std::min<unsigned long>(blockSize, size - start));
        bool const isRead = _file->readSync(start, length, block.bytes.data());
        // A failed read may have overwritten the old bytes, so the block must not be found under
        // its old start. UINT32_MAX is no multiple of the block size and matches no request. The
        // block also keeps its place at the front, to be refilled next.
        block.start = isRead ? start : UINT32_MAX;
        if (!isRead) {
            return nullptr;
        }
    }
    _byUse.erase(block);
    _byUse.push_back(block);
    return &block;
}

} // namespace vectorfont::detail
