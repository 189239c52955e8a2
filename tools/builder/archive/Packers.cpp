/*
 * Packs one piece of a file as runs, as matches with earlier bytes, or as a plain copy. The two
 * match formats share one search and differ only in their limits and in how a match is written,
 * which `MatchCoding` holds. No state outlives a call, so a piece can be unpacked without its
 * neighbours.
 */
#include "tools/builder/archive/Packers.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <utility>

namespace builder {
namespace {

using namespace fs::async::gamearchive;
using Input = std::span<uint8_t const>;
using Output = std::vector<uint8_t>;

/// A shorter match would save nothing.
constexpr size_t shortestMatch = 8;

Output packRuns(Input piece) {
    constexpr size_t longestRun = 255 - runBase;
    Output out;
    while (!piece.empty()) {
        size_t count = 1;
        while (count < std::min(piece.size(), longestRun) && piece[count] == piece[0]) {
            ++count;
        }
        // A lone byte above `runBase` needs a count of 1 before it, or it would be read as a count
        // itself. Lower bytes stand alone.
        if (count > 1 || piece[0] > runBase) {
            out.push_back(static_cast<uint8_t>(runBase + count));
        }
        out.push_back(piece[0]);
        piece = piece.subspan(count);
    }
    return out;
}

struct MatchCoding {
    size_t maxLength;
    size_t maxDistance;
    void (*write)(Output& out, size_t length, size_t distance);
};

void writeNumber(Output& out, size_t number) {
    // Seven bits to a byte, highest first, with the top bit set on all but the last: 300 becomes
    // 0x82 0x2C. Numbers must stay below 2^28.
    for (int shift = 21; shift > 0; shift -= 7) {
        if (number >> shift != 0) {
            out.push_back(static_cast<uint8_t>(number >> shift | 0x80));
        }
    }
    out.push_back(number & 0x7F);
}

void writeVariableMatch(Output& out, size_t length, size_t distance) {
    writeNumber(out, length);
    writeNumber(out, distance);
}

void writeFixedMatch(Output& out, size_t length, size_t distance) {
    out.push_back(static_cast<uint8_t>(length));
    out.push_back(static_cast<uint8_t>(distance));
    out.push_back(static_cast<uint8_t>(distance >> 8));
}

constexpr size_t largestNumber = (1 << 28) - 1;
constexpr MatchCoding variableCoding{largestNumber, largestNumber, writeVariableMatch};
constexpr MatchCoding fixedCoding{UINT8_MAX, UINT16_MAX, writeFixedMatch};

// The rarest byte makes the best escape, as its literals cost an extra byte. Ties go to the lowest
// value.
uint8_t rarestByte(Input piece) {
    std::array<size_t, 256> counts = {};
    for (uint8_t const byte : piece) {
        ++counts[byte];
    }
    return static_cast<uint8_t>(std::ranges::min_element(counts) - counts.begin());
}

Output packMatches(Input piece, MatchCoding const& coding) {
    uint8_t const escape = rarestByte(piece);
    Output out = {escape};
    // Where each sequence of `shortestMatch` bytes was last seen.
    std::unordered_map<uint64_t, size_t> lastSeen;
    for (size_t position = 0; position < piece.size();) {
        Input const ahead = piece.subspan(position, std::min(piece.size() - position, coding.maxLength));
        size_t distance = 0;
        if (ahead.size() >= shortestMatch) {
            uint64_t sequence = 0;
            std::memcpy(&sequence, ahead.data(), shortestMatch);
            size_t& seenAt = lastSeen.try_emplace(sequence, position).first->second;
            // A sequence seen for the first time was just entered at `position`, which makes the
            // distance 0: no match. Otherwise the old place is used and replaced by this one.
            distance = position - std::exchange(seenAt, position);
        }

        if (distance != 0 && distance <= coding.maxDistance) {
            // The match may run into the bytes it is producing. For 20 equal bytes, the first is a
            // literal and the other 19 are one match at distance 1.
            size_t const length =
                std::ranges::mismatch(ahead, piece.subspan(position - distance)).in1 - ahead.begin();
            out.push_back(escape);
            coding.write(out, length, distance);
            position += length;
        } else {
            out.push_back(piece[position++]);
            if (out.back() == escape) {
                // A match is at least 8 long, so its first byte after the escape is never 0. A 0
                // there can therefore mark a literal escape.
                out.push_back(0);
            }
        }
    }
    return out;
}

} // namespace

std::vector<uint8_t> pack(Packing packing, std::span<uint8_t const> piece) {
    switch (packing) {
    case Runs:
        return packRuns(piece);
    case VariableMatches:
        return packMatches(piece, variableCoding);
    case FixedMatches:
        return packMatches(piece, fixedCoding);
    case Stored:
        break;
    }
    return {piece.begin(), piece.end()};
}

} // namespace builder
