#pragma once

#include "font3/TextFormatter.h"
#include "swf/RenderContext.h"

namespace swf {

class Text;

/// What one instance shows in a text field, and how. `LabelController` describes the operations. Callers hold
/// the `PlayerLock`.
class TextState {
public:
    explicit TextState(Text const& character);
    ~TextState();

    void setText(char const* text);
    void setTextW(utils::Utf16 const* text);
    char const* getText() const { return _narrowText.c_str(); }
    utils::Utf16 const* getTextW() const { return _formatter.getText(); }

    void setFontScale(float scale) { _fontScale = _ownFontScale = scale; }
    void setFont(char const* name);
    font3::BaseFont* getFont() const { return _font; }

    void render(RenderContext const& context);

    gfx::Argb color;
    /// In fractions of the viewport. Matrices move the box, and don't scale it.
    float boxWidth = 1;
    float boxHeight = 1;
    bool isHighlighted = false;

private:
    /// Shows a text that may start with "@z:<font scale>@".
    void _show(utils::Utf16 const* text);
    void _replaceFont(font3::BaseFont* font);
    float _drawScale(RenderContext const& context) const;
    font3::Rect _boxInPixels(RenderContext const& context) const;
    void _recordHit(RenderContext const& context) const;

    Text const& _character;
    font3::BaseFont* _font = nullptr;
    font3::TextFormatter _formatter;
    font3::TextBuffer<char> _narrowText;
    /// That of the present text, and that of texts without one of their own.
    float _fontScale = 1;
    float _ownFontScale = 1;
};

} // namespace swf
