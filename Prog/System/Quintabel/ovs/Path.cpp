/*
 * Computes paths purely as text, without asking the file system. Functions that assemble a path
 * collect it in a `PathBuilder` and copy it out as their last step, so the caller's buffer stays
 * untouched on failure and may also be an input. Small helpers on string views find the file name,
 * the directory and the separator to insert. Functions that only cut or exchange characters work
 * directly in the caller's buffer.
 */
#include "ovs/Path.h"

#include "str/CString.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace {

using std::string_view;

constexpr char defaultSeparator = '\\';
constexpr char const* separators = "/\\";

/// A path under construction. Once something hasn't fitted it stays failed, so callers check only at the end.
class PathBuilder {
public:
    explicit PathBuilder(string_view start) { append(start); }

    string_view text() const { return {_text, _length}; }
    bool endsWithSeparator() const { return _length > 0 && ovsPathIsSeparator(_text[_length - 1]); }

    void append(string_view part) {
        // One byte stays reserved for the terminator, so the longest path has 259 characters. A
        // part that doesn't fit leaves the text as it was and marks the whole result as failed.
        if (_length + part.size() >= ovsMaxPath) {
            fail();
            return;
        }
        _length += part.copy(_text + _length, part.size());
    }

    void append(char character) { append({&character, 1}); }
    // Only for shortening: a greater length would expose characters that were never set. An
    // earlier failure stays.
    void truncate(size_t length) { _length = length; }
    void fail() { _failed = true; }

    bool copyTo(char* out) const {
        if (!_failed) {
            out[text().copy(out, _length)] = '\0';
        }
        return !_failed;
    }

private:
    char _text[ovsMaxPath];
    size_t _length = 0;
    bool _failed = false;
};

// The first path that has a separator decides: "a/b" with "c\d" gives '/'.
char chooseSeparator(string_view first, string_view second = {}) {
    for (string_view path : {first, second}) {
        if (size_t const position = path.find_first_of(separators); position != string_view::npos) {
            return path[position];
        }
    }
    return defaultSeparator;
}

/// Where the file name starts: 0 when the path has no separator.
size_t fileNameStart(string_view path) {
    // Without a match `npos` + 1 wraps around to 0.
    return path.find_last_of(separators) + 1;
}

string_view directoryOf(string_view path) {
    // Taking the maximum with 1 keeps the subtraction from wrapping. "a/b" gives "a", while "name"
    // and "/name" both give an empty directory.
    return path.substr(0, std::max<size_t>(fileNameStart(path), 1) - 1);
}

// The component must be followed by a separator: "../x" starts with "..", but ".." alone and "..x"
// don't.
bool startsWithComponent(string_view path, string_view component) {
    return path.size() > component.size() && path.starts_with(component) &&
           ovsPathIsSeparator(path[component.size()]);
}

// Removes the last component, or adds a ".." when there is none to remove. "C:\dir\" becomes
// "C:\", and a further step fails there. "a\" becomes empty, the next step makes it "..\" and the
// one after that "..\..\".
void goUp(PathBuilder& path, char separator) {
    if (!path.text().empty() && !path.endsWithSeparator()) {
        path.append(separator);
    }
    string_view const text = path.text();
    if (text.size() == 3 && text[1] == ':') {
        path.fail();
    } else if (text.size() >= 2 && text[text.size() - 2] != '.') {
        path.truncate(fileNameStart(text.substr(0, text.size() - 1)));
    } else {
        path.append("..");
        path.append(separator);
    }
}

} // namespace

bool ovsPathCombine(char* out, char const* base, char const* relative) {
    if (!out || (!base && !relative)) {
        return false;
    }
    PathBuilder path(base ? base : ".");
    string_view rest = relative ? relative : "";
    char const separator = chooseSeparator(path.text(), rest);
    // With nothing to append, a base of "." comes out as ".\".
    if (path.text() == "." || path.text() == "..") {
        path.append(separator);
    }
    // An empty base is what ovsPathGetDir leaves of the root, unlike a base that ".." has used up.
    bool const fromRoot = path.text().empty();

    while (!rest.empty()) {
        string_view const component = rest.substr(0, rest.find_first_of(separators));
        bool const isLast = component.size() == rest.size();
        // The separator after a component is consumed with it; the last component has none.
        rest.remove_prefix(component.size() + (isLast ? 0 : 1));
        if (component == "..") {
            // The result ends in a separator even if ".." came last: "a/b" with ".." gives "a/".
            goUp(path, separator);
        } else if (!component.empty() && component != ".") {
            // An empty base with "dir/file" gives "/dir/file", but "a" with "../b" gives "b",
            // because there the path only became empty on the way.
            if (path.text().empty() ? fromRoot : !path.endsWithSeparator()) {
                path.append(separator);
            }
            path.append(component);
            // Keeps a trailing separator of `relative`: "a" with "b/" gives "a/b/".
            if (!isLast) {
                path.append(separator);
            }
        }
    }
    return path.copyTo(out);
}

