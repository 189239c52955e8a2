/*
 * Moves a control from start to end in timed steps, each worked out from the time since the start,
 * so a late step does not stretch the animation. An unfinished step arms the next, and starting
 * again replaces the running animation.
 */
#include "platform/ui/ControlAnimator.h"

#include "platform/ui/Control.h"

#include <cmath>

namespace Tizen::Ui::Animations {

result ControlAnimator::StartUserAnimation(AnimationTarget, PointAnimation const& animation) {
    if (animation.durationMilliseconds < 0) {
        return Result::InvalidArgument;
    }
    _animation = animation;
    _startTime = platform::Clock::now();
    _step();
    return Result::Success;
}

void ControlAnimator::_step() {
    constexpr std::chrono::milliseconds stepPeriod(16);
    std::chrono::duration<double, std::milli> const elapsed = platform::Clock::now() - _startTime;
    // Catches a duration of 0 too, which jumps to the end at once and never reaches the division
    // below.
    if (elapsed.count() >= _animation.durationMilliseconds) {
        _control.SetPosition(_animation.end);
        return;
    }
    auto const between = [progress = elapsed.count() / _animation.durationMilliseconds](double from,
                                                                                        double to) {
        // At 50 ms of 200, going from 0 to 100 gives 25.
        return static_cast<int>(std::round(std::lerp(from, to, progress)));
    };
    _control.SetPosition(
        {between(_animation.start.x, _animation.end.x), between(_animation.start.y, _animation.end.y)});
    _nextStep.setAfter(stepPeriod);
}

} // namespace Tizen::Ui::Animations
