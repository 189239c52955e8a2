// The movies that fill the screen: loading, the menu, the duel's display and its result.

#include "samples/builders/Builder.h"
#include "samples/builders/Screen.h"

namespace samples {
namespace {

using builder::Box;
using builder::Clip;
using builder::Pose;

/// The first frame is shown while the game loads. The others fade it away.
void buildLoading(Folders const& folders) {
    // Frames count from 0, so the movie has 21: the waiting frame and 20 of fading.
    constexpr uint32_t lastFrame = 20;
    Screen screen("loading", lastFrame + 1);
    Clip& root = screen.root();
    root.place(screen.rectangle(Screen::whole, {.color = Screen::night})).tween(lastFrame, {.alpha = 0});
    // A pose is complete in itself and not a change to the one before. The tween has to repeat x
    // and y, or the wheel would drift to the origin as it grows.
    root.place(screen.runeWheel(256, Screen::gold, 120), {.x = Screen::middle, .y = 320})
        .tween(lastFrame, {.x = Screen::middle, .y = 320, .scale = 2.5f, .alpha = 0});
    // The caption vanishes at once when the fade starts.
    root.place(screen.line("loading", Screen::lilac), {.x = Screen::middle, .y = 510}).onlyIn(0);
    screen.writeTo(folders.data);
}

void buildMenu(Folders const& folders) {
    constexpr float column = 330;
    Screen screen("main_menu");
    screen.addHeading("title", column, 160);
    screen.root().place(screen.line("subtitle", Screen::lilac), {.x = column, .y = 236, .scale = 0.85f});
    screen.addButton("button_play", column, 370);
    screen.addButton("button_quit", column, 475);
    // Caption and number are separate lines, so a script can set "best_value" and leave the
    // translated "best" alone.
    screen.root().place(screen.line("best", Screen::lilac), {.x = column, .y = 590, .scale = 0.65f});
    screen.root().place(screen.line("best_value", Screen::gold), {.x = column, .y = 630});
    screen.writeTo(folders.data);
}

/// The clip "<who>_health" has a frame for each point of health. The bar grows from `x` in `direction`.
void addHealthBar(Screen& screen, std::string const& who, float x, float direction, gfx::Argb color) {
    // One frame more than the points, because 0 has a frame too. The fill's scaleX runs from 0 in
    // frame 0 to 1 in frame 100, so frame 25 shows 0.25 * 400 = 100 units of colour.
    constexpr uint32_t fullHealth = 100;
    constexpr float length = 400;
    Clip& bar = screen.clip(who + "_health", fullHealth + 1).framesPerSecond(120);
    // Three layers from back to front: a gold rim, a dark trough and the fill. Each reaches 2
    // units further on every side than the next.
    bar.place(screen.rectangle({-4, -4, length + 8, 30}, {.color = Screen::gold, .texture = "gloss"}));
    bar.place(screen.rectangle({-2, -2, length + 4, 26}, {.color = Screen::night}));
    bar.place(screen.rectangle({0, 0, length, 22}, {.color = color, .texture = "gloss"}), {.scaleX = 0})
        .tween(fullHealth, {});
    // A direction of -1 mirrors the bar: the rival's starts at 1240 and grows left to 840. The
    // caption goes into the root and not into the bar, or it would be mirrored as well; its centre
    // is at 1240 - 200 = 1040.
    screen.root().place(bar, {.x = x, .y = 60, .scaleX = direction});
    screen.root().place(screen.line(who), {.x = x + direction * length / 2, .y = 33, .scale = 0.75f});
}

/// A hand that sweeps over the left three orbs and lets go. Its first frame is empty.
void addTutor(Screen& screen) {
    Pose const start = {.x = 190, .y = 540};
    Pose const finish = {.x = 520, .y = 610};
    Clip& tutor = screen.clip("tutor", 70);
    // The hand fades in on the spot until frame 10, as `start` has the default alpha, and sweeps
    // on to `finish` by frame 40. Then it lifts off, growing and fading until frame 52. The frames
    // after that stay empty, as a pause.
    tutor
        .place(screen.rectangle({-36, -4, 90, 90}, {.texture = "hand"}),
               {.x = start.x, .y = start.y, .alpha = 0})
        .tween(10, start)
        .tween(25, {.x = 350, .y = 590})
        .tween(40, finish)
        .tween(52, {.x = finish.x + 30, .y = finish.y - 70, .scale = 1.3f, .alpha = 0});
    screen.root().place(tutor);
}

void buildHud(Folders const& folders) {
    Screen screen("duel_hud");
    Clip& wound = screen.clip("wound", 16);
    // Red at full strength in frame 1 and gone by frame 14. Frame 0 lies outside the range, so the
    // clip shows nothing while it rests there.
    wound.place(screen.rectangle(Screen::whole, {.color = 0xFFFF2030, .texture = "vignette"}))
        .frames(1, 14)
        .tween(14, {.alpha = 0});
    // Placed first, so the red lies beneath the bars and the texts.
    screen.root().place(wound);

    addHealthBar(screen, "player", 40, 1, 0xFF50E0A0);
    addHealthBar(screen, "rival", Screen::width - 40, -1, 0xFFFF5060);
    screen.root().place(screen.line("score", Screen::lilac), {.x = Screen::middle, .y = 24, .scale = 0.55f});
    screen.root().place(screen.line("score_value", Screen::gold), {.x = Screen::middle, .y = 58});
    screen.root().place(screen.line("hint", Screen::lilac), {.x = Screen::middle, .y = 692, .scale = 0.7f});
    addTutor(screen);
    screen.writeTo(folders.data);
}

void buildResult(Folders const& folders) {
    Screen screen("duel_result");
    screen.addHeading("outcome", Screen::middle, 190);
    screen.root().place(screen.line("record"), {.x = Screen::middle, .y = 268, .scale = 0.85f});
    // The plaques are 340 wide and their centres 400 apart, which leaves a gap of 60.
    screen.addButton("button_again", Screen::middle - 200, 610);
    screen.addButton("button_menu", Screen::middle + 200, 610);
    screen.writeTo(folders.data);
}

Builder const loading(buildLoading);
Builder const menu(buildMenu);
Builder const hud(buildHud);
Builder const result(buildResult);

} // namespace
} // namespace samples
