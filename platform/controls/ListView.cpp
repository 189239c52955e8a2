/*
 * Shows a scrolling column of rows whose items come from a provider. UpdateList fetches the items
 * and stacks them, painting shifts the column by the scroll offset, and touches are translated
 * back into column coordinates to find a row. The pressed row is a pointer into _rows, so it must
 * be cleared whenever the rows are rebuilt. It drives the highlight, the sliding of long text and
 * the checking of radio rows.
 */
#include "platform/controls/ListView.h"

#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
using platform::Painter;
using platform::TouchPhase;
namespace look = platform::look;

ListView::ListView() : _accent(look::accent) {}

result ListView::UpdateList() {
    if (!_provider) {
        return Result::InvalidState;
    }
    // The provider gets its old items back before the rows that hold them are cleared.
    for (int i = 0; i < GetItemCount(); ++i) {
        _provider->DeleteItem(i, _rows[i].item, GetWidth());
    }
    _rows.clear();
    _pressedRow = nullptr;
    _scroller = {};
    _columnHeight = 0;
    _changed();

    int const count = _provider->GetItemCount();
    for (int i = 0; i < count; ++i) {
        std::unique_ptr<CustomItem> item = _provider->CreateItem(i, GetWidth());
        if (!item) {
            // The rows created so far stay in the list, and the column height matches them.
            return Result::Failure;
        }
        // Rows are stacked without gaps: heights of 100 and 80 give tops of 0 and 100 and a column
        // height of 180.
        Rectangle const bounds{0, _columnHeight, GetWidth(), item->size.height};
        _columnHeight += bounds.height;
        _rows.push_back({std::move(item), bounds});
    }
    return Result::Success;
}

result ListView::SetItemChecked(int index, bool isChecked) {
    if (index < 0 || index >= GetItemCount()) {
        return Result::OutOfRange;
    }
    // Checking a row unchecks all others, as in a radio group. Unchecking affects that row alone,
    // so the list may have no checked row.
    if (isChecked) {
        for (Row& row : _rows) {
            row.isChecked = false;
        }
    }
    _rows[index].isChecked = isChecked;
    _changed();
    return Result::Success;
}

void ListView::SetAccentColor(Color color) {
    _accent = color;
    _changed();
}

void ListView::_paint(Painter& painter) {
    Painter::Inside const column(painter, {0, -_scroller.offset(), GetWidth(), _columnHeight});
    for (Row const& row : _rows) {
        Painter::Inside const inside(painter, row.bounds);
        _paintRow(painter, row);
    }
}

void ListView::_paintRow(Painter& painter, Row const& row) {
    constexpr Color faint{255, 255, 255, 28};
    auto const [width, height] = row.bounds.GetSize();
    bool const isPressed = &row == _pressedRow;
    // A pressed row is filled entirely; otherwise a thin line separates it from the next, which
    // the last row does not need.
    if (isPressed) {
        painter.fillRectangle({0, 0, width, height}, faint);
    } else if (&row != &_rows.back()) {
        painter.fillRectangle({0, height - 1, width, 1}, faint);
    }

    int textRoom = width;
    if (row.item->annexStyle == ListAnnexStyle::Radio) {
        int const size = look::scaled(40);
        // With scaled sizes equal to the plain ones, a row of 720 by 100 has its mark at x 650, y
        // 30, and the text must end at 640.
        Rectangle const mark{width - look::scaled(30) - size, (height - size) / 2, size, size};
        painter.drawEllipse(mark, {row.isChecked ? _accent : look::dimText, look::scaled(3)});
        if (row.isChecked) {
            painter.fillEllipse(mark.Inflated(-size / 4, -size / 4), _accent);
        }
        textRoom = mark.x - size / 4;
    }

    Painter::Inside const beforeMark(painter, {0, 0, textRoom, height});
    for (CustomItem::TextElement const& element : row.item->elements) {
        platform::TextStyle const style{.size = element.textSize,
                                        .color = isPressed ? element.pressedColor : element.normalColor};
        // An element may be wider than the space before the mark. With 640 for text, one at x 20
        // and 700 wide has room for 620; a text of 700 then overflows by 80, which is how far it
        // may slide.
        int const room = std::min(element.bounds.width, textRoom - element.bounds.x);
        int const slid =
            isPressed && element.slides ? _slide(painter.textWidth(element.text, style) - room) : 0;
        Painter::Inside const inside(painter, element.bounds);
        painter.drawTextLine({-slid, (element.bounds.height - Painter::lineHeight(style)) / 2}, element.text,
                             style);
    }
}

// The shift grows with the time since the press until the end of the text is visible. At 240 units
// per second, an overflow of 80 gives 60 after a quarter of a second and stays at 80 from a third
// on. The next step is scheduled only while the text still moves. Text that fits has a negative
// overflow and yields 0.
int ListView::_slide(int overflow) {
    constexpr std::chrono::milliseconds stepPeriod(30);
    double const unitsPerSecond = look::scaled(240);
    std::chrono::duration<double> const held = platform::Clock::now() - _pressTime;
    double const way = held.count() * unitsPerSecond;
    if (way >= overflow) {
        return std::max(overflow, 0);
    }
    _nextSlideStep.setAfter(stepPeriod);
    return static_cast<int>(way);
}

void ListView::_onTouch(TouchPhase phase, Point position) {
    _scroller.follow(phase, position.y, _columnHeight - GetHeight());
    if (phase == TouchPhase::Down) {
        // Uses the offset after the scroller has handled this touch. At offset 200, a touch at y
        // 50 looks for the row containing 250.
        Point const inColumn = position + Point{0, _scroller.offset()};
        auto const row =
            std::ranges::find_if(_rows, [&](Row const& each) { return each.bounds.Contains(inColumn); });
        _pressedRow = row == _rows.end() ? nullptr : &*row;
        _pressY = position.y;
        _pressTime = platform::Clock::now();
    } else if (std::abs(position.y - _pressY) > _tapSlack()) {
        _pressedRow = nullptr;
    }
    if (phase == TouchPhase::Up && _pressedRow) {
        if (_pressedRow->item->annexStyle == ListAnnexStyle::Radio) {
            // Pointer subtraction gives the row's index. The call changes only flags and does not
            // move the rows, so the pointer holds until it is cleared below.
            SetItemChecked(static_cast<int>(_pressedRow - _rows.data()), true);
        }
        _pressedRow = nullptr;
    }
    _changed();
}

// Drops the press without checking the row, unlike a normal release.
void ListView::_onTouchLost() {
    _pressedRow = nullptr;
    _changed();
}

} // namespace Tizen::Ui::Controls
