#include "font3/FontBBOXCaluclator.h"

#include <algorithm>

namespace font3 {

void FontBBOXCaluclator::render(GlyphQuad const& quad) {
    Rect const added = quad.bounds();
    if (!_hasPoint) {
        _box = added;
        _hasPoint = true;
    }
    _box = {std::min(_box.left, added.left), std::min(_box.top, added.top), std::max(_box.right, added.right),
            std::max(_box.bottom, added.bottom)};
}

} // namespace font3
