#pragma once

#include "cstl/WeakHandle.h"
#include "str/Utf.h"

namespace font3 {
class BaseFont;
}

namespace swf {

class FlashInstance;
class TextState;

/// Changes one text of an instance, and lives as long as that does. UI thread only.
///
/// A text that starts with "@z:1.5@" is shown without that, and with that font scale. Other texts have the
/// label's own: that of the movie's text, or of `forceSetFontScale`.
class LabelController : public cstl::HandleTarget<LabelController> {
public:
    /// Only `FlashInstance` has a use for it.
    LabelController() = default;
    LabelController(LabelController const&) = delete;
    LabelController& operator=(LabelController const&) = delete;

    /// The name by which it is found; may be null.
    char const* label() const { return _label; }

    /// Shows the translation of the text, or else the text itself as Windows-1252. Null is refused and
    /// logged.
    void setText(char const* text);
    /// Null is the empty text.
    void setTextW(utils::Utf16 const* text);
    /// What `setText` was given; empty after `setTextW`. Both results last until the text changes.
    char const* getText() const;
    /// What is shown.
    utils::Utf16 const* getTextW() const;

    /// Takes the low byte of each.
    void setColor255(int a, int r, int g, int b);
    /// Each is clamped to the range from 0 to 1.
    void setColor1(float a, float r, float g, float b);

    /// An unknown name leaves the label without a font, and so invisible.
    void setFont(char const* name);
    font3::BaseFont* getFont() const;
    /// The box in which the text wraps and is clipped, in fractions of the viewport; at first 1 by 1.
    void setSizes(float width, float height);
    void forceSetFontScale(float scale);
    void setDebugHighlight(bool isHighlighted);

private:
    friend FlashInstance;

    char const* _label = nullptr;
    TextState* _state = nullptr;
};

} // namespace swf
