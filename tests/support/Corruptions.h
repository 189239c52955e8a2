#pragma once

#include <cstddef>
#include <random>
#include <span>
#include <vector>

// Damaged copies of a sound file, for tests that a loader survives them. `visit` takes a
// `std::vector<std::byte> const&` of exactly the copy's size, so that a sanitizer sees any read beyond it.
namespace support {

/// Every proper prefix, the empty one included.
template <class Visitor>
void forEachTruncation(std::span<std::byte const> file, Visitor visit) {
    for (size_t size = 0; size < file.size(); ++size) {
        visit(std::vector<std::byte>(file.begin(), file.begin() + size));
    }
}

/// `count` copies with one to three bytes changed, the same on every run and target.
template <class Visitor>
void forEachMutation(std::span<std::byte const> file, int count, Visitor visit) {
    std::mt19937 random(1);
    for (int i = 0; i < count; ++i) {
        std::vector<std::byte> copy(file.begin(), file.end());
        for (unsigned changes = random() % 3 + 1; changes > 0; --changes) {
            std::byte& byte = copy[random() % copy.size()];
            // Near misses and extremes find more than noise does.
            std::byte const values[] = {byte ^ std::byte(1 << random() % 8), std::byte{0}, std::byte{0xFF},
                                        std::byte(random() & 0xFF)};
            byte = values[random() % std::size(values)];
        }
        visit(copy);
    }
}

} // namespace support
