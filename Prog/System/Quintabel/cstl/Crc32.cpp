#include "cstl/Crc32.h"

#include <zlib.h>

void crc32Init(uint32_t& state) {
    state = ~0u;
}

void crc32Update(uint32_t& state, void const* data, size_t length) {
    // zlib answers a null block with its initial value, which would restart the sum.
    if (length != 0) {
        state = ~static_cast<uint32_t>(crc32_z(~state, static_cast<Bytef const*>(data), length));
    }
}

uint32_t crc32Final(uint32_t const& state) {
    return ~state;
}

uint32_t crc32Block(void const* data, size_t length) {
    return static_cast<uint32_t>(crc32_z(0, static_cast<Bytef const*>(data), length));
}
