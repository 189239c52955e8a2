/*
 * Tries a loader on a sound file, then on cut and mutated copies, and checks how it refuses them.
 * `expectSurvivesDamage` makes the copies and counts the refusals, and `tryDamaged` judges one
 * attempt by its log and its pool balance. One generator, seeded from the options, drives all
 * mutations, so a failing index comes back with the same file and options.
 */
#include "tests/support/damage/Damage.h"

#include "cstl/Unaligned.h"
#include "ovs/Log.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gtest/gtest.h>

#include <random>

namespace support {
namespace {

using Bytes = std::vector<std::byte>;

/// Counts, offsets and sizes go wrong at the edges of their range, and a little off their true value.
uint32_t damagedWord(uint32_t word, size_t fileSize, std::mt19937& random) {
    auto const size = static_cast<uint32_t>(fileSize);
    // For a word of 100 the near misses are 99, 101, 96, 104, 92 and 108. Unsigned arithmetic
    // wraps, so 0 - 1 gives 0xFFFFFFFF.
    uint32_t const choices[] = {0,    1,        0xFFFF,   0x40000000, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF,
                                size, word + 1, word - 1, word + 4,   word - 4,   word + 8,   word - 8};
    return choices[random() % std::size(choices)];
}

// `bytes` must not be empty, since the position is a remainder by its size. Two of the four kinds
// aim at an aligned word: position 6 hits bytes 4 to 7. In a file of 10 bytes, position 9 has no
// whole word, as 8 + 4 > 10, and gets a random byte instead.
void mutateOnce(Bytes& bytes, std::mt19937& random) {
    size_t const position = random() % bytes.size();
    size_t const wordPosition = position - position % sizeof(uint32_t);
    auto const kind = random() % 4;
    if (kind >= 2 && wordPosition + sizeof(uint32_t) <= bytes.size()) {
        auto const word = cstl::loadUnaligned<uint32_t>(&bytes[wordPosition]);
        cstl::storeUnaligned<uint32_t>(&bytes[wordPosition], damagedWord(word, bytes.size(), random));
    } else if (kind == 1) {
        bytes[position] ^= std::byte{1} << (random() % 8);
    } else {
        bytes[position] = static_cast<std::byte>(random());
    }
}

/// Whether the bytes were accepted.
bool tryDamaged(Bytes& bytes, LoadAttempt const& attempt, DamageOptions const& options,
                std::string const& description) {
    PoolBalance const balance;
    bool isAccepted = false;
    bool hasLogged = false;
    {
        // The capture ends with this block, so that nothing it holds is among the live blocks
        // counted below.
        LogCapture const log(ovs::MSG_ERROR);
        isAccepted = attempt(bytes);
        hasLogged = !log.lines().empty();
    }
    size_t const leakedBlocks = balance.liveBlocks();
    EXPECT_TRUE(isAccepted || hasLogged || !options.expectsLoggedRefusals)
        << description << " was refused silently";
    EXPECT_TRUE(leakedBlocks == 0 || !options.expectsNoLeaks) << description << " leaked\n"
                                                              << balance.report();
    return isAccepted;
}

} // namespace

void expectSurvivesDamage(std::span<std::byte const> file, LoadAttempt const& attempt,
                          DamageOptions const& options) {
    // The sound file comes first, so that whatever is set up on first use doesn't count as a leak.
    Bytes sound(file.begin(), file.end());
    ASSERT_FALSE(sound.empty());
    ASSERT_TRUE(attempt(sound)) << "the sound file was refused";

    size_t refusals = 0;
    size_t const truncations = std::min(file.size(), options.maxTruncations);
    for (size_t index = 0; index < truncations && !testing::Test::HasFailure(); ++index) {
        // With 1500 cuts, a file of 6000 bytes is cut at 0, 4, 8 and so on up to 5996; one of 100
        // bytes is cut at every length from 0 to 99. The product is taken in 64 bits, so a 32-bit
        // `size_t` can't make it overflow.
        auto const length = static_cast<size_t>(uint64_t{index} * file.size() / truncations);
        Bytes bytes(file.begin(), file.begin() + length);
        refusals += !tryDamaged(bytes, attempt, options, "the cut at " + std::to_string(length));
    }

    std::mt19937 random(options.seed);
    for (size_t index = 0; index < options.mutations && !testing::Test::HasFailure(); ++index) {
        // Each mutation starts from the sound bytes, so neither earlier damage nor an attempt's
        // own changes carry over.
        Bytes bytes(file.begin(), file.end());
        for (auto changes = 1 + random() % 3; changes > 0; --changes) {
            mutateOnce(bytes, random);
        }
        refusals += !tryDamaged(bytes, attempt, options, "mutation " + std::to_string(index));
    }
    // A mutation may hit bytes that don't matter or write back the old value, so a single
    // acceptance is no failure; only a run without one refusal is.
    EXPECT_GT(refusals, 0u) << "no damage was ever noticed";
}

} // namespace support
