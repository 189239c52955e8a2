#pragma once

namespace font3 {

/// How much of a pixel the built-in font's drawing of a printable ASCII character covers, from 0 to 1. The
/// drawing lies in a box of 12 by 28 pixels, whose baseline is 26 pixels below its top.
float strokeGlyphCoverage(char character, int x, int y);

} // namespace font3
