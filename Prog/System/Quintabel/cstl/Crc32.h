#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

// The standard CRC-32 (IEEE 802.3). It is the engine's string key, type id and message checksum.

void crc32Init(uint32_t& state);
void crc32Update(uint32_t& state, void const* data, size_t length);
uint32_t crc32Final(uint32_t const& state);

/// The CRC-32 of one block.
uint32_t crc32Block(void const* data, size_t length);

/// The CRC-32 of a text without its terminator. Usable in constant expressions.
constexpr uint32_t typeIdOfName(std::string_view name) {
    if (!std::is_constant_evaluated()) {
        return crc32Block(name.data(), name.size());
    }
    constexpr uint32_t reflectedPolynomial = 0xEDB88320;
    uint32_t state = ~0u;
    for (char const character : name) {
        state ^= static_cast<uint8_t>(character);
        for (int bit = 0; bit < 8; ++bit) {
            state = (state >> 1) ^ ((state & 1) != 0 ? reflectedPolynomial : 0);
        }
    }
    return ~state;
}
