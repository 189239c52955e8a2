#pragma once

#include <bit>
#include <cstddef>

namespace mem {

/// Divides multiples of one number by it with a shift and a multiplication. Pools turn a block's offset into
/// its index on every free, and the phone's processor has no division instruction.
class ExactDivisor {
public:
    /// `divisor` is not 0.
    constexpr explicit ExactDivisor(size_t divisor = 1) : _shift(std::countr_zero(divisor)) {
        // Newton's iteration for the odd part's inverse modulo the word size; each round doubles the good
        // bits.
        size_t const odd = divisor >> _shift;
        while (odd * _inverse != 1) {
            _inverse *= 2 - odd * _inverse;
        }
    }

    constexpr size_t divide(size_t multiple) const { return (multiple >> _shift) * _inverse; }

private:
    int _shift;
    size_t _inverse = 1;
};

} // namespace mem
