#pragma once

#include "datacompile/saver/IWriter.h"

#include <vector>

namespace fs {
class FILE_STREAM;
}

namespace datacompile::ext::fs {

/// Sends an image to a stream, which stays the caller's, through one large buffer. The stream stands at its
/// start.
class Writer_fs_FileBinWriter final : public IWriter {
public:
    static constexpr size_t bufferSize = 131072;

    explicit Writer_fs_FileBinWriter(::fs::FILE_STREAM& stream);
    Writer_fs_FileBinWriter(Writer_fs_FileBinWriter const&) = delete;
    Writer_fs_FileBinWriter& operator=(Writer_fs_FileBinWriter const&) = delete;
    ~Writer_fs_FileBinWriter() override { _flush(); }

    void write(void const* data, size_t size) override;
    uint32_t getPosition() override { return _passed + static_cast<uint32_t>(_buffer.size()); }
    void setPosition(uint32_t position) override;

private:
    void _flush();

    ::fs::FILE_STREAM& _stream;
    std::vector<std::byte> _buffer;
    uint32_t _passed = 0;
};

} // namespace datacompile::ext::fs
