#pragma once

#include "platform/host/Deadline.h"
#include "platform/ui/Control.h"
#include "platform/ui/Scroller.h"

namespace Tizen::Ui::Controls {

/// What an item shows at its right end. Tapping an item with a radio mark checks it and unchecks the others.
enum class ListAnnexStyle { None = 0, Radio = 4 };

/// One row of a list view.
struct CustomItem {
    struct TextElement {
        int id = 0;
        Graphics::Rectangle bounds;
        Base::String text;
        int textSize = 0;
        Graphics::Color normalColor;
        Graphics::Color pressedColor;
        /// A text that is too long slides to its end while a finger rests on the row.
        bool slides = false;
    };

    Graphics::Dimension size;
    ListAnnexStyle annexStyle = ListAnnexStyle::None;
    std::vector<TextElement> elements{};
};

class IListViewItemProvider {
public:
    virtual ~IListViewItemProvider() = default;

    virtual int GetItemCount() = 0;
    virtual std::unique_ptr<CustomItem> CreateItem(int index, int itemWidth) = 0;
    /// Called for each old item when the list is updated. The provider may take the item and answer true;
    /// otherwise the list view destroys it.
    virtual bool DeleteItem(int index, std::unique_ptr<CustomItem>& item, int itemWidth) = 0;
};

/// A scrolling column of items.
class ListView : public Control {
public:
    ListView();

    void SetItemProvider(IListViewItemProvider& provider) { _provider = &provider; }
    /// Asks the provider for all items anew; none is checked afterwards.
    result UpdateList();

    int GetItemCount() const { return static_cast<int>(_rows.size()); }
    bool IsItemChecked(int index) const {
        return index >= 0 && index < GetItemCount() && _rows[index].isChecked;
    }
    result SetItemChecked(int index, bool isChecked);
    /// Of the radio marks.
    void SetAccentColor(Graphics::Color color);

private:
    struct Row {
        std::unique_ptr<CustomItem> item;
        /// Within the whole column.
        Graphics::Rectangle bounds;
        bool isChecked = false;
    };

    void _paint(platform::Painter& painter) override;
    void _paintRow(platform::Painter& painter, Row const& row);
    /// How far a text of the pressed row has slid by now. Until it is at its end, this asks for another
    /// repaint.
    int _slide(int overflow);
    bool _usesTouches() const override { return true; }
    bool _scrolls() const override { return true; }
    void _onTouch(platform::TouchPhase phase, Graphics::Point position) override;
    void _onTouchLost() override;

    IListViewItemProvider* _provider = nullptr;
    std::vector<Row> _rows;
    int _columnHeight = 0;
    Graphics::Color _accent;
    platform::Scroller _scroller;
    /// Null once the finger has moved far enough to be scrolling.
    Row* _pressedRow = nullptr;
    int _pressY = 0;
    platform::Clock::time_point _pressTime;
    platform::Deadline _nextSlideStep{[this] { _changed(); }};
};

} // namespace Tizen::Ui::Controls
