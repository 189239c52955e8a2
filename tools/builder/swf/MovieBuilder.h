#pragma once

#include "font3/TextFormat.h"
#include "swf/FlashInstanceCreationData.h"
#include "swf/Shape.h"
#include "swf/Text.h"
#include "tools/builder/Image.h"
#include "tools/builder/swf/Clip.h"

namespace builder {

/// In movie pixels, or in fractions of a texture.
struct Box {
    static Box centered(float width, float height) { return {-width / 2, -height / 2, width, height}; }

    float x = 0;
    float y = 0;
    float width = 1;
    float height = 1;
};

struct ShapeStyle {
    /// Only a shape with a name can be hit.
    std::string name = {};
    /// Multiplies the texture.
    gfx::Argb color = gfx::opaqueWhite;
    /// As `TextureBuilder` was given it; empty for none.
    std::string texture = {};
    /// The part of the texture that a rectangle or an ellipse shows.
    Box region = {};
};

struct TextStyle {
    /// Empty for the built-in font.
    std::string font = {};
    gfx::Argb color = gfx::opaqueWhite;
    /// Which point of the text lies at its pose. A text's size is the scale of its pose.
    font3::Align hAlign = font3::AlignLeft;
    font3::Align vAlign = font3::AlignTop;
    std::vector<float> tabStops = {};
};

/// Describes a movie and writes its file. Characters are made first, and then placed, any number of times.
///
///     builder::MovieBuilder menu("menu", 1280, 720);
///     builder::Clip& button = menu.clip("play", 10).label(0, "up").label(9, "down");
///     button.place(menu.rectangle(Box::centered(300, 80), {.name = "playButton", .texture = "button"}))
///         .tween(9, {.scale = 0.9f});
///     button.place(menu.text("caption", "playButton", {.hAlign = AlignCenter, .vAlign = AlignCenter}));
///     menu.root().place(button, {.x = 640, .y = 400});
///     menu.writeTo(dataFolder);
///
/// Each clip gets a controller under the path of the clips around it, here "/play"; each text gets one under
/// its label. A clip that is placed twice is still one timeline, and in one frame it then advances twice as
/// fast.
class MovieBuilder {
public:
    static constexpr float defaultFramesPerSecond = 30;

    struct Corner {
        float x, y;
        float u = 0, v = 0;
    };

    /// The size is that of the stage, which is stretched over the instance's rectangle.
    MovieBuilder(std::string name, float width, float height, uint32_t rootFrameCount = 1);
    MovieBuilder(MovieBuilder const&) = delete;

    /// Stands on its first frame until a script plays it, like every clip.
    Clip& root() { return _clips.front(); }
    void setBackground(gfx::Argb color) { _data.backgroundColor = color; }

    Clip& clip(std::string const& name, uint32_t frameCount = 1);
    /// A clip on which `replaceByTexture` works.
    Clip& replaceableClip(std::string const& name, uint32_t frameCount = 1);

    swf::Shape& rectangle(Box const& box, ShapeStyle const& style = {});
    swf::Shape& ellipse(Box const& box, ShapeStyle const& style = {}, uint32_t segments = 33);
    /// Three corners for each triangle.
    swf::Shape& triangles(std::vector<Corner> const& corners, ShapeStyle const& style = {});
    /// `initialText` is translated if it is a key of the language tables. It is also the name under which
    /// touches hit the text, so a button's text needs that of the button's shape.
    swf::Text& text(std::string const& label, std::string const& initialText, TextStyle const& style = {});

    /// "dswf/<name>.dswf"
    std::string path() const;
    Bytes file();
    /// Writes the file below a data folder.
    void writeTo(std::string const& folder);

    /// Ends the description, and gives the objects as they will be written, for changes by hand.
    swf::FlashInstanceCreationData& finish();
    Image& image() { return _image; }

private:
    template <class Character>
    Character& _addCharacter(std::string const& name);
    void _writeFrames(Clip const& clip);
    void _addControllers(Clip const& clip, std::string const& path, uint32_t nesting);

    std::string const _name;
    Image _image;
    swf::FlashInstanceCreationData& _data;
    std::deque<Clip> _clips;
    bool _isFinished = false;
};

} // namespace builder
