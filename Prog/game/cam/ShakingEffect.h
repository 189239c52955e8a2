#pragma once

#include "cstl/WeakHandle.h"
#include "math/Matrix.h"

namespace cam {

struct ShakingEffectParams {
    /// In seconds.
    float time = 0;
    /// How far the camera swings along its up axis.
    float amplitude = 0;
    /// How many swings there are in that time.
    int count = 0;
    /// The most that it turns about each of two axes, in degrees.
    float rotate = 0;
};

/// A swinging of the camera that dies away. How far it turns about either axis is drawn at random.
class ShakingEffect : public cstl::HandleTarget<ShakingEffect> {
public:
    explicit ShakingEffect(ShakingEffectParams const& params);

    void advance(float dt) { _elapsed += dt; }
    bool isFinished() const { return !(_elapsed < _params.time); }

    /// How an effect that is not finished displaces the camera now, in the camera's own space.
    math::Matrix43 displacement() const;

private:
    ShakingEffectParams _params;
    float _yaw;
    float _pitch;
    float _elapsed = 0;
};

} // namespace cam
