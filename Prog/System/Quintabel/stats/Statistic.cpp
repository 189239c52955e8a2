/*
 * Holds the latest samples of a watched variable and formats figures from them. `sample` appends
 * to a short history, from which `getText` picks a column's value through `_valueOf`.
 */
#include "stats/Statistic.h"

#include <algorithm>
#include <cstdio>
#include <numeric>

namespace stats {

template <class T>
void Statistic<T>::resetSource() {
    if (flags & ResetAfterSample) {
        *_variable = 0;
    }
}

template <class T>
void Statistic<T>::sample() {
    T const value = *_variable;
    if (_count == maxSamples) {
        std::shift_left(_samples.begin(), _samples.end(), 1);
        --_count;
    }
    // The extremes run on since the last `clear`, so they may come from samples that have already
    // been shifted out. A count of 0 starts them afresh, which is why `clear` needs to reset
    // nothing else.
    _minimum = _count == 0 ? value : std::min(_minimum, value);
    _maximum = _count == 0 ? value : std::max(_maximum, value);
    _samples[_count++] = value;
}

template <class T>
T Statistic<T>::_valueOf(Flag column) const {
    // Wide enough for the sum of all samples.
    using Wide = std::conditional_t<std::is_integral_v<T>, int64_t, double>;
    switch (column) {
    case ColumnDiff:
        return static_cast<T>(Wide(_samples[_count - 1]) - Wide(_samples[_count - 2]));
    case ColumnMin:
        return _minimum;
    case ColumnMax:
        return _maximum;
    case ColumnAverage:
        // Integers are divided as integers: the average of 1 and 2 is 1.
        return static_cast<T>(std::accumulate(_samples.begin(), _samples.begin() + _count, Wide()) / _count);
    default:
        return _samples[_count - 1];
    }
}

template <class T>
void Statistic<T>::getText(std::span<char> buffer, Flag column) const {
    uint32_t const samplesNeeded = column == ColumnDiff ? 2 : 1;
    // Tested first, because `ColumnTitle` is 0 and would never pass the test of the flags.
    if (column == ColumnTitle) {
        std::snprintf(buffer.data(), buffer.size(), "%s", _name.c_str());
    } else if ((flags & column) && _count >= samplesNeeded) {
        std::snprintf(buffer.data(), buffer.size(), _format.c_str(), _valueOf(column));
    } else {
        std::snprintf(buffer.data(), buffer.size(), "-");
    }
}

// The member templates are defined in this file, so another type needs its own line here to link.
template class Statistic<int>;
template class Statistic<unsigned>;
template class Statistic<float>;

} // namespace stats
