#pragma once

namespace font3 {

/// Holds the one recursive lock of all fonts for a scope. The loading screen draws texts on the render thread
/// while scripts lay out others, so the library, the formatter and the measuring and drawing functions all
/// take it. Take it yourself to keep a glyph from `BaseFont::getGlyph` valid, or to read a font's scale.
class [[nodiscard]] FontLock {
public:
    enum Purpose { Layout, Drawing };

    /// `Drawing` is for the thread that draws, and only while it does.
    explicit FontLock(Purpose purpose = Layout);
    FontLock(FontLock const&) = delete;
    FontLock& operator=(FontLock const&) = delete;
    ~FontLock();

    /// For a font that is about to overwrite a glyph's picture: when the lock was taken for drawing, the
    /// batched glyphs that may still need that picture are drawn first. False when it wasn't.
    bool flushPendingGlyphs() const;

private:
    bool _wasDrawing;
};

} // namespace font3
