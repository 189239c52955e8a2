#pragma once

#include <array>
#include <cstdint>
#include <span>

// How the pieces of a game archive are scrambled and packed; docs/formats.md has the encodings.
namespace fs::async::gamearchive {

enum ScrambleMethod : uint16_t { Invert, SwapPairs, Reverse, XorKey };
enum Packing : uint32_t { Stored, Runs, VariableMatches, FixedMatches };

/// A byte above this announces a run of so many more than this.
inline constexpr uint8_t runBase = 192;

/// Works in place, and is its own inverse. Only `XorKey` uses the key, which must not be empty then.
using Decryptor = void (*)(std::span<uint8_t> data, std::span<uint8_t const> key);

/// Stays inside both buffers whatever the stored bytes say. True only when they fill `out` exactly.
using Unpacker = bool (*)(std::span<uint8_t> out, std::span<uint8_t const> stored);

/// Indexed by `ScrambleMethod` and by `Packing`.
extern std::array<Decryptor, 4> const decryptors;
extern std::array<Unpacker, 4> const unpackers;

} // namespace fs::async::gamearchive
