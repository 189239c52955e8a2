/*
 * Turns the stored bytes of a piece back into file bytes through two tables of functions: one kind
 * unscrambles a buffer in place, the other unpacks it into a second buffer. The functions share no
 * state, and a caller has to check an index before using it on a table. Lengths and distances come
 * from the stored data, so the unpackers test them against the output before they write.
 */
#include "fs/async/gamearchive/Codecs.h"

#include "cstl/ByteReader.h"

namespace fs::async::gamearchive {
namespace {

using Output = std::span<uint8_t>;
using Input = std::span<uint8_t const>;

void invert(Output data, Input) {
    for (uint8_t& byte : data) {
        byte = ~byte;
    }
}

void swapPairs(Output data, Input) {
    // An odd last byte stays where it is: of five bytes, 0 and 1 trade places, then 2 and 3, and 4
    // is left alone.
    for (size_t i = 0; i + 1 < data.size(); i += 2) {
        std::swap(data[i], data[i + 1]);
    }
}

void reverse(Output data, Input) {
    std::ranges::reverse(data);
}

void xorKey(Output data, Input key) {
    size_t keyIndex = 0;
    for (uint8_t& byte : data) {
        byte ^= key[keyIndex];
        // The key starts over at its end: with three key bytes the index runs 0, 1, 2, 0.
        keyIndex = keyIndex + 1 < key.size() ? keyIndex + 1 : 0;
    }
}

bool unpackStored(Output out, Input stored) {
    if (stored.size() != out.size()) {
        return false;
    }
    std::ranges::copy(stored, out.begin());
    return true;
}

bool unpackRuns(Output out, Input stored) {
    cstl::ByteReader in(std::as_bytes(stored));
    while (!in.atEnd()) {
        size_t count = 1;
        auto value = in.read<uint8_t>();
        // With a base of 192, the bytes 195 and 7 give three 7s, while 100 stands for itself. A
        // single value above 192 can only be stored as a run of one: 193, then the value.
        if (value > runBase) {
            count = value - runBase;
            value = in.read<uint8_t>();
        }
        if (count > out.size()) {
            return false;
        }
        std::fill_n(out.begin(), count, value);
        out = out.subspan(count);
    }
    return in.ok() && out.empty();
}

/// A copy of earlier output.
struct Match {
    uint32_t length;
    uint32_t distance;
};

/// Groups of seven bits, the highest first; a fourth byte counts whole.
uint32_t readNumber(cstl::ByteReader& in, uint8_t byte) {
    constexpr uint8_t continues = 0x80;
    uint32_t value = 0;
    for (int groups = 1; groups < 4 && (byte & continues); ++groups) {
        // The marker bit is taken off before the shift: 0x81 0x05 gives (129 - 128) << 7 = 128,
        // then 128 + 5 = 133.
        value = (value + byte - continues) << 7;
        byte = in.read<uint8_t>();
    }
    return value + byte;
}

Match readVariableMatch(cstl::ByteReader& in, uint8_t firstByte) {
    uint32_t const length = readNumber(in, firstByte);
    return {length, readNumber(in, in.read<uint8_t>())};
}

Match readFixedMatch(cstl::ByteReader& in, uint8_t firstByte) {
    return {firstByte, in.read<uint16_t>()};
}

template <Match readMatch(cstl::ByteReader&, uint8_t)>
bool unpackMatches(Output out, Input stored) {
    cstl::ByteReader in(std::as_bytes(stored));
    auto const escape = in.read<uint8_t>();
    size_t done = 0;
    while (!in.atEnd()) {
        auto const byte = in.read<uint8_t>();
        // A zero after the escape byte stands for the escape value itself as a literal; any other
        // byte begins a match.
        uint8_t const matchStart = byte == escape ? in.read<uint8_t>() : 0;
        if (matchStart == 0) {
            if (done == out.size()) {
                return false;
            }
            out[done++] = byte;
            continue;
        }
        Match const match = readMatch(in, matchStart);
        // The length is compared with the space left instead of being added to `done`, so a huge
        // length cannot wrap past the test.
        if (match.distance == 0 || match.distance > done || match.length > out.size() - done) {
            return false;
        }
        // Byte by byte, because a match may run into its own output.
        for (size_t const end = done + match.length; done < end; ++done) {
            // With a distance of 1 and a length of 4, the last byte written is repeated four
            // times.
            out[done] = out[done - match.distance];
        }
    }
    return in.ok() && done == out.size();
}

} // namespace

std::array<Decryptor, 4> const decryptors = {invert, swapPairs, reverse, xorKey};
std::array<Unpacker, 4> const unpackers = {unpackStored, unpackRuns, unpackMatches<readVariableMatch>,
                                           unpackMatches<readFixedMatch>};

} // namespace fs::async::gamearchive
