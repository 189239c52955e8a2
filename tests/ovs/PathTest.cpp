/*
 * Runs the path functions over tables of inputs and expected results. Most of them write into a
 * caller's buffer and tell by their result whether they succeeded; resultOf() turns that into one
 * string, with a marker for failure. The later tests cover the length limit, classification and
 * comparison.
 */
#include "ovs/Path.h"

#include <gtest/gtest.h>

#include <string>

namespace {

constexpr char const* fails = "<fails>";

struct Case {
    char const* first;
    char const* second;
    char const* expected;
};

/// Runs an operation on a buffer that starts as `initial`.
template <class Operation>
std::string resultOf(std::string const& initial, Operation operation) {
    char buffer[ovsMaxPath] = {};
    initial.copy(buffer, ovsMaxPath - 1);
    // On failure the buffer is ignored, so no case depends on what a failed operation leaves in
    // it.
    return operation(buffer) ? buffer : fails;
}

} // namespace

TEST(Path, Combines) {
    // Climbing above a relative start keeps the surplus: "a/b/" with "../../../c" gives "../c".
    // Above a drive root there is nowhere to go, so that fails. Separators of the second path are
    // changed to those of the first, as in "a\b\c\d".
    Case const cases[] = {
        {"data", "x/../y", "data/y"},
        {nullptr, "a", ".\\a"},
        {"C:\\", "..", fails},
        {"a/", "../b", "b"},
        {"a", "../b", "b"},
        {"a/b", "../c", "a/c"},
        {"a/b/", "../../../c", "../c"},
        {"..", "../a", "../../a"},
        {"/a", "../b", "/b"},
        {"a\\b", ".//c/d", "a\\b\\c\\d"},
        {"a", nullptr, "a"},
        {nullptr, nullptr, fails},
        {"", "a/b", "/a/b"},
    };
    for (Case const& c : cases) {
        EXPECT_EQ(resultOf("", [&](char* out) { return ovsPathCombine(out, c.first, c.second); }),
                  c.expected);
    }
}

TEST(Path, AppliesRelativePaths) {
    // Dot segments are resolved at the start of the second path alone: "../d" takes the c off
    // "a/b/c", but "b/../c" is appended as it stands.
    Case const cases[] = {{"a/b/c", "../d", "a/b/d"}, {"a/b", "../c", "a\\c"}, {"a", "./../b", "b"},
                          {"a/", "/b", "a/b"},        {"a", "/b", "a/b"},      {"a", "b/../c", "a/b/../c"}};
    for (Case const& c : cases) {
        EXPECT_EQ(resultOf(c.first, [&](char* path) { return ovsPathApplyRelative(path, c.second); }),
                  c.expected);
    }
}

TEST(Path, ChangesExtensions) {
    // A dot in a directory name or at the start of a file name begins no extension, so ".rc"
    // becomes ".rc.x". Of several extensions the last is replaced, and the new one may come with
    // or without its dot.
    Case const cases[] = {{"dir.x/name", "png", "dir.x/name.png"},
                          {"name.txt", nullptr, "name"},
                          {"a.b.c", ".d", "a.b.d"},
                          {".rc", "x", ".rc.x"},
                          {"name", nullptr, "name"}};
    for (Case const& c : cases) {
        EXPECT_EQ(resultOf(c.first, [&](char* path) { return ovsPathChangeExtension(path, c.second); }),
                  c.expected);
    }
}

TEST(Path, SplitsIntoDirectoryAndName) {
    // Here the second field is the expected directory and the third the expected file name.
    Case const cases[] = {{"a/b\\c.x", "a/b", "c.x"}, {"c", "", "c"}, {"/c", "", "c"}, {"a/", "a", ""}};
    for (Case const& c : cases) {
        EXPECT_EQ(resultOf("", [&](char* out) { return ovsPathGetDir(out, c.first); }), c.second);
        EXPECT_EQ(resultOf("", [&](char* out) { return ovsPathGetFileName(out, c.first); }), c.expected);
    }
}

TEST(Path, RefusesResultsThatDoNotFit) {
    // The longest path that fits has ovsMaxPath - 1 characters, which leaves one for the
    // terminator.
    for (size_t length : {ovsMaxPath - 1, ovsMaxPath}) {
        std::string const name(length, 'n');
        // Two characters shorter, so that a separator or dot plus "x" brings the result to exactly
        // the tested length.
        std::string const stem = name.substr(2);
        auto const succeeds = [&](auto operation) { return resultOf(stem, operation) != fails; };
        bool const fits = length < ovsMaxPath;
        EXPECT_EQ(succeeds([&](char* out) { return ovsPathCombine(out, name.c_str(), ""); }), fits);
        EXPECT_EQ(succeeds([&](char* out) { return ovsPathCombine(out, stem.c_str(), "x"); }), fits);
        EXPECT_EQ(succeeds([&](char* out) { return ovsPathApplyRelative(out, "x"); }), fits);
        EXPECT_EQ(succeeds([&](char* out) { return ovsPathChangeExtension(out, "x"); }), fits);
        EXPECT_EQ(succeeds([&](char* out) { return ovsPathGetDir(out, (name + "/f").c_str()); }), fits);
        EXPECT_EQ(succeeds([&](char* out) { return ovsPathGetFileName(out, ("d/" + name).c_str()); }), fits);
    }
}

TEST(Path, ClassifiesAndCompares) {
    for (char const* path : {"./a", "..", "..\\a", "name"}) {
        EXPECT_TRUE(ovsPathIsRelative(path)) << path;
    }
    // A plain "a/b" does not count as relative here, though a bare name does, and a leading dot
    // counts only as a whole segment.
    for (char const* path : {"a/b", "/a", ".a/b"}) {
        EXPECT_FALSE(ovsPathIsRelative(path)) << path;
    }
    EXPECT_EQ(ovsPathCompare("A/b", "a\\B"), 0);
    EXPECT_GT(ovsPathCompare("a/", "a"), 0);
    EXPECT_EQ(resultOf("a/b\\c", [](char* path) { return ovsPathSetSeparators(path, 0); }), "a/b/c");
    // One separator is removed per call, and an empty path is a failure.
    EXPECT_EQ(resultOf("a//", ovsPathRemoveTrailingSeparator), "a/");
    EXPECT_EQ(resultOf("", ovsPathRemoveTrailingSeparator), fails);
}
