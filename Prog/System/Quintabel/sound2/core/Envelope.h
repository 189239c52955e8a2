#pragma once

#include "cstl/RingDequeFixed.h"
#include "cstl/VectorFixArray.h"
#include "sound2/Fade.h"

namespace sound2 {

/// A level between 0 (off) and 1 (on) that requests fade up and down.
///
/// Consecutive requests in one direction form a run: their fades combine, and the first to end settles the
/// run. A request in the other direction begins a new run from the level reached.
class Envelope {
public:
    static constexpr uint32_t maxTransitions = 128;

    /// A run began or settled.
    struct Event {
        Envelope const* envelope;
        uint32_t sequence; ///< of the request that caused it
        bool isOn;
        bool isSettled;
    };

    /// Room for all that a voice's three envelopes can have waiting.
    using Events = cstl::VectorFixArray<Event, 3 * 2 * maxTransitions>;

    explicit Envelope(bool startsOn) : _startsOn(startsOn) { reset(); }

    /// `sequence` numbers the requests of all of a voice's envelopes. When too many are waiting, this
    /// one takes the place of the last.
    void request(uint32_t sequence, bool on, uint32_t now, Fade const& fade);

    void evaluate(uint32_t now, Events& events);
    float value() const { return _value; }

    /// Goes back to the starting level, and forgets the requests up to `lastSequence`.
    void reset(uint32_t lastSequence = UINT32_MAX);

private:
    struct Transition {
        float levelAt(uint32_t time) const { return from + (isOn - from) * evaluateFade(fade, time - start); }

        uint32_t sequence;
        bool isOn;
        uint32_t start;
        float from;
        Fade fade;
    };

    /// Works out the level of the run that the first `count` transitions make.
    void _settle(uint32_t time, uint32_t count, Events& events);

    cstl::RingDequeFixed<Transition, maxTransitions> _transitions;
    bool _startsOn;
    bool _isOn;
    bool _isSettled;
    float _value;
};

} // namespace sound2
