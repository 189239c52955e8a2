/*
 * Cuts or wraps texts by measuring them with a font, in one set of templates for 8-bit and UTF-16
 * units. Cutting searches for the longest beginning that fits. Wrapping scans the text once from
 * blank to blank; at each it measures the current line and either goes on, ends the line there,
 * moves the last word down or splits a word. The finished lines gather in `_output`, and
 * `_lineStart` and `_lastBreak` carry the state between the steps.
 */
#include "game/stringUtils/TextFitting.h"

#include "font3/DrawText.h"

#include <algorithm>
#include <ranges>
#include <vector>

namespace utils::stringUtils {
namespace {

template <class Char>
float widthOf(font3::BaseFont const& font, Char const* text, size_t length) {
    float width = 0;
    float top = 0;
    float depth = 0;
    font3::measureText(&font, text, width, top, depth, static_cast<int>(length));
    return width;
}

/// Whether a text may be cut in front of this unit.
bool startsCharacter(char) {
    return true;
}

// A low surrogate is the second half of a pair, so a cut in front of it would leave two broken
// halves.
bool startsCharacter(Utf16 unit) {
    constexpr Utf16 firstLowSurrogate = 0xDC00;
    constexpr Utf16 lastLowSurrogate = 0xDFFF;
    return unit < firstLowSurrogate || unit > lastLowSurrogate;
}

/// The length of the longest beginning, of at least `shortest` units, that is no wider than `width`. It ends
/// between two characters if `shortest` does.
template <class Char>
size_t fittingLength(font3::BaseFont const& font, Char const* text, size_t shortest, size_t length,
                     float width) {
    auto const lengths = std::views::iota(shortest, length);
    auto const fitsWithTheNext = [&](size_t kept) { return widthOf(font, text, kept + 1) <= width; };
    // The binary search relies on widths that don't shrink as the text grows. With units 10 wide,
    // a width of 35 and `shortest` 0, the lengths 1 to 3 fit and 4 doesn't, so 3 are kept.
    // `shortest` itself is never measured and must not exceed `length`.
    size_t kept = shortest + (std::ranges::partition_point(lengths, fitsWithTheNext) - lengths.begin());
    while (kept > shortest && !startsCharacter(text[kept])) {
        --kept;
    }
    return kept;
}

template <class Char>
bool isBlank(Char character) {
    return character == ' ' || character == '\t';
}

/// Wraps one text, once.
template <class Char>
class WordWrapper {
public:
    WordWrapper(font3::BaseFont const& font, Char const* text, float width)
        : _font(font), _text(text), _length(cstl::stringLength(text)), _width(width) {}

    std::vector<Char> wrap() {
        // The scan includes the terminator, which counts as a break, so that the last word is
        // measured too.
        for (size_t scan = 0; scan <= _length;) {
            Char const character = _text[scan];
            if (character == '\n') {
                _endLine(scan, scan + 1);
            }
            scan = isBlank(character) || character == 0 ? _onBreak(scan) : scan + 1;
        }
        // The rest after the last line end gets no newline. Moving the output away is why an
        // object wraps only once.
        _output.insert(_output.end(), _text + _lineStart, _text + _length);
        return std::move(_output);
    }

private:
    float _widthUpTo(size_t end) const { return _widthBetween(_lineStart, end); }
    float _widthBetween(size_t start, size_t end) const { return widthOf(_font, _text + start, end - start); }

    /// Where the line's first word starts; `end` when there are only blanks before that.
    size_t _firstWord(size_t end) const {
        return std::find_if_not(_text + _lineStart, _text + end, isBlank<Char>) - _text;
    }

    void _endLine(size_t end, size_t nextStart) {
        _output.insert(_output.end(), _text + _lineStart, _text + end);
        _output.push_back('\n');
        _lineStart = _lastBreak = nextStart;
    }

    // These answer where the scan goes on.

