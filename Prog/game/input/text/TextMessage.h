#pragma once

#include "cstl/RefObject.h"
#include "cstl/StringDC.h"

namespace input {

/// A text that the player has entered, on its way to the scripts.
class TextMessage final : public cstl::RefObject {
public:
    explicit TextMessage(cstl::StringDC<unsigned short> text) : text(std::move(text)) {}

    cstl::StringDC<unsigned short> const text;
};

} // namespace input
