/*
 * Copies bytes into a block aligned to 128 and frees it again; the aligned `operator new` needs
 * the `operator delete` with the same alignment.
 */
#include "tests/support/data/AlignedImage.h"

#include <algorithm>
#include <new>

namespace support {
namespace {

constexpr std::align_val_t alignment{128};

} // namespace

AlignedImage::AlignedImage(std::span<std::byte const> bytes)
    : _bytes(static_cast<std::byte*>(::operator new(bytes.size(), alignment)), bytes.size()) {
    std::ranges::copy(bytes, _bytes.begin());
}

AlignedImage::~AlignedImage() {
    ::operator delete(_bytes.data(), alignment);
}

} // namespace support
