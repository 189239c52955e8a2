#pragma once

namespace font3 {
class TextFormatter;
}

namespace swf {

struct RenderContext;

/// Marks a text that has just been drawn, for the movie debug view: a red copy one pixel off, a frame around
/// its glyphs, and arrows that show its alignment. It leaves the formatter's colour red.
void drawTextHighlight(font3::TextFormatter& formatter, RenderContext const& context);

} // namespace swf
