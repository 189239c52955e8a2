/*
 * Holds one point animation for a control and advances it from a timer: `StartUserAnimation` takes
 * the animation and `_nextStep` calls `_step`.
 */
#pragma once

#include "platform/base/Result.h"
#include "platform/graphics/Geometry.h"
#include "platform/host/Deadline.h"

namespace Tizen::Ui {
class Control;
}

namespace Tizen::Ui::Animations {

enum class AnimationInterpolator { Linear = 0 };
enum class AnimationTarget { Position = 1 };

struct PointAnimation {
    Graphics::Point start;
    Graphics::Point end;
    int durationMilliseconds = 0;
    AnimationInterpolator interpolator = AnimationInterpolator::Linear;
};

/// Moves one control over time. The control owns it.
class ControlAnimator {
public:
    explicit ControlAnimator(Control& control) : _control(control) {}

    /// Replaces a running animation.
    result StartUserAnimation(AnimationTarget target, PointAnimation const& animation);

private:
    void _step();

    Control& _control;
    PointAnimation _animation;
    platform::Clock::time_point _startTime;
    // The callback captures `this`, so the animator must keep its address while a step may still
    // come. As the last member it is destroyed first, before the fields declared above it.
    platform::Deadline _nextStep{[this] { _step(); }};
};

} // namespace Tizen::Ui::Animations
