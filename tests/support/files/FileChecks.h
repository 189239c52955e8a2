/*
 * Makes contents for test files and compares them with what a driver reads back synchronously.
 * `readRange` returns either the bytes or a marker text, so a test can compare the result directly
 * and see from it whether opening or reading failed. `readAll` and `expectRandomRanges` build on
 * it.
 */
#pragma once

#include "fs/async/FileHandle.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

// For tests of file drivers.
namespace support {

/// Noise, runs and repeats in turn, so that every packer finds work. The same for the same seed.
inline std::string sampleBytes(size_t size, unsigned seed = 1) {
    std::mt19937 random(seed);
    std::string bytes;
    while (bytes.size() < size) {
        // Each round adds 1 to 300 random bytes, a run of up to 99 equal ones and a copy from
        // somewhere in the bytes so far. The excess is cut off at the end.
        size_t const length = random() % 300 + 1;
        for (size_t i = 0; i < length; ++i) {
            bytes += static_cast<char>(random());
        }
        bytes.append(random() % 100, static_cast<char>(random()));
        bytes += bytes.substr(random() % bytes.size(), length);
    }
    return bytes.substr(0, size);
}

inline constexpr char readFailed[] = "<read failed>";
inline constexpr char openFailed[] = "<open failed>";

inline std::string readRange(fs::async::FileHandle const& file, size_t offset, size_t size) {
    std::string bytes(size, '?');
    if (!file) {
        return openFailed;
    }
    return file->readSync(static_cast<uint32_t>(offset), static_cast<uint32_t>(size), bytes.data())
               ? bytes
               : readFailed;
}

inline std::string readAll(char const* path) {
    fs::async::FileHandle const file(path);
    // An empty file gives "" without a read. One that didn't open goes on to `readRange`, which
    // returns the open marker.
    return file && file->getSize() == 0 ? "" : readRange(file, 0, file ? file->getSize() : 0);
}

/// Reads the last byte of `path` and ranges of all sizes, in no order.
inline void expectRandomRanges(char const* path, std::string const& source, size_t largestRead = SIZE_MAX) {
    fs::async::FileHandle const file(path);
    ASSERT_TRUE(file) << path;
    ASSERT_EQ(file->getSize(), source.size()) << path;
    // `source` needs at least one byte, here and for the remainder that picks an offset.
    ASSERT_EQ(readRange(file, source.size() - 1, 1), source.substr(source.size() - 1)) << path;
    std::mt19937 random(2);
    for (int i = 0; i < 40; ++i) {
        size_t const offset = random() % source.size();
        // The limit doubles each round: 2 << 3 = 16 bytes in round 3, 1 MiB in round 19, and 2
        // again in round 20. `largestRead` must be at least 1, or the next line would divide by
        // zero.
        size_t const limit = std::min({source.size() - offset, largestRead, size_t{2} << i % 20});
        size_t const size = random() % limit + 1;
        // Comparing inside ASSERT_TRUE keeps the contents, up to a megabyte, out of the failure
        // message.
        ASSERT_TRUE(readRange(file, offset, size) == source.substr(offset, size))
            << path << ": " << size << " bytes at " << offset;
    }
}

} // namespace support
