#pragma once

#include "cstl/VectorFixArray.h"
#include "sound2/Fade.h"

namespace sound2 {

/// A value that changes by fades, several of them at a time, each of which keeps its own time.
class FadingValue {
public:
    explicit FadingValue(float value = 0) : _target(value) {}

    /// Fades from the present value to `target`, instead of what was under way.
    void fadeTo(float target, uint32_t now, Fade const& fade);
    void fadeBy(float delta, uint32_t now, Fade fade);

    float evaluate(uint32_t now);

private:
    struct Change {
        float delta;
        RunningFade fade;
    };

    static constexpr uint32_t maxChanges = 4;

    float _target;
    cstl::VectorFixArray<Change, maxChanges> _changes;
};

} // namespace sound2
