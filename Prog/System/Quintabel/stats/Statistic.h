#pragma once

#include "cstl/StringF.h"

#include <array>
#include <span>
#include <string>

namespace stats {

/// The columns of the overlay; a statistic's flags say which of the values it shows.
enum Flag : uint32_t {
    ColumnTitle = 0,
    /// No column: the variable counts within an interval, and is set to 0 after each sample.
    ResetAfterSample = 1,
    ColumnDiff = 2,
    ColumnMin = 4,
    ColumnMax = 8,
    ColumnAverage = 16,
    ColumnCurrent = 32,
    AllColumns = ColumnDiff | ColumnMin | ColumnMax | ColumnAverage | ColumnCurrent,
};

/// One row of the overlay.
class IStatistic {
public:
    virtual ~IStatistic() = default;

    virtual void resetSource() = 0;
    virtual void sample() = 0;
    /// Forgets the samples, and with them the minimum and the maximum.
    virtual void clear() = 0;
    /// Writes a column's text, cut to the buffer and terminated: "-" where there is nothing to show.
    virtual void getText(std::span<char> buffer, Flag column) const = 0;
    virtual bool watches(void const* variable) const = 0;

    uint32_t const flags;

protected:
    explicit IStatistic(uint32_t flags) : flags(flags) {}
};

/// Watches an `int`, an `unsigned` or a `float`, which must outlive it.
template <class T>
class Statistic final : public IStatistic {
public:
    static constexpr uint32_t maxSamples = 10;

    /// `format` is the printf format of one `T`.
    Statistic(char const* name, T* variable, uint32_t flags, char const* format)
        : IStatistic(flags), _variable(variable), _format(format), _name(name) {}

    void resetSource() override;
    void sample() override;
    void clear() override { _count = 0; }
    void getText(std::span<char> buffer, Flag column) const override;
    bool watches(void const* variable) const override { return variable == _variable; }

private:
    /// Needs a sample, and two for the difference.
    T _valueOf(Flag column) const;

    T* _variable;
    uint32_t _count = 0;
    /// Oldest first.
    std::array<T, maxSamples> _samples{};
    T _minimum{};
    T _maximum{};
    cstl::StringF<64> _format;
    std::string _name;
};

} // namespace stats
