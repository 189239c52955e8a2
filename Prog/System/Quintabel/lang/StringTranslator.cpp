#include "lang/StringTranslator.h"

#include "lang/LangCp.h"
#include "ovs/Log.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>

namespace cstl {
namespace {

using utils::Utf16;

constexpr char logChannel[] = "cstl::StringTranslator";

bool isGiven(void const* text, char const* operation) {
    if (!text) {
        OVS_LOG_ERROR(logChannel) << operation << "(): with NULL";
    }
    return text != nullptr;
}

} // namespace

StringTranslator::StringTranslator(unsigned capacity, mem::PoolPtr const& pool)
    : _pool(pool), _text(allocateText(pool, capacity)), _capacity(_text ? capacity : 0) {
    if (!_text) {
        OVS_LOG_ERROR(logChannel) << "Failed to construct translator with capacity " << capacity;
    }
}

void StringTranslator::appendLoc(char const* key) {
    if (isGiven(key, "appendLoc")) {
        _append(_translate(key).get());
    }
}

void StringTranslator::appendRaw(char const* text) {
    if (isGiven(text, "appendRaw")) {
        _append(_widen(text).get());
    }
}

void StringTranslator::appendWide(Utf16 const* text) {
    if (isGiven(text, "appendWide")) {
        _append(text);
    }
}

void StringTranslator::reset() {
    if (_text) {
        _text[0] = 0;
    }
    _length = 0;
    _dropResult();
}

void StringTranslator::setWideArg(Utf16 const* text, int index) {
    _setArgument(index, text ? copyText(_pool, utils::wideText(text)) : nullptr);
}

void StringTranslator::setFloatArg(float value, int index) {
    char text[64]; // The largest float has 39 digits.
    str::snprintf(text, sizeof(text), "%f", value);
    setRawArg(text, index);
}

Utf16 const* StringTranslator::getText() {
    if (!_result) {
        Utf16 const empty = 0;
        _result = _formatter.format(_text ? _text.get() : &empty);
    }
    return _result.get();
}

PooledText StringTranslator::_widen(char const* text) const {
    if (!text) {
        return nullptr;
    }
    auto const capacity = static_cast<unsigned>(std::strlen(text) + 1);
    PooledText wide = allocateText(_pool, capacity);
    ovs::LangCPUnicodeWE1252.toUnicode(text, wide.get(), capacity);
    return wide;
}

PooledText StringTranslator::_translate(char const* key) const {
    Utf16 const* const translation = key && findTranslation ? findTranslation(key) : nullptr;
    return translation ? copyText(_pool, utils::wideText(translation)) : _widen(key);
}

void StringTranslator::_append(Utf16 const* text) {
    if (!text) {
        return; // The pool has logged that the piece did not fit.
    }
    utils::WideText const piece = utils::wideText(text);
    size_t const length = _length + piece.size();
    if (!_ensureCapacity(length + 1)) {
        OVS_LOG_ERROR(logChannel) << "Failed to ensure capacity " << length << " while reallocating buffer";
        return;
    }
    *std::ranges::copy(piece, &_text[_length]).out = 0;
    _length = length;
    // Only now, since the piece may be the old result.
    _dropResult();
}

bool StringTranslator::_ensureCapacity(size_t needed) {
    if (needed <= _capacity) {
        return true;
    }
    size_t capacity = std::max<size_t>(_capacity, 1);
    while (capacity < needed) {
        capacity *= 2;
    }
    PooledText grown = allocateText(_pool, capacity);
    if (!grown) {
        return false;
    }
    *std::copy_n(_text.get(), _length, grown.get()) = 0;
    _text = std::move(grown);
    _capacity = capacity;
    return true;
}

void StringTranslator::_setArgument(int index, PooledText text) {
    if (_formatter.setValue(index, std::move(text))) {
        _dropResult();
    }
}

void StringTranslator::_dropResult() {
    if (_result) {
        notifyDestroyed(_result.get());
        _result.reset();
    }
}

} // namespace cstl
