#pragma once

#include "game/ap/drawing/DepthPath.h"
#include "game/ap/drawing/FlashDrawing.h"

namespace ap {
struct PhysicParam;
}

namespace ap::drawing {

/// A movie that seems to fly into or out of the screen. It has its own scale at the nearer end of its path.
class ScaleFlashDrawing final : public FlashDrawing {
public:
    ScaleFlashDrawing(char const* movie, float scale, SubMovies const& subMovies, DepthPath const& path)
        : FlashDrawing(movie, scale, subMovies), _path(path) {}

    /// With the parameters' scale and depths.
    static ComponentPtr<ScaleFlashDrawing> create(char const* movie, SubMovies const& subMovies,
                                                  PhysicParam const& params);

    /// The same movie, to carry on from the size and depth that `source` has reached. Null, with an error
    /// logged, unless that is a `ScaleFlashDrawing` on a point.
    static ComponentPtr<ScaleFlashDrawing> createForRicochet(IDrawing const& source, float depthChange);

    /// Null for null, and for a drawing of another class.
    static ScaleFlashDrawing const* of(IDrawing const* drawing) {
        bool const isOne = drawing && drawing->getCode() == PD_SCALE_FLASH;
        return isOne ? static_cast<ScaleFlashDrawing const*>(drawing) : nullptr;
    }

    ComponentCode getCode() const override { return PD_SCALE_FLASH; }
    float getScale() const override;

    /// Only while there is a point.
    float getDepth() const;

private:
    DepthPath _path;
};

} // namespace ap::drawing
