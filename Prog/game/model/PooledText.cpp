#include "game/model/PooledText.h"

#include "game/model/ModelPool.h"

#include <cstring>

namespace model {

PooledText::~PooledText() {
    mem::freeArray(pool(), _buffer);
}

bool PooledText::assign(char const* text) {
    size_t const size = std::strlen(text) + 1;
    if (size > _capacity) {
        char* const larger = mem::allocateArray<char>(pool(), size);
        if (!larger) {
            return false;
        }
        mem::freeArray(pool(), std::exchange(_buffer, larger));
        _capacity = size;
    }
    // The text may be the tail of our own.
    std::memmove(_buffer, text, size);
    return true;
}

} // namespace model
