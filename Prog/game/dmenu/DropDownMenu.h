#pragma once

#include "game/dmenu/DebugSubMenu.h"

namespace dmenu {

/// A list of choices whose label is the one last chosen, and "<none>" before that.
class DropDownMenu final : public DebugSubMenu, private DebugMenuHandler {
public:
    explicit DropDownMenu(font3::BaseFont* font = nullptr);

    /// Takes the item over and gives it back.
    TextDebugMenuItem* addOption(TextDebugMenuItem* item);
    std::vector<DebugMenuItem*> const& getOptions() const { return _options; }
    /// Refuses: see `addOption`.
    DebugMenuItem* addItem(DebugMenuItem*) override { return nullptr; }
    void removeItem(DebugMenuItem* item) override;
    void clear() override;

    /// Shows the option's label and folds the list up. Ignores an item that is no option.
    void select(DebugMenuItem const* option);
    void setCurrentText(char const* text) { setText(text, "V"); }

    /// A press elsewhere folds the list up, and is left to the other items.
    bool handleInput(MenuInput const& input) override;
    void setParent(DebugMenu* menu) override;

private:
    void onItemActivated(DebugMenuItem* item) override { select(item); }

    std::vector<DebugMenuItem*> _options;
};

} // namespace dmenu
