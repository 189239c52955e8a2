#pragma once

#include <array>
#include <cstddef>

namespace rend {

/// Nested transforms, of which only the innermost is read. `T{}` is the one that changes nothing. Pushes
/// beyond the capacity have no effect, but are counted, so that each pop still undoes its own push.
template <class T, size_t capacity>
class TransformStack {
public:
    T const& top() const { return _entries[_depth < capacity ? _depth : capacity]; }

    void push(T const& combined) {
        if (++_depth <= capacity) {
            _entries[_depth] = combined;
        }
    }

    void pop() {
        if (_depth > 0) {
            --_depth;
        }
    }

private:
    std::array<T, capacity + 1> _entries = {};
    size_t _depth = 0;
};

} // namespace rend
