#pragma once

#include "cstl/VectorFixArray.h"
#include "sound2/Fade.h"

namespace sound2 {

/// A level between 0 (off) and 1 (on) that requests fade up and down.
///
/// Consecutive requests in one direction combine: their fades multiply, and the first to end settles the
/// level. A request in the other direction sets out from the level reached.
class Envelope {
public:
    explicit Envelope(bool isOn) : _isOn(isOn) {}

    void request(bool on, uint32_t now, Fade const& fade);

    /// The level at `now`, which never goes back.
    float evaluate(uint32_t now);

    /// What was asked for last.
    bool isOn() const { return _isOn; }
    /// Whether the level has settled at 0, as of the last evaluation.
    bool isOff() const { return !_isOn && _distance == 0; }

private:
    static constexpr uint32_t maxFades = 8;

    bool _isOn;
    float _distance = 0; ///< how far from its aim the level would be without the fades below
    cstl::VectorFixArray<RunningFade, maxFades> _fades;
};

} // namespace sound2
