#pragma once

#include <cstddef>

// Path arithmetic on C strings. Both '/' and '\' separate. Where a separator has to be inserted, it is the
// first one found in the inputs, or else '\'. Every buffer that is written holds `ovsMaxPath` bytes; a
// function answers false, leaving the buffer alone, for a null argument or a result that doesn't fit.

inline constexpr size_t ovsMaxPath = 260;

constexpr bool ovsPathIsSeparator(char character) {
    return character == '/' || character == '\\';
}

/// Appends `relative` to `base` (null: "."), resolving its "." and ".." components. Fails above a drive's
/// root.
bool ovsPathCombine(char* out, char const* base, char const* relative);

/// Appends `relative` to `base` in place, resolving only its leading "./" and "../".
bool ovsPathApplyRelative(char* base, char const* relative);

/// The part before the last separator; empty when there is none.
bool ovsPathGetDir(char* out, char const* path);

/// The part after the last separator; the whole path when there is none.
bool ovsPathGetFileName(char* out, char const* path);
char const* ovsPathFindFileName(char const* path);

/// Removes at most one; fails on an empty path.
bool ovsPathRemoveTrailingSeparator(char* path);

/// Makes all separators `separator`, or, for 0, the same as the first.
bool ovsPathSetSeparators(char* path, char separator);

/// Replaces or adds the extension (with or without its dot), or removes it for null.
bool ovsPathChangeExtension(char* path, char const* extension);

/// True for a bare name and for a path that starts with a "." or ".." component. "a/b" is not relative in
/// this sense: setup files resolve their folder directives by that rule.
bool ovsPathIsRelative(char const* path);

/// Orders like `strcmp`, ignoring case and the kind of separator.
int ovsPathCompare(char const* left, char const* right);
