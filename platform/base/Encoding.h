#pragma once

#include "platform/base/ByteBuffer.h"
#include "platform/base/String.h"

#include <memory>

namespace Tizen::Text {

/// Moves text between strings and bytes.
class Encoding {
public:
    /// "UTF-8" or "UTF-16LE"; null for any other name.
    static std::unique_ptr<Encoding> GetEncodingN(Base::String const& name);

    /// The encoded text up to the buffer's limit, with a zero character behind it. Null when the text has no
    /// form in this encoding (an unpaired surrogate in UTF-8).
    std::unique_ptr<Base::ByteBuffer> GetBytesN(Base::String const& text) const;
    /// Decodes the bytes below the limit; malformed ones give `InvalidFormat` and leave `text` alone.
    result GetString(Base::ByteBuffer const& bytes, Base::String& text) const;

private:
    bool _isUtf16 = false;
};

} // namespace Tizen::Text
