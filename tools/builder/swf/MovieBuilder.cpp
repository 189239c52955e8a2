/*
 * Builds a movie's objects in an image and turns them into a file. Shapes and texts are complete
 * as soon as they are made, while a clip only gathers placements and labels. finish() then writes
 * the frames of all clips and walks from the root through the placed clips to give them
 * controllers. Characters and clips are handed out as references, so both the image and the deque
 * of clips must keep their elements in place as they grow.
 */
#include "tools/builder/swf/MovieBuilder.h"

#include "gfx/tex/TextureFiles.h"
#include "swf/Movie.h"
#include "swf/MovieCheck.h"
#include "swf/ReplaceableCharacter.h"
#include "tools/builder/DataFile.h"

#include <cmath>
#include <numbers>
#include <set>

namespace builder {
namespace {

/// The point at (across, down) of a box, both from 0 to 1, with its place in the texture.
MovieBuilder::Corner pointOf(Box const& box, Box const& region, float across, float down) {
    // For Box::centered(300, 80), which starts at (-150, -40), across 1 and down 0 give the corner
    // (150, -40). With the default region its texture place is (1, 0).
    return {box.x + across * box.width, box.y + down * box.height, region.x + across * region.width,
            region.y + down * region.height};
}

} // namespace

MovieBuilder::MovieBuilder(std::string name, float width, float height, uint32_t rootFrameCount)
    : _name(std::move(name)), _data(_image.add<swf::FlashInstanceCreationData>()) {
    _image.setText(_data.name, _name);
    _data.rect = {0, width, 0, height};
    // The root has to be the first clip made, because root() gives the front of _clips. It bears
    // the movie's name, so an empty name fails here.
    _image.link(_data.root, clip(_name, rootFrameCount).movie());
}

template <class Character>
Character& MovieBuilder::_addCharacter(std::string const& name) {
    Character& character = _image.add<Character>();
    if (!name.empty()) {
        _image.setText(character.name, name);
    }
    character.stateOffset = swf::Charaster::noStateOffset;
    // Each character is passed the total size so far and adds its own share to it, so stateSize
    // ends up as the sum for the movie.
    _data.stateSize += character.allocateState(_data.stateSize);
    return character;
}

Clip& MovieBuilder::clip(std::string const& name, uint32_t frameCount) {
    if (name.empty() || frameCount == 0) {
        fail("a clip of " + _name + " has no name or no frames");
    }
    swf::Movie& movie = _addCharacter<swf::Movie>(name);
    // The constructor of Clip is private to MovieBuilder, so the deque can't call it; the clip is
    // made here and handed over.
    return _clips.emplace_back(Clip(movie, movie, frameCount)).framesPerSecond(defaultFramesPerSecond);
}

Clip& MovieBuilder::replaceableClip(std::string const& name, uint32_t frameCount) {
    Clip& inner = clip(name, frameCount);
    auto& replaceable = _image.add<swf::ReplaceableCharacter>();
    _image.setText(replaceable.name, name);
    _image.link(replaceable.target, inner._movie);
    _image.link(_image.append(_data.replaceables), replaceable);
    // From now on place() puts the wrapper into timelines, while the frames still go into the
    // inner movie. _addControllers finds the clip by this same pointer.
    inner._character = &replaceable;
    return inner;
}

swf::Shape& MovieBuilder::rectangle(Box const& box, ShapeStyle const& style) {
    auto const at = [&](float across, float down) { return pointOf(box, style.region, across, down); };
    return triangles({at(0, 0), at(1, 0), at(1, 1), at(0, 0), at(1, 1), at(0, 1)}, style);
}

swf::Shape& MovieBuilder::ellipse(Box const& box, ShapeStyle const& style, uint32_t segments) {
    auto const onRim = [&](uint32_t segment) {
        float const angle =
            2 * std::numbers::pi_v<float> * static_cast<float>(segment) / static_cast<float>(segments);
        return pointOf(box, style.region, (1 + std::cos(angle)) / 2, (1 + std::sin(angle)) / 2);
    };
    // A fan from the rim. With an odd number of segments no edge runs through the centre, so that can be hit.
    std::vector<Corner> corners;
    // A fan of n rim points has n - 2 triangles: the default 33 segments give 31 triangles with 93
    // corners. Fewer than three segments give none.
    for (uint32_t segment = 2; segment < segments; ++segment) {
        corners.insert(corners.end(), {onRim(0), onRim(segment - 1), onRim(segment)});
    }
    return triangles(corners, style);
}

swf::Shape& MovieBuilder::triangles(std::vector<Corner> const& corners, ShapeStyle const& style) {
    if (corners.size() % 3 != 0) {
        fail("a shape of " + _name + " has an incomplete triangle");
    }
    swf::Shape& shape = _addCharacter<swf::Shape>(style.name);
    shape.count = 1;
    swf::Shape::SimpleShape& list = _image.makeArray(shape.shapes, shape.count).front();
    list.color = style.color;
    list.triangleCount = static_cast<uint32_t>(corners.size() / 3);
    swf::Shape::Vertex* vertex = _image.makeArray(list.vertices, corners.size()).data();
    for (Corner const& corner : corners) {
        vertex->x = corner.x;
        vertex->y = corner.y;
        vertex->u = corner.u;
        vertex->v = corner.v;
        ++vertex;
    }
    if (!style.texture.empty()) {
        _image.link(list.texture, _image.add<swf::Shape::Texture>());
        _image.linkFile(list.texture->file, gfx::tex::texturePath(style.texture));
    }
    return shape;
}

swf::Text& MovieBuilder::text(std::string const& label, std::string const& initialText,
                              TextStyle const& style) {
    // The empty name makes _addCharacter skip the name, which is set from initialText instead.
    swf::Text& text = _addCharacter<swf::Text>({});
    _image.setText(text.name, initialText);
    text.fontSize = 1;
    text.color = style.color;
    text.hAlign = style.hAlign;
    text.vAlign = style.vAlign;
    if (!style.font.empty()) {
        _image.setText(text.fontName, style.font);
    }
    if (!style.tabStops.empty()) {
        _image.link(text.tabStops, _image.add<cstl::ArrayRuntime<float>>());
        _image.setArray(*text.tabStops, style.tabStops);
    }

    auto& controller = _image.add<swf::LabelControllerData>();
    _image.setText(controller.label, label);
    _image.link(controller.text, text);
    _image.append(_data.labelControllers, controller);
    return text;
}

void MovieBuilder::_writeFrames(Clip const& clip) {
    swf::Movie& movie = clip.movie();
    movie.frameCount = clip._frameCount;
    std::span<swf::Frame> const frames = _image.makeArray(movie.frames, movie.frameCount);
    for (auto const& [frame, label] : clip._labels) {
        _image.setText(frames[frame].label, label);
    }
    for (uint32_t frame = 0; frame < movie.frameCount; ++frame) {
        // `link` is the pointer to fill next: first the frame's own, then `next` of the character
        // just added. The list thus keeps the order of placement, and a frame in which nothing is
        // placed keeps its `first` as it was.
        swf::RenderChar** link = &frames[frame].first;
        for (Placement const& placement : clip._placements) {
            if (placement._isIn(frame)) {
                Pose const pose = placement._poseIn(frame);
                auto& placed = _image.add<swf::RenderChar>();
                // The assignment yields the object inside the image, so it is that one, not the
                // temporary, that gets linked.
                _image.link(placed.matrix, _image.add<swf::Matrix>() = pose.matrix());
                _image.link(placed.colorTransform, _image.add<swf::ColorTransform>() = pose.colorTransform());
                _image.link(placed.character, placement._character);
                _image.link(*link, placed);
                link = &placed.next;
            }
        }
    }
}

void MovieBuilder::_addControllers(Clip const& clip, std::string const& path, uint32_t nesting) {
    // A clip placed inside itself, directly or through others, would recurse without end; this
    // limit stops it.
    if (nesting > swf::maxNesting) {
        fail("a clip of " + _name + " contains itself");
    }
    auto& controller = _image.add<swf::MovieControllerData>();
    _image.setText(controller.path, path);
    _image.link(controller.movie, clip.movie());
    _image.append(_data.movieControllers, controller);

    std::set<Clip const*> children;
    for (Placement const& placement : clip._placements) {
        // Shapes and texts aren't found among the clips and get no controller here. The set gives
        // a clip placed twice in the same parent a single controller, but under another parent it
        // gets one more, with that parent's path.
        auto const child = std::ranges::find(_clips, placement._character, &Clip::_character);
        if (child != _clips.end() && children.insert(&*child).second) {
            _addControllers(*child, path + '/' + child->movie().name, nesting + 1);
        }
    }
}

swf::FlashInstanceCreationData& MovieBuilder::finish() {
    // The frames and controllers are written just once, so a later call gives the same objects.
    // Placements and labels added after the first call don't reach the file.
    if (!std::exchange(_isFinished, true)) {
        for (Clip const& each : _clips) {
            _writeFrames(each);
        }
        // The root's path is empty, so a clip in it named "play" gets "/play". A clip that can't
        // be reached from the root has its frames written but gets no controller.
        _addControllers(root(), "", 1);
    }
    return _data;
}

std::string MovieBuilder::path() const {
    return "dswf/" + _name + ".dswf";
}

Bytes MovieBuilder::file() {
    // Does nothing if the description was already finished, so changes made by hand since then are
    // kept.
    finish();
    return dataFile(path(), _image);
}

void MovieBuilder::writeTo(std::string const& folder) {
    writeFile(folder + '/' + path(), file());
}

} // namespace builder
