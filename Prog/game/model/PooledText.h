#pragma once

#include <cstddef>

namespace model {

/// An optional text in the model's pool. Its buffer only ever grows.
class PooledText {
public:
    PooledText() = default;
    PooledText(PooledText const&) = delete;
    PooledText& operator=(PooledText const&) = delete;
    ~PooledText();

    /// False, with the old text kept, when the pool is exhausted.
    bool assign(char const* text);

    /// Null until a text has been assigned.
    char const* orNull() const { return _buffer; }
    char const* orEmpty() const { return _buffer ? _buffer : ""; }

private:
    char* _buffer = nullptr;
    size_t _capacity = 0;
};

} // namespace model
