/*
 * Builds small debug menus and checks what they draw, which item has the focus and which commands
 * reach their handler. The block font gives items known sizes, so a press at a chosen point hits a
 * known item. Input comes either as a MenuInput handed straight to a menu or as keys on the
 * stage's keyboard. Tests empty the shared listener between checks, so the order of their steps
 * matters.
 */
#include "font3/FontLibrary.h"
#include "game/dmenu/DebugMenuBuilder.h"
#include "game/dmenu/DebugMenuCheckBox.h"
#include "game/dmenu/DebugMenuFocusGroup.h"
#include "game/dmenu/DebugMenuRoot.h"
#include "game/dmenu/DebugMenuSlider.h"
#include "game/dmenu/DropDownMenu.h"
#include "gfx/PolyRenderer/PolyRenderer.h"
#include "gfx/rhw/Device.h"
#include "tests/dmenu/MenuStage.h"

namespace {

using namespace dmenu;
using testing::ElementsAre;
using testing::IsEmpty;

// Keeps a copy of each text until take() hands the list over and leaves it empty, so a check sees
// just what has come since the last one.
struct Listener : DebugMenuHandler {
    void onCommand(char const* text) override { commands.push_back(text); }
    std::vector<std::string> take() { return std::exchange(commands, {}); }

    std::vector<std::string> commands;
};

struct ScriptedMouse : Mouse {
    bool hasSystemCursor() const override { return false; }
    Buttons getButtons() const override { return {isDown}; }
    math::Vector2 getPosition() const override { return position; }
    math::Vector2 getRawPosition() const override { return position; }

    math::Vector2 position = {0, 0};
    bool isDown = false;
};

MenuInput pressAt(float x, float y) {
    return {.pointer = {x, y}, .isPressed = true};
}

// A word stands in for a missing focus, so no null item is asked for its text.
std::string focusOf(DebugMenu const& menu) {
    return menu.getFocusedItem() ? menu.getFocusedItem()->getText() : "nothing";
}

/// In the block font an item is 29 pixels high, and 12 wider than its label: 'a' is 10, 'b' 20 and 'c' 30.
class Menu : public MenuStage {
protected:
    Menu() : MenuStage(320, 240) {
        load(support::blockFont());
        blocks = fonts->createFont("Blocks");
    }

    // The label is also the command's text, so the listener's list tells which item has fired.
    void addCommands(DebugMenu& menu, std::initializer_list<char const*> labels) {
        for (char const* const label : labels) {
            menu.add<DebugMenuCommand>(label, nullptr, label, &listener, blocks);
        }
    }

