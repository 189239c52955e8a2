#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/Event.h"
#include "cstl/StringDC.h"
#include "cstl/WeakHandle.h"
#include "game/inp/TouchDevice.h"
#include "luax/Object.h"
#include "math/Matrix.h"

#include <optional>
#include <span>

namespace target {

/// Circles and lines that follow objects of the scene, for fingers and action points to hit. Scripts own it.
/// UI thread only.
class Target : public cstl::HandleTarget<Target> {
public:
    static constexpr uint32_t maxAreas = 100;

    struct Area {
        /// False once the transform has been destroyed. The area is then nowhere, and must be skipped.
        bool isPlaced() const { return static_cast<bool>(transform); }
        /// In pixels, through the game camera. Only for an area that is placed.
        math::Vector2 screenCentre() const;
        math::Vector2 screenLineEnd() const;

        /// A world matrix, which is read anew at every use.
        cstl::WeakPtr<math::Matrix43 const> transform;
        /// The script's handle of it, which keeps the collector away.
        luax::Object transformHandle;
        /// This, the radius and the length are relative to the transform.
        math::Vector3 centre;
        float radius;
        /// 0 for a circle; otherwise the area is a line along the y axis.
        float lineLength;
        /// The listener method that an action point calls when it hits; may hold no text.
        cstl::StringDC<char> text;
    };

    /// Emitted first in every `detectHit`, for the action points to test themselves. A handler that calls
    /// scripts must expect them to change or destroy the target, which a `cstl::WeakPtr` shows.
    static cstl::Event1<Target*>& hitTestEvent();

    Target();

    /// Ignored when the target is full. The matrix's owner must report its end to `cstl::notifyDestroyed`.
    void addArea(math::Matrix43 const& transform, math::Vector3 const& centre, float radius, float lineLength,
                 char const* text, luax::Object transformHandle = {});
    void clearAll() { _areas.clear(); }
    std::span<Area const> getAreas() const { return {_areas.data(), _areas.size()}; }

    /// After the action points' tests, calls the function with the id of each touch whose stroke in this
    /// frame meets a circle. `callback` may be null.
    void detectHit(luax::Object const* callback);

    /// Outlines the areas in red for the next few frames, if debug drawing runs.
    void debugDraw() const;

    /// In pixels. Empty outside the count, and for an area that isn't placed.
    std::optional<math::Vector2> getAreaCenter(int index) const;
    /// In pixels: the longer of the radii along the area's x and y axes. 0 for an area that isn't placed.
    static float getAreaScreenRadius(Area const& area);

private:
    using Touch = inp::TouchDevice::TouchRecord;

    bool _isCrossedBy(Touch const& touch) const;

    cstl::ArrayPooled<Area> _areas;
};

} // namespace target
