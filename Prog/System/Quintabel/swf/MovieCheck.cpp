/*
 * Decides whether a freshly built movie can be played, and gives the first problem as text.
 * `_walk` goes down from the characters in the three lists and notes how deep and how large each
 * one is, so that it needn't enter it a second time. On the way it collects the states that the
 * characters claim, which are compared once the walk is over. A problem ends the walk, and later
 * ones don't replace it.
 */
#include "swf/MovieCheck.h"

#include "swf/FlashInstanceCreationData.h"
#include "swf/Movie.h"
#include "swf/ReplaceableCharacter.h"
#include "swf/Shape.h"
#include "swf/Text.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <vector>

namespace swf {
namespace {

uint64_t countTriangles(Shape const& shape) {
    uint64_t count = 0;
    for (Shape::SimpleShape const& list : shape.getLists()) {
        count += list.triangleCount;
    }
    return count;
}

/// Walks all characters that the player can reach, each one once. It keeps the first problem that it finds.
class MovieCheck {
public:
    explicit MovieCheck(FlashInstanceCreationData const& data) : _data(data) {}

    char const* run() {
        _require(_data.stateSize <= maxStateSize, "its state is too large");
        _checkLists();
        _checkStates();
        return _problem;
    }

private:
    /// What drawing a character takes at the most.
    struct Extent {
        /// 0 while the character is being walked.
        uint32_t nesting = 0;
        /// Placements, triangles and letters.
        uint64_t parts = 0;
    };

    struct StateRange {
        uint32_t offset;
        uint32_t size;
    };

    bool _require(bool condition, char const* problem) {
        if (!condition && !_problem) {
            _problem = problem;
        }
        return condition;
    }

    void _checkLists() {
        bool const areChains = _data.movieControllers._Validator() && _data.labelControllers._Validator() &&
                               _data.replaceables._Validator();
        // The loops below follow these links, so they must hold together first.
        if (!_require(areChains, "a list is broken")) {
            return;
        }
        bool hasRootController = false;
        for (MovieControllerData const& controller : _data.movieControllers) {
            hasRootController |= controller.movie == _data.root;
            _walk(controller.movie, 1);
        }
        for (LabelControllerData const& controller : _data.labelControllers) {
            _walk(controller.text, 1);
        }
        for (ReplaceableCharacter* const replaceable : _data.replaceables) {
            _walk(replaceable, 1);
        }
        _require(hasRootController, "the root has no controller");
    }

    Extent _walk(Charaster* character, uint32_t level) {
        if (_problem || !_require(character, "a character is missing") ||
            !_require(level <= maxNesting, "it is nested too deeply")) {
            return {};
        }
        // A new entry has nesting 0 until its parts are walked. Meeting it again with 0 means that
        // it was reached from within itself.
        auto const [entry, isNew] = _extents.try_emplace(character);
        // Stays valid while deeper walks add entries, since `unordered_map` doesn't move its
        // elements.
        Extent& extent = entry->second;
        if (isNew) {
            extent = _walkParts(*character, level);
            ++extent.nesting;
        }
        _require(extent.nesting != 0, "a character contains itself");
        // A known character may be met deeper down than before, where it isn't walked again. With
        // nesting 3 at level 255 it would reach 254 + 3 = 257, over the 256 allowed.
        _require(level - 1 + extent.nesting <= maxNesting, "it is nested too deeply");
        return extent;
    }

    Extent _walkParts(Charaster& character, uint32_t level) {
        // First, because a replaceable character passes the other questions on to its target.
        if (character.getTypeId() == rtti::typeId<ReplaceableCharacter>) {
            // The target counts as one level further down, so a chain of replaceable characters is
            // limited too.
            return _walk(character.resolve(), level + 1);
        }
        if (Movie const* const movie = character.asMovie()) {
            // Runs once per character, so one that is placed often doesn't overlap with itself.
            _states.push_back({movie->stateOffset, Movie::stateSize});
            return _walkFrames(*movie, level);
        }
        if (Shape const* const shape = character.asShape()) {
            _states.push_back({shape->stateOffset, Shape::stateSize});
            return {.parts = countTriangles(*shape)};
        }
        if (Text const* const text = character.asText()) {
            _states.push_back({text->stateOffset, Text::stateSize});
            return {.parts = text->name ? std::strlen(text->name) : 0};
        }
        return {};
    }

    Extent _walkFrames(Movie const& movie, uint32_t level) {
        // `resolveFrame` takes 1 from the count, which would wrap at 0.
        _require(movie.frameCount > 0, "a timeline has no frames");
        Extent most;
        for (Frame const& frame : movie.getFrames()) {
            uint64_t parts = 0;
            // The limits also end a list that leads back into itself.
            for (RenderChar const* placed = frame.first; placed && !_problem; placed = placed->next) {
                // `Movie::render` reads it without asking.
                _require(placed->colorTransform, "a placement has no colour transform");
                Extent const child = _walk(placed->character, level + 1);
                // Two placements of a shape with 10 triangles make 2 * (1 + 10) = 22 parts.
                parts += 1 + child.parts;
                _require(parts <= maxPartsPerFrame, "a frame has too many placements, triangles or letters");
                _require(++_placementCount <= maxPlacements, "its frames have too many placements");
                most.nesting = std::max(most.nesting, child.nesting);
            }
            // Only one frame is drawn at a time, so the largest counts and not the sum.
            most.parts = std::max(most.parts, parts);
        }
        return most;
    }

    void _checkStates() {
        // Once sorted, a state only has to start where the one before it ends: after one of 32
        // bytes at 0, offset 16 fails and 32 passes.
        std::ranges::sort(_states, {}, &StateRange::offset);
        uint64_t end = 0;
        for (StateRange const& state : _states) {
            _require(state.offset % StateBlock::alignment == 0, "a state is misaligned");
            _require(state.offset >= end, "two states overlap");
            // In 64 bits, or an offset near the top would wrap and pass.
            end = uint64_t{state.offset} + state.size;
        }
        _require(end <= _data.stateSize, "a state lies outside the state block");
    }

    FlashInstanceCreationData const& _data;
    std::unordered_map<Charaster const*, Extent> _extents;
    std::vector<StateRange> _states;
    uint32_t _placementCount = 0;
    char const* _problem = nullptr;
};

} // namespace

char const* findMovieProblem(FlashInstanceCreationData const& data) {
    return MovieCheck(data).run();
}

} // namespace swf
