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
}

unsigned long FsAsyncStream::_freetype_read(FT_Stream stream, unsigned long offset, unsigned char* buffer,
                                            unsigned long count) {
    // A count of 0 is a seek, for which 0 means success.
    auto& self = *static_cast<FsAsyncStream*>(stream);
    if (count == 0 || offset >= self.size || !self._file) {
        return 0;
    }
    auto const available = static_cast<uint32_t>(std::min(count, self.size - offset));
    return self._file->readSync(static_cast<uint32_t>(offset), available, buffer) ? available : 0;
}

void FsAsyncStream::_freetype_close(FT_Stream stream) {
    static_cast<FsAsyncStream*>(stream)->_file.close();
}

} // namespace vectorfont::detail