bool ovsPathApplyRelative(char* base, char const* relative) {
    if (!base || !relative) {
        return false;
    }
    string_view start = base;
    string_view rest = relative;
    while (startsWithComponent(rest, "..") || startsWithComponent(rest, ".")) {
        // The second character tells "../" from "./". Each "../" takes one component off the base,
        // so "a/b/c" with "../d" gives "a/b/d". Once the base is used up, further ones have no
        // effect, unlike in `goUp`.
        if (rest[1] == '.') {
            start = directoryOf(start);
        }
        rest.remove_prefix(rest.find_first_of(separators) + 1);
    }

    PathBuilder path(start);
    bool const restHasSeparator = !rest.empty() && ovsPathIsSeparator(rest.front());
    // Exactly one separator goes into the joint: one of two is dropped, and a missing one is
    // inserted unless the base is empty.
    if (path.endsWithSeparator() && restHasSeparator) {
        rest.remove_prefix(1);
    } else if (!start.empty() && !path.endsWithSeparator() && !restHasSeparator) {
        path.append(chooseSeparator(start, rest));
    }
    path.append(rest);
    return path.copyTo(base);
}

bool ovsPathGetDir(char* out, char const* path) {
    return out && path && PathBuilder(directoryOf(path)).copyTo(out);
}

bool ovsPathGetFileName(char* out, char const* path) {
    return out && path && PathBuilder(ovsPathFindFileName(path)).copyTo(out);
}

char const* ovsPathFindFileName(char const* path) {
    // Points into `path` itself. After a trailing separator that is the terminator, so the name is
    // empty.
    return path ? path + fileNameStart(path) : nullptr;
}

bool ovsPathRemoveTrailingSeparator(char* path) {
    if (!path || !*path) {
        return false;
    }
    char& last = path[std::strlen(path) - 1];
    if (ovsPathIsSeparator(last)) {
        last = '\0';
    }
    return true;
}

bool ovsPathSetSeparators(char* path, char separator) {
    if (!path) {
        return false;
    }
    // A path without separators gets the default here, but then there is nothing to replace.
    char const replacement = separator ? separator : chooseSeparator(path);
    std::replace_if(path, path + std::strlen(path), ovsPathIsSeparator, replacement);
    return true;
}

bool ovsPathChangeExtension(char* path, char const* extension) {
    if (!path) {
        return false;
    }
    string_view stem = path;
    size_t const dot = stem.rfind('.');
    // The dot must lie in the file name, so "dir.x/name" has no extension, and a dot that opens
    // the path doesn't count either.
    if (dot != string_view::npos && dot > 0 && dot >= fileNameStart(stem)) {
        stem = stem.substr(0, dot);
    }
    PathBuilder result(stem);
    if (extension) {
        result.append('.');
        // "txt" and ".txt" give the same result; an empty extension leaves just the dot.
        result.append(*extension == '.' ? extension + 1 : extension);
    }
    return result.copyTo(path);
}

bool ovsPathIsRelative(char const* path) {
    // "." and ".." alone pass the first test, as they contain no separator.
    return path &&
           (fileNameStart(path) == 0 || startsWithComponent(path, ".") || startsWithComponent(path, ".."));
}

int ovsPathCompare(char const* left, char const* right) {
    if (!left || !right) {
        // Null sorts before any string and equals null.
        return (left != nullptr) - (right != nullptr);
    }
    for (;; ++left, ++right) {
        if (ovsPathIsSeparator(*left) && ovsPathIsSeparator(*right)) {
            continue;
        }
        int const difference = str::toLower(*left) - str::toLower(*right);
        // Reaching the end of `left` with no difference means that `right` ended too. "a/B" and
        // "A\b" compare as equal.
        if (difference != 0 || !*left) {
            return difference;
        }
    }
}
