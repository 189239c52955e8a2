#pragma once

#include "gfx/Color.h"
#include "stats/Statistic.h"

#include <functional>

namespace stats {

/// Lays the overlay's table out in character cells, row after row.
class Table {
public:
    static constexpr int left = 5;
    static constexpr int top = 1;
    static constexpr int width = 90;
    static constexpr int height = 40;

    using Writer = std::function<void(int column, int row, std::string_view text, gfx::Argb color)>;

    explicit Table(Writer const& writer) : _writer(writer) {}

    void addFrameLine();
    void addHeader();
    void addGroupName(std::string_view name);
    void addStatistic(IStatistic const& statistic);

private:
    /// Writes a separator, and the text in the cells behind it.
    void _addCell(int start, int span, std::string_view text, gfx::Argb color, bool isCentred) const;
    void _endRow();

    Writer const& _writer;
    int _row = top;
};

} // namespace stats
