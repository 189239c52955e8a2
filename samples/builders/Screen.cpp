/*
 * Makes the parts that the screens share out of rectangles, texts and clips. addHeading() and
 * addButton() place their result in the root themselves, whereas line() and runeWheel() only
 * return theirs, for the caller to place.
 */
#include "samples/builders/Screen.h"

namespace samples {

using builder::Box;

swf::Text& Screen::line(std::string const& key, gfx::Argb color, char const* font) {
    return text(key, key,
                {.font = font, .color = color, .hAlign = font3::AlignCenter, .vAlign = font3::AlignCenter});
}

void Screen::addHeading(std::string const& key, float x, float y) {
    // Placed before the line, so that the line lies on top of the cloud.
    root().place(rectangle(Box::centered(900, 300), {.color = night, .texture = "halo"}),
                 {.x = x, .y = y, .alpha = 0.7f});
    root().place(line(key, gold, "Heading"), {.x = x, .y = y});
}

void Screen::addButton(std::string const& key, float x, float y) {
    builder::Clip& button = clip(key, 2).label(0, "up").label(1, "down");
    // The tween ends in frame 1, right after "up", so a press shows the smaller, glowing plaque
    // with nothing in between.
    button.place(rectangle(Box::centered(340, 85), {.name = key, .texture = "plaque"}))
        .tween(1, {.scale = 0.95f, .glow = {0.15f, 0.12f, 0.2f, 0}});
    button.place(line(key)).tween(1, {.scale = 0.95f});
    root().place(button, {.x = x, .y = y});
}

builder::Clip& Screen::runeWheel(float size, gfx::Argb color, uint32_t frameCount) {
    builder::Clip& wheel = clip("wheel", frameCount);
    // The full turn falls on the last frame, which therefore looks like frame 0. It takes at least
    // 2 frames.
    wheel.place(rectangle(Box::centered(size, size), {.color = color, .texture = "runes"}))
        .tween(frameCount - 1, {.degrees = 360});
    return wheel;
}

} // namespace samples
