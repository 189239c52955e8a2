#pragma once

#include "game/inp/Event.h"

// Events that follow the changes of their source.
namespace inp {

/// Signals in the frame in which the source turns on.
class EVENT_SINGLE_FRONT final : public EVENT {
public:
    EVENT_SINGLE_FRONT(EVENT_GROUP* group, EVENT* source) : EVENT(group), _source(*source) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    bool _wasOn = false;
};

/// Signals in the frame in which the source turns off, with the value that it turned on with.
class EVENT_SINGLE_BACKSIDE final : public EVENT {
public:
    EVENT_SINGLE_BACKSIDE(EVENT_GROUP* group, EVENT* source) : EVENT(group), _source(*source) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    bool _wasOn = false;
    math::Vector4 _firstValue = math::v4Zero;
};

/// Changes over in every frame in which the source is on.
class EventSwitch final : public EVENT {
public:
    EventSwitch(EVENT_GROUP* group, EVENT* source) : EVENT(group), _source(*source) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
};

/// Follows the source until that turns off for the first time, and never signals again.
class EventNonReSignaling final : public EVENT {
public:
    EventNonReSignaling(EVENT_GROUP* group, EVENT* source) : EVENT(group), _source(*source) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    bool _isSpent = false;
};

} // namespace inp
