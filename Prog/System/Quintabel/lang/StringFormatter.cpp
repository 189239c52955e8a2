#include "lang/StringFormatter.h"

#include "ovs/Log.h"

#include <algorithm>
#include <climits>

namespace cstl {
namespace {

using utils::Utf16;

constexpr char logChannel[] = "cstl::StringFormatter";
constexpr Utf16 percentSign[] = {'%', 0};

bool isArgumentIndex(int index) {
    if (index < 1 || index > StringFormatter::argumentCount) {
        OVS_LOG_WARNING(logChannel) << "Wrong index in localization string: " << index;
        return false;
    }
    return true;
}

/// Where the placeholder that starts at `text` ends; null when none starts there.
Utf16 const* parsePlaceholder(Utf16 const* text, int& index) {
    if (*text != '%') {
        return nullptr;
    }
    int64_t number = 0;
    for (++text; *text >= '0' && *text <= '9'; ++text) {
        number = std::min<int64_t>(number * 10 + (*text - '0'), INT_MAX);
    }
    index = static_cast<int>(number);
    return *text == '%' ? text + 1 : nullptr;
}

} // namespace

bool StringFormatter::setValue(int index, PooledText text) {
    if (!isArgumentIndex(index)) {
        return false;
    }
    _arguments[index - 1] = std::move(text);
    return true;
}

Utf16 const* StringFormatter::getValue(int index) const {
    if (index == 0) {
        return percentSign;
    }
    if (!isArgumentIndex(index)) {
        return nullptr;
    }
    if (!_arguments[index - 1]) {
        OVS_LOG_WARNING(logChannel) << "No value found for index: " << index;
    }
    return _arguments[index - 1].get();
}

template <class Visitor>
bool StringFormatter::_forEachPiece(Utf16 const* pattern, Visitor visit) const {
    while (*pattern != 0) {
        int index = 0;
        Utf16 const* const end = parsePlaceholder(pattern, index);
        if (!end) {
            visit(utils::WideText(pattern++, 1));
            continue;
        }
        Utf16 const* const value = getValue(index);
        if (!value) {
            return false;
        }
        visit(utils::wideText(value));
        pattern = end;
    }
    return true;
}

PooledText StringFormatter::format(Utf16 const* pattern) const {
    size_t length = 0;
    if (!pattern || !_forEachPiece(pattern, [&](utils::WideText piece) { length += piece.size(); })) {
        return nullptr;
    }
    PooledText result = allocateText(mem::defaultPool(), length + 1);
    if (result) {
        Utf16* end = result.get();
        _forEachPiece(pattern, [&](utils::WideText piece) { end = std::ranges::copy(piece, end).out; });
        *end = 0;
    }
    return result;
}

} // namespace cstl
