#pragma once

#include "game/inp/Event.h"

// Events that depend only on what their operands are in this frame.
namespace inp {

/// On while both are, with the weaker value on each axis.
class EVENT_AND final : public EVENT {
public:
    EVENT_AND(EVENT_GROUP* group, EVENT* a, EVENT* b) : EVENT(group), _a(*a), _b(*b) {}

private:
    void evaluate(float dt) override;

    EVENT& _a;
    EVENT& _b;
};

/// On while either is, with the stronger value on each axis.
class EVENT_OR final : public EVENT {
public:
    EVENT_OR(EVENT_GROUP* group, EVENT* a, EVENT* b) : EVENT(group), _a(*a), _b(*b) {}

private:
    void evaluate(float dt) override;

    EVENT& _a;
    EVENT& _b;
};

/// On while the source is off. Its value is then so large that an `EVENT_AND` takes the other operand's.
class EVENT_NOT final : public EVENT {
public:
    EVENT_NOT(EVENT_GROUP* group, EVENT* source) : EVENT(group), _source(*source) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
};

/// Turns on, with the value 1, when the source's value exceeds `high`, and off when that falls below `low`.
class EVENT_CLAMP final : public EVENT {
public:
    EVENT_CLAMP(EVENT_GROUP* group, EVENT* source, float high, float low)
        : EVENT(group), _source(*source), _high(high), _low(low) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    float _high;
    float _low;
};

} // namespace inp
