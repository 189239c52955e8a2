#pragma once

#include "cstl/ArrayPooled.h"
#include "font3/FontLibrary.h"

#include <cstring>
#include <span>

namespace font3 {

/// A terminated text in the font library's pool. Its room comes in steps of 16 characters, so that a text
/// which changes often, such as a score, seldom allocates.
template <class Char>
class TextBuffer {
public:
    /// `text` may be a part of the present one. Running out of memory leaves the empty text, and gives false.
    bool assign(std::span<Char const> text) {
        auto const length = static_cast<uint32_t>(text.size());
        uint32_t const room = length == 0 ? 0 : (length + roomStep) / roomStep * roomStep;
        // The old characters stay until they have been read.
        cstl::ArrayPooled<Char> previous;
        if (room != _characters.capacity()) {
            previous.swap(_characters);
            if (!_characters.setCapacity(room, FontLibrary::configuration().pool)) {
                return false;
            }
        }
        if (length != 0) {
            _characters.resize(room);
            std::memmove(_characters.data(), text.data(), text.size_bytes());
            _characters[length] = 0;
            _characters.resize(length + 1);
        }
        return true;
    }

    bool equals(std::span<Char const> text) const {
        return std::ranges::equal(text, std::span(c_str(), length()));
    }
    Char const* c_str() const { return _characters.empty() ? &emptyString : _characters.data(); }
    uint32_t length() const { return _characters.empty() ? 0 : _characters.size() - 1; }

private:
    static constexpr uint32_t roomStep = 16;
    static constexpr Char emptyString = 0;

    cstl::ArrayPooled<Char> _characters;
};

} // namespace font3