    font3::BaseFont* blocks;
    Listener listener;
};

// The menu stands at (10, 10) and is 134 wide: 90 for 'ccc', 20 for 'b' and 24 for margins. The
// label therefore spans x 16 to 106 and the value x 118 to 138, with a gap of 12 between them.
TEST_F(Menu, DrawsEveryKindOfItem) {
    crt::ComponentUse<gfx::PolyRenderer> const polygons;
    auto const target = gfx::rhw::RenderTarget::create(8, 8, gfx::rhw::RenderTarget::R8G8B8A8, 0,
                                                       gfx::rhw::RenderTarget::AsTexture);
    screen.device().setRenderTarget(target.get(), nullptr);
    screen.device().clear(gfx::rhw::Device::ClearColor, 0xFF00FF00, 1, 0);
    // Without this the menu would be drawn into the small green target, which is the picture
    // itself.
    screen.device().setRenderTarget(screen.device().getBackBufferTarget(), nullptr);

    DebugMenu menu(Axis::Column);
    DebugMenuBuilder const builder(&menu, &listener);
    menu.add<DebugMenuCommand>("ccc", "b", "", nullptr, blocks);
    builder.addSeparator("");
    DebugSubMenu& more = *menu.add<DebugSubMenu>(Axis::Column, "a", blocks);
    addCommands(more, {"a", "b"});
    auto& picture = *builder.addGraphicalCommand({target.get(), {0, 0}, {1, 1}, {20, 36}}, "Green", "green");
    float gain = 0.5f;
    menu.add<DebugMenuSlider>("g", &gain, DebugMenuSlider::Range{0, 1, 0.1f}, "", nullptr);
    menu.add<DebugMenuCheckBox>("Fog", true, "", nullptr);
    menu.add<DropDownMenu>();
    builder.addHotkeyCommand("Save", "Ctrl+S", "save", 1, 2);
    menu.open();
    more.activate();
    picture.setFocus();
    menu.draw({10, 10});
    ScriptedMouse mouse;
    mouse.position = {250, 150};
    MouseCursor{&mouse}.draw();

    support::Picture const shot = screen.capture();
    int const width = static_cast<int>(menu.getSize().x);
    ASSERT_EQ(width, 134);
    // Points right of x 144, which is 10 + 134, lie beside the menu, where the opened submenu and
    // the focused picture's label are drawn. The picture is given as 20 wide but reaches from x 17
    // to 136, as it is stretched to the column.
    struct {
        char const* what;
        int x, y;
        gfx::Argb color;
    } const pixels[] = {
        {"frame", 10, 20, frameColor},
        {"face with the focus", 13, 20, focusedFaceColor},
        {"label", 17, 13, textColor},
        {"gap before the value", 112, 20, focusedFaceColor},
        {"end of the value", 137, 35, textColor},
        {"margin after it", 140, 20, focusedFaceColor},
        {"separator", 100, 41, frameColor},
        {"face as wide as the column", 100, 60, faceColor},
        {"submenu's first item", 147, 60, focusedFaceColor},
        {"picture's label, which has the focus", 147, 76, focusedFaceColor},
        {"left end of the picture", 17, 95, 0xFF00FF00},
        {"right end of the picture", 136, 95, 0xFF00FF00},
        {"margin of the picture", 140, 95, focusedFaceColor},
        {"inside of the cursor", 255, 165, gfx::opaqueWhite},
    };
    for (auto const& [what, x, y, color] : pixels) {
        EXPECT_THAT(shot.at(x, y), is(color)) << what;
    }
    // The four items in the default font each have dark letters on a light face.
    int const rowHeight = (static_cast<int>(menu.getSize().y) - 103) / 4;
    // The first four rows take 103 pixels, so the others begin at y 113 and share the rest
    // equally. A cell starts 2 pixels further in and is 4 smaller both ways, which keeps the frame
    // out of the counts.
    for (int row = 0; row < 4; ++row) {
        support::Picture::Area const cell = {12, 115 + row * rowHeight, width - 4, rowHeight - 4};
        EXPECT_GT(shot.count(rgb(textColor), cell, 110), 10) << row;
        EXPECT_GT(shot.count(rgb(faceColor), cell), cell.width * cell.height / 2) << row;
    }
}

// Each item is 42 wide: 30 + 12 for 'c', and 10 + 20 + 12 for the others. The second starts at 42,
// short of the wrap length of 70, and so still goes into the first row, which ends at 84. The
// third opens a new row at y 29.
TEST_F(Menu, PressesFindTheirCellsAlsoAfterAWrap) {
    DebugMenu bar(Axis::Bar);
    bar.setWrapLength(70);
    addCommands(bar, {"c", "ab", "ba"});
    EXPECT_FALSE(bar.handleInput(pressAt(5, 5))) << "closed";
    bar.open();

    // The first three presses hit one item each. The last two miss, as x 90 is past the first
    // row's end at 84 and x 50 past the second row's end at 42.
    for (auto const& [x, y] : {std::pair{41.f, 28.f}, {43, 1}, {5, 30}, {90, 5}, {50, 30}}) {
        bar.handleInput(pressAt(x, y));
    }
    EXPECT_THAT(listener.take(), ElementsAre("c", "ab", "ba"));

    // On its very edge a cell only takes the focus, and under the pointer it keeps that from the keys.
    EXPECT_TRUE(bar.handleInput(pressAt(42, 5)));
    EXPECT_TRUE(bar.handleInput({.pointer = {50, 5}, .right = true}));
    EXPECT_EQ(focusOf(bar), "ab");
    EXPECT_THAT(listener.take(), IsEmpty());
}

// Empty parts of a path don't count: '|File||Open' puts Open into File, and 'File|' means File
// itself. File then holds Open, a separator and Recent.
TEST_F(Menu, KeysWalkTheTreeThatPathsHaveBuilt) {
    DebugMenuRoot root(Axis::Bar, {100, 50});
    DebugMenuBuilder const builder(&root, &listener);
    builder.addCommand("|File||Open", "open");
    builder.addSeparator("File|");
    builder.addCommand("File|Recent|One", "one");
    builder.addCommand("View|Zoom", "zoom");
    builder.addCommand("Quit", "quit");
    DebugSubMenu& file = *root.findSubMenu("File");
    EXPECT_EQ(file.getValueText(), nullptr);
    EXPECT_STREQ(file.findSubMenu("Recent")->getValueText(), ">");
    root.open();

    // From the bar, down opens File and gives its first item the focus.
    strike({KeyDown});
    EXPECT_EQ(focusOf(file), "Open");
    root.drawAtOrigin();
    support::Picture const shot = screen.capture();
    EXPECT_THAT(shot.at(100, 60), is(frameColor));
    EXPECT_EQ(shot.count(rgb(frameColor), {0, 0, 100, 240}), 0);
    // The separator can't take the focus, so one step leads from Open to Recent.
    strike({KeyDown});
    EXPECT_EQ(focusOf(file), "Recent");
    strike({KeyRight});
    strike({KeyConfirm});
    EXPECT_THAT(listener.take(), ElementsAre("one"));

    strike({KeyLeft});
    EXPECT_FALSE(file.findSubMenu("Recent")->isOpen());
    // Recent is the last item, and down leaves File without a focused item instead of going round
    // to Open. The right key then acts on the bar: it closes File and opens View.
    strike({KeyDown});
    EXPECT_EQ(focusOf(file), "nothing");
    strike({KeyRight});
    EXPECT_FALSE(file.isOpen());
    EXPECT_TRUE(root.findSubMenu("View")->isOpen());
    // Coming from an open submenu, a step along the bar also activates the item it reaches, so
    // Quit fires without a confirm.
    strike({KeyRight});
    EXPECT_THAT(listener.take(), ElementsAre("quit"));
}

// Polls are 0.125 seconds apart, which a float holds exactly, so the times add up without
// rounding. The first repeat comes 6 polls or 0.75 seconds after the press, the sum of the
// keyboard's two times, and later ones follow every 2 polls or 0.25 seconds.
TEST_F(Menu, AHeldKeyRepeatsButAHeldButtonOrChordDoesNot) {
    DebugMenuKeyboard keys(0.25f, 0.5f);
    ScriptedMouse mouse;
    SingleFrontMouse const pointer(&mouse);
    DebugMenu closed(Axis::Column);
    // The menu is never opened, as its hotkey has to work all the same. Keys 1 and 2 must be down
    // together, so key 1 alone fires nothing.
    DebugMenuBuilder(&closed, &listener).addHotkeyCommand("Save", "Ctrl+S", "save", 1, 2);

    strike({1});
    EXPECT_THAT(listener.take(), IsEmpty());
    keyboard.keys[2] = keyboard.keys[1] = keyboard.keys[KeyUp] = 1;
    mouse.isDown = true;
    std::string fired;
    std::string pressed;
    for (int frame = 0; frame < 12; ++frame) {
        runFrames();
        keys.poll(0.125f);
        fired += keys.getInput(pointer).up ? 'x' : '.';
        pressed += keys.getInput(pointer).isPressed ? 'x' : '.';
    }
    EXPECT_EQ(fired, "x.....x.x.x.");
    EXPECT_EQ(pressed, "x...........");
    EXPECT_THAT(listener.take(), ElementsAre("save"));
}

// Right takes the gain from 0.9 to the limit of 1 and not to 1.15, left makes it 0.75, and the
// press near the left end 0.5. The press in the middle and the confirm change nothing, so there
// are three reports. Quarters are exact in a float, which allows a plain comparison.
TEST_F(Menu, SlidersAndCheckBoxesReportTheirChanges) {
    DebugMenu menu(Axis::Column);
    float gain = 0.9f;
    auto& slider =
        *menu.add<DebugMenuSlider>("gain", &gain, DebugMenuSlider::Range{0, 1, 0.25f}, "set", &listener);
    auto& box = *menu.add<DebugMenuCheckBox>("fog", false, "fog", &listener);
    menu.open();
    float const width = menu.getSize().x;

    menu.handleInput({.right = true});
    EXPECT_STREQ(slider.getText(), "< gain:1.000000 >");
    menu.handleInput({.left = true});
    menu.handleInput(pressAt(width * 0.2f, 5));
    menu.handleInput(pressAt(width * 0.5f, 5));
    menu.handleInput({.confirm = true});
    EXPECT_EQ(gain, 0.5f);
    EXPECT_THAT(listener.take(), ElementsAre("set:gain", "set:gain", "set:gain"));

    menu.handleInput({.down = true});
    menu.handleInput({.confirm = true});
    EXPECT_STREQ(box.getText(), "[V] fog");
    menu.handleInput(pressAt(5, menu.getSize().y - 5));
    EXPECT_STREQ(box.getText(), "[ ] fog");
    EXPECT_THAT(listener.take(), ElementsAre("fog:enabled", "fog:disabled"));

    // Without a variable behind it the slider stays at 0 and reports nothing. Its text of 400
    // letters is cut to 255 characters.
    DebugMenuSlider unbound(std::string(400, 'n').c_str(), nullptr, {0, 1, 1}, "set", &listener);
    unbound.setValue(1);
    EXPECT_EQ(unbound.getValue(), 0);
    EXPECT_EQ(strlen(unbound.getText()), 255u);
    EXPECT_THAT(listener.take(), IsEmpty());
}

TEST_F(Menu, ADropDownShowsItsChoiceAndFoldsUp) {
    DebugMenu bar(Axis::Bar);
    DropDownMenu& list = *bar.add<DropDownMenu>(blocks);
    for (char const* const label : {"a", "b"}) {
        list.addOption(new DebugMenuCommand(label, nullptr, label, &listener, blocks));
    }
    // A drop-down takes no separator and answers with null.
    EXPECT_EQ(list.add<DebugMenuSeparator>(), nullptr);
    EXPECT_STREQ(list.getText(), "<none>");
    bar.open();

    bar.handleInput(pressAt(5, 5));
    // The bar's own row ends at y 29 and the options follow, so y 63 lies in the second one, from
    // 58 to 87.
    bar.handleInput(pressAt(5, 29 * 2 + 5));
    EXPECT_STREQ(list.getText(), "b");
    EXPECT_FALSE(list.isOpen());
    EXPECT_THAT(listener.take(), ElementsAre("b"));

    bar.handleInput(pressAt(5, 5));
    EXPECT_TRUE(list.isOpen());
    // A press elsewhere folds the list up, yet counts as not handled.
    EXPECT_FALSE(bar.handleInput(pressAt(300, 200)));
    EXPECT_FALSE(list.isOpen());

    list.removeItem(list.getOptions().front());
    EXPECT_EQ(list.getOptions().size(), 1u);
    bar.removeItem(&list);
    EXPECT_EQ(bar.findSubMenu("b"), nullptr);
}

// The menus stand 50 pixels apart and the widest is 42, so they don't overlap and a press can mean
// just one of them.
TEST_F(Menu, TheFocusGoesRoundTheOpenMenusOfAGroup) {
    DebugMenuFocusGroup group;
    std::vector<DebugMenu*> menus;
    for (char const* const label : {"a", "b", "c", "ab"}) {
        DebugMenu* const menu = menus.emplace_back(new DebugMenu(Axis::Column));
        addCommands(*menu, {label});
        menu->open();
        group.addMenu(menu, {50.0f * static_cast<float>(menus.size()), 0});
    }
    // With this one closed the round is 'a', 'c', 'ab'. Forward from 'a' gives 'c', back gives
    // 'a', and back again wraps to 'ab'.
    menus[1]->close();
    EXPECT_EQ(focusOf(*menus[2]), "nothing");
    auto const focusAfter = [&](bool reversed) {
        keyboard.keys[KeyReverse] = reversed;
        // The key goes down and up within one call, so every call is a fresh press and moves the
        // focus by one menu.
        for (float const value : {1.0f, 0.0f}) {
            keyboard.keys[KeyNextMenu] = value;
            group.update(frameSeconds);
        }
        return group.getFocusedMenu();
    };
    EXPECT_EQ(focusAfter(false), menus[2]);
    EXPECT_EQ(focusOf(*menus[0]), "nothing");
    EXPECT_EQ(focusAfter(true), menus[0]);
    EXPECT_EQ(focusAfter(true), menus[3]);

    group.setMenuRect(menus[2], {150, 40});
    group.moveMenu(menus[2], {0, 60});
    // The menu was put at (150, 40) and moved down by 60, so this point is 5 pixels inside its
    // corner at (150, 100).
    EXPECT_TRUE(group.handleInput(pressAt(155, 105)));
    EXPECT_EQ(group.getFocusedMenu(), menus[2]);
    EXPECT_THAT(listener.take(), ElementsAre("c"));
    group.removeMenu(menus[2]);
    EXPECT_EQ(group.getFocusedMenu(), menus[0]);
}

// No fixture loads a font here, so the texts add nothing and the margins remain: 24 across for a
// label with a value, and 4 down.
TEST(MenuWithoutFonts, HasItemsThatAreAllMargin) {
    DebugMenuCommand const item("label", "value", "", nullptr);
    EXPECT_EQ(item.getSize(SizeMode::Layout).x, 24);
    EXPECT_EQ(item.getSize(SizeMode::Layout).y, 4);
}

} // namespace
