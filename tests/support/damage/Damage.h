#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

namespace support {

struct DamageOptions {
    /// Longer files are cut at this many lengths, spread evenly, instead of at every one.
    size_t maxTruncations = 1500;
    size_t mutations = 600;
    uint32_t seed = 1;
    /// Whether a refusal must log an error, or something graver.
    bool expectsLoggedRefusals = true;
    /// Whether our pools must balance after each attempt.
    bool expectsNoLeaks = true;
};

/// Loads the bytes, uses what was loaded, unloads it, and answers whether they were accepted. It may change
/// them.
using LoadAttempt = std::function<bool(std::vector<std::byte>& bytes)>;

/// Hands `attempt` a sound file, every truncation of it, and a seeded run of mutations. The current test
/// fails unless the sound file is accepted, some damage is refused, and the expectations of `options` hold.
/// Crashes and overruns are for the sanitizers to find: each attempt gets a block of exactly its size.
///
///     support::expectSurvivesDamage(builder::dataFile("/a", image), [&](auto& bytes) {
///         data.write("a", bytes);
///         return !datamng::loadFile<Movie>("/a").isNull();
///     });
void expectSurvivesDamage(std::span<std::byte const> file, LoadAttempt const& attempt,
                          DamageOptions const& options = {});

} // namespace support
