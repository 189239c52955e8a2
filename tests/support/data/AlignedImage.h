#pragma once

#include <cstddef>
#include <span>

namespace support {

/// A copy of an image at an address that suits any object in it.
class AlignedImage {
public:
    explicit AlignedImage(std::span<std::byte const> bytes);
    AlignedImage(AlignedImage const&) = delete;
    AlignedImage& operator=(AlignedImage const&) = delete;
    ~AlignedImage();

    std::byte* data() const { return _bytes.data(); }
    size_t size() const { return _bytes.size(); }
    std::span<std::byte> bytes() const { return _bytes; }

private:
    std::span<std::byte> _bytes;
};

} // namespace support
