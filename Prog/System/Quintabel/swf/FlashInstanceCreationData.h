#pragma once

#include "cstl/BidirectionalList.h"
#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/Pointer.h"
#include "datamng/ExtPtr.h"
#include "gfx/Color.h"
#include "swf/Geometry.h"

namespace swf {

class Movie;
class ReplaceableCharacter;
class Text;

/// A timeline that scripts may control.
struct MovieControllerData : cstl::ExclusiveBidirectionalList<MovieControllerData>::Item {
    explicit MovieControllerData(datacompile::Input& in);

    /// Such as "/menu/button"; may be null.
    char const* path;
    Movie* movie;
};
IMAGE_LAYOUT(MovieControllerData, 16, (path, 8), (movie, 12));

/// A text that scripts may change.
struct LabelControllerData : cstl::ExclusiveBidirectionalList<LabelControllerData>::Item {
    explicit LabelControllerData(datacompile::Input& in);

    /// May be null.
    char const* label;
    Text* text;
};
IMAGE_LAYOUT(LabelControllerData, 16, (label, 8), (text, 12));

/// The root of a movie file: what every instance of the movie is made from.
struct FlashInstanceCreationData : cstl::ExclusiveBidirectionalList<FlashInstanceCreationData>::Item {
    explicit FlashInstanceCreationData(datacompile::Input& in);

    /// Image hook. It checks the whole movie, so that the player needs no checks of its own.
    bool _Validator() const;

    /// For the log; may be null.
    char const* name;
    Movie* root;
    Rect rect;
    /// Fills the instance's rectangle, unless its alpha is 0.
    gfx::Argb backgroundColor;
    uint32_t stateSize;
    /// One of them is the root's.
    cstl::ExclusiveBidirectionalList<MovieControllerData> movieControllers;
    cstl::ExclusiveBidirectionalList<LabelControllerData> labelControllers;
    cstl::BidirectionalList<cstl::Pointer<ReplaceableCharacter>> replaceables;
    uint32_t instanceCount;
    uint32_t reserved;
};
IMAGE_LAYOUT(FlashInstanceCreationData, 88, (name, 8), (root, 12), (rect, 16), (backgroundColor, 32),
             (stateSize, 36), (movieControllers, 40), (labelControllers, 52), (replaceables, 64),
             (instanceCount, 80));

/// Keeps a movie's data loaded.
using MovieFile = datamng::ExtPtr<FlashInstanceCreationData>;

} // namespace swf
