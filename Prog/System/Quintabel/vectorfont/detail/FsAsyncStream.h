#pragma once

#include "fs/async/FileHandle.h"
#include "mem/Owned.h"

#include <ft2build.h>
#include FT_SYSTEM_H

namespace vectorfont::detail {

/// A FreeType stream over a file of the mount table. Its reads block.
class FsAsyncStream : public FT_StreamRec {
public:
    /// Empty when the file cannot be opened or the pool is exhausted.
    static mem::Owned<FsAsyncStream> create(char const* path, mem::PoolPtr const& pool);

    explicit FsAsyncStream(fs::async::FileHandle file);

private:
    static unsigned long _freetype_read(FT_Stream stream, unsigned long offset, unsigned char* buffer,
                                        unsigned long count);
    static void _freetype_close(FT_Stream stream);

    fs::async::FileHandle _file;
};

} // namespace vectorfont::detail
