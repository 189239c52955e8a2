#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "fs/async/FileHandle.h"
#include "mem/Owned.h"

#include <array>
#include <span>

#include <ft2build.h>
#include FT_SYSTEM_H

namespace vectorfont::detail {

/// A FreeType stream over a file of the mount table. Its reads block. FreeType takes a glyph in pieces of a
/// few bytes, each of which would be a hand-over to the file thread, so the stream keeps the blocks that were
/// used last.
class FsAsyncStream : public FT_StreamRec {
public:
    /// Empty when the file cannot be opened or the pool is exhausted.
    static mem::Owned<FsAsyncStream> create(char const* path, mem::PoolPtr const& pool);

    explicit FsAsyncStream(fs::async::FileHandle file);

private:
    static constexpr uint32_t blockSize = 4096;
    static constexpr size_t blockCount = 16;

    struct Block : cstl::ExclusiveBidirectionalList<Block>::Item {
        /// Where it lies in the file; nowhere at first, and after a failed read.
        uint32_t start = UINT32_MAX;
        std::array<unsigned char, blockSize> bytes;
    };

    static unsigned long _freetype_read(FT_Stream stream, unsigned long offset, unsigned char* buffer,
                                        unsigned long count);
    static void _freetype_close(FT_Stream stream);

    /// The range lies inside the file.
    bool _read(uint32_t offset, std::span<unsigned char> out);
    /// Null when the file cannot be read.
    Block const* _blockAt(uint32_t start);

    fs::async::FileHandle _file;
    std::array<Block, blockCount> _blocks;
    /// Least recently used first.
    cstl::ExclusiveBidirectionalList<Block> _byUse;
};

} // namespace vectorfont::detail
