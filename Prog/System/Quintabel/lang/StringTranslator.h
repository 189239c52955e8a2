#pragma once

#include "cstl/WeakHandle.h"
#include "lang/StringFormatter.h"

namespace cstl {

/// Builds a localised UTF-16 message out of pieces, and fills its numbered placeholders with arguments.
///
/// "Loc" text is a key of the language tables, and stands for itself when they don't know it; "Raw" text
/// always does. Both are Windows-1252. A failure is logged and changes nothing. One thread at a time may use
/// it.
class StringTranslator : public HandleTarget<StringTranslator> {
public:
    /// The translation of a key, or null. The language layer fills this in while it has a default table.
    static inline utils::Utf16 const* (*findTranslation)(char const* key) = nullptr;

    /// `capacity` is in units; the buffer doubles when it is full.
    StringTranslator(unsigned capacity, mem::PoolPtr const& pool);
    ~StringTranslator() { _dropResult(); }

    void appendLoc(char const* key);
    void appendRaw(char const* text);
    void appendWide(utils::Utf16 const* text);
    /// Empties the text; the arguments stay.
    void reset();

    /// Arguments are numbered from 1 to 16. A null text unsets one.
    void setLocArg(char const* key, int index) { _setArgument(index, _translate(key)); }
    void setRawArg(char const* text, int index) { _setArgument(index, _widen(text)); }
    void setWideArg(utils::Utf16 const* text, int index);
    /// "1" or "0".
    void setBoolArg(bool value, int index) { setRawArg(value ? "1" : "0", index); }
    /// With six decimals.
    void setFloatArg(float value, int index);

    /// The finished text, which lasts until the next change; script handles to it die then.
    /// Null when a placeholder has no value.
    utils::Utf16 const* getText();

    size_t getLength() const { return _length; }
    size_t getCapacity() const { return _capacity; }

private:
    PooledText _widen(char const* text) const;
    PooledText _translate(char const* key) const;
    void _append(utils::Utf16 const* text);
    bool _ensureCapacity(size_t needed);
    void _setArgument(int index, PooledText text);
    void _dropResult();

    mem::PoolPtr _pool;
    PooledText _text;
    size_t _capacity;
    size_t _length = 0;
    StringFormatter _formatter;
    PooledText _result;
};

} // namespace cstl
