/*
 * Builds the table out of separators, cells and frame lines, all handed to the writer with their
 * position. A row consists of `_addCell` calls from left to right, closed by `_endRow`, which
 * alone moves on to the next row; a frame line is written whole and advances by itself.
 */
#include "stats/Table.h"

namespace stats {
namespace {

constexpr gfx::Argb frameColor = 0xFFFFFF00;
constexpr gfx::Argb groupColor = 0xFFFF0000;
constexpr gfx::Argb textColor = gfx::opaqueWhite;

constexpr int titleSpan = Table::width / 3;
// 12 cells. With the title's 30, the five value columns fill the width of 90 exactly; the tests
// for the end of a row rely on that sum.
constexpr int valueSpan = Table::width * 2 / 15;

struct Column {
    char const* name;
    Flag flag;
    int span;
};

constexpr Column columns[] = {
    {"Title", ColumnTitle, titleSpan},     {"Current", ColumnCurrent, valueSpan},
    {"Average", ColumnAverage, valueSpan}, {"Min", ColumnMin, valueSpan},
    {"Max", ColumnMax, valueSpan},         {"Diff", ColumnDiff, valueSpan},
};

} // namespace

void Table::addFrameLine() {
    std::array<char, width> line;
    line.fill('-');
    line.front() = line.back() = '+';
    _writer(left, _row++, {line.data(), line.size()}, frameColor);
}

void Table::addHeader() {
    int start = 0;
    for (Column const& column : columns) {
        _addCell(start, column.span, column.name, textColor, true);
        start += column.span;
    }
    _endRow();
}

void Table::addGroupName(std::string_view name) {
    _addCell(0, width, name, groupColor, false);
    _endRow();
}

void Table::addStatistic(IStatistic const& statistic) {
    int start = 0;
    for (Column const& column : columns) {
        bool const isTitle = column.flag == ColumnTitle;
        // A statistic with the current value as its only flag gets the rest of the row for it: 60
        // cells from 30 on, which ends the loop early. Any further flag, even `ResetAfterSample`,
        // brings the normal columns back.
        int const span = !isTitle && statistic.flags == ColumnCurrent ? width - start : column.span;
        char text[width];
        statistic.getText(text, column.flag);
        _addCell(start, span, text, textColor, !isTitle);
        start += span;
        if (start == width) {
            break;
        }
    }
    _endRow();
}

void Table::_addCell(int start, int span, std::string_view text, gfx::Argb color, bool isCentred) const {
    // The last cell of a row also gives one place to the closing separator.
    auto const room = static_cast<size_t>(start + span == width ? span - 2 : span - 1);
    text = text.substr(0, room);
    // A span of 12 has room for 11 characters, or 10 in the last cell. "Min" in 11 is indented by
    // 4.
    int const indent = isCentred ? static_cast<int>(room - text.size()) / 2 : 0;
    _writer(left + start, _row, "!", frameColor);
    _writer(left + start + 1 + indent, _row, text, color);
}

void Table::_endRow() {
    _writer(left + width - 1, _row++, "!", frameColor);
}

} // namespace stats
