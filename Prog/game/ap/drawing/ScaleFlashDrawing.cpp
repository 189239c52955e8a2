/*
 * Multiplies the movie's own scale by a factor from its depth path, which it looks up afresh from
 * the point's flight at each call. The drawing for a ricochet begins at the depth and size that
 * the old one has at that moment, so the old one must still be on its point when the new one is
 * made.
 */
#include "game/ap/drawing/ScaleFlashDrawing.h"

#include "game/ap/ActionPoint.h"
#include "game/ap/PhysicParam.h"
#include "ovs/Log.h"

namespace ap::drawing {
namespace {

constexpr char const* logChannel = "ScaleFlashDrawing";

} // namespace

ComponentPtr<ScaleFlashDrawing> ScaleFlashDrawing::create(char const* movie, SubMovies const& subMovies,
                                                          PhysicParam const& params) {
    return makeComponent<ScaleFlashDrawing>(movie, params.pointScale, subMovies,
                                            DepthPath{params.scalingFlashNear, params.scalingFlashFar});
}

ComponentPtr<ScaleFlashDrawing> ScaleFlashDrawing::createForRicochet(IDrawing const& source,
                                                                     float depthChange) {
    ScaleFlashDrawing const* const flying = of(&source);
    if (!flying) {
        OVS_LOG_ERROR(logChannel)
            << "createForRicochet can be called only with ScaleFlashDrawing as argument";
        return nullptr;
    }
    if (!flying->_point) {
        OVS_LOG_ERROR(logChannel) << "createForRicochet needs a drawing that is on a point";
        return nullptr;
    }
    float const depth = flying->getDepth();
    DepthPath const path{depth, depth + depthChange};
    // The copy's first frame will apply this factor again.
    float const firstFactor = path.scaleAt(depth);
    // If the movie shows at scale 3 now and the new path starts with a factor of 1.5, the copy
    // gets 2, and 2 * 1.5 is 3 again. A factor of 0 can't be divided out, so the scale is then
    // passed on whole.
    float const scale = firstFactor != 0 ? flying->getScale() / firstFactor : flying->getScale();
    return makeComponent<ScaleFlashDrawing>(flying->_getMovieName(), scale, flying->_getSubMovies(), path);
}

float ScaleFlashDrawing::getScale() const {
    // The depth comes from the point's flight, so without a point the factor is 1.
    return FlashDrawing::getScale() * (_point ? _path.scaleAt(getDepth()) : 1);
}

float ScaleFlashDrawing::getDepth() const {
    return _path.currentDepth(_point->getFlightPath());
}

} // namespace ap::drawing