    size_t _onBreak(size_t position) {
        size_t const firstWord = _firstWord(position);
        float const width = _widthUpTo(position);
        // A line that fills the width exactly ends at once, unless it holds nothing but blanks.
        if (width == _width && firstWord < position) {
            return _breakAt(position);
        }
        // With units 10 wide and a width of 60, "aa bb cc" has its last fitting break at 5. At the
        // end the line is 80 wide, so "cc" moves down and the result is "aa bb\ncc".
        if (width > _width && _lastBreak > firstWord) {
            return _moveWordDown(position);
        }
        // Blanks in front of the first word take no room from it.
        if (width < _width || _widthBetween(firstWord, position) <= _width) {
            _lastBreak = position;
            return position + 1;
        }
        return _splitWord(firstWord, position);
    }

    size_t _breakAt(size_t position) {
        // At the end of the text there is no blank to replace, and a line start behind the
        // terminator would spoil the final copy in `wrap`.
        if (position < _length) {
            _endLine(position, position + 1);
        }
        return position + 1;
    }

    size_t _moveWordDown(size_t wordEnd) {
        _endLine(_lastBreak, _lastBreak + 1);
        // `_endLine` has put the break at the line's start. If the moved word fits, the blank
        // behind it becomes the new break; otherwise a later step finds no break and splits.
        if (_widthUpTo(wordEnd) <= _width) {
            _lastBreak = wordEnd;
        }
        // At the end of the text the scan stays on the terminator, so that a moved last word which
        // is still too wide gets split.
        return std::min(wordEnd + 1, _length);
    }

    size_t _splitWord(size_t word, size_t wordEnd) {
        // One character stays on the line even if it doesn't fit.
        size_t shortest = 1;
        // Takes in the second half of a surrogate pair; the terminator stops the loop at the
        // latest.
        while (!startsCharacter(_text[word + shortest])) {
            ++shortest;
        }
        if (wordEnd <= word + shortest) {
            return _breakAt(wordEnd);
        }
        // One unit less than the word, as the whole is known not to fit. The test above keeps this
        // from falling below `shortest`.
        size_t const length = wordEnd - word - 1;
        size_t const end = word + fittingLength(_font, _text + word, shortest, length, _width);
        // No blank is dropped here. "abcdef" with units 10 wide and a width of 35 gives
        // "abc\ndef".
        _endLine(end, end);
        return end + 1;
    }

    font3::BaseFont const& _font;
    Char const* const _text;
    size_t const _length;
    float const _width;

    size_t _lineStart = 0;
    /// The latest blank up to which the line fits; its start when there is none.
    size_t _lastBreak = 0;
    std::vector<Char> _output;
};

template <class String, class Char>
String fittingBeginning(font3::BaseFont const& font, Char const* text, float width) {
    String result;
    result.assign(text, width < 0 ? 0 : fittingLength(font, text, 0, cstl::stringLength(text), width));
    return result;
}

template <class String, class Char>
String wrapped(font3::BaseFont const& font, Char const* text, float width) {
    size_t const length = cstl::stringLength(text);
    String result;
    // A text narrower than the width is copied unchanged, and so is any text when the width can't
    // hold "WW".
    if (length > 0 && widthOf(font, text, length) >= width && widthOf(font, "WW", 2) <= width) {
        std::vector<Char> const lines = WordWrapper(font, text, width).wrap();
        result.assign(lines.data(), lines.size());
    } else {
        result.assign(text);
    }
    return result;
}

} // namespace

cstring getMaxStrChar(font3::BaseFont const& font, char const* text, float width) {
    return fittingBeginning<cstring>(font, text, width);
}

wstring getMaxStrWChar(font3::BaseFont const& font, Utf16 const* text, float width) {
    return fittingBeginning<wstring>(font, text, width);
}

cstring wordWrapChar(font3::BaseFont const& font, char const* text, float width) {
    return wrapped<cstring>(font, text, width);
}

wstring wordWrapWChar(font3::BaseFont const& font, Utf16 const* text, float width) {
    return wrapped<wstring>(font, text, width);
}

} // namespace utils::stringUtils
