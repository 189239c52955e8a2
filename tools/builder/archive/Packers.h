#pragma once

#include "fs/async/gamearchive/Codecs.h"

#include <vector>

namespace builder {

/// Encodes one piece of a game archive for the unpacker of that kind. Simple and greedy: the result may well
/// be larger than the piece.
std::vector<uint8_t> pack(fs::async::gamearchive::Packing packing, std::span<uint8_t const> piece);

} // namespace builder
