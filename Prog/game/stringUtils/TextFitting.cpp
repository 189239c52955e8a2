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

/// The length of the longest beginning, of at least `shortest` characters, that is no wider than `width`.
template <class Char>
size_t fittingLength(font3::BaseFont const& font, Char const* text, size_t shortest, size_t length,
                     float width) {
    auto const lengths = std::views::iota(shortest, length);
    auto const fitsWithTheNext = [&](size_t kept) { return widthOf(font, text, kept + 1) <= width; };
    return shortest + (std::ranges::partition_point(lengths, fitsWithTheNext) - lengths.begin());
}

/// Wraps one text, once.
template <class Char>
class WordWrapper {
public:
    WordWrapper(font3::BaseFont const& font, Char const* text, float width)
        : _font(font), _text(text), _length(cstl::stringLength(text)), _width(width) {}

    std::vector<Char> wrap() {
        for (size_t scan = 0; scan <= _length;) {
            Char const character = _text[scan];
            if (character == '\n') {
                _endLine(scan, scan + 1);
            }
            bool const isBreak = character == ' ' || character == '\t' || character == 0;
            scan = isBreak ? _onBreak(scan) : scan + 1;
        }
        _output.insert(_output.end(), _text + _lineStart, _text + _length);
        return std::move(_output);
    }

private:
    float _widthUpTo(size_t end) const { return widthOf(_font, _text + _lineStart, end - _lineStart); }

    void _endLine(size_t end, size_t nextStart) {
        _output.insert(_output.end(), _text + _lineStart, _text + end);
        _output.push_back('\n');
        _lineStart = _lastBreak = nextStart;
    }

    // These answer where the scan goes on.

    size_t _onBreak(size_t position) {
        float const width = _widthUpTo(position);
        if (width < _width) {
            _lastBreak = position;
            return position + 1;
        }
        if (width == _width) {
            return _breakAt(position);
        }
        return _lastBreak > _lineStart ? _moveWordDown(position) : _splitWord(position);
    }

    size_t _breakAt(size_t position) {
        if (position < _length) {
            _endLine(position, position + 1);
        }
        return position + 1;
    }

    size_t _moveWordDown(size_t wordEnd) {
        _endLine(_lastBreak, _lastBreak + 1);
        if (_widthUpTo(wordEnd) <= _width) {
            _lastBreak = wordEnd;
        }
        return std::min(wordEnd + 1, _length);
    }

    size_t _splitWord(size_t wordEnd) {
        // One character stays on the line even if it doesn't fit.
        if (wordEnd <= _lineStart + 1) {
            return _breakAt(wordEnd);
        }
        size_t const length = wordEnd - _lineStart - 1;
        size_t const end = _lineStart + fittingLength(_font, _text + _lineStart, 1, length, _width);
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
