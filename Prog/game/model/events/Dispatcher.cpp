#include "game/model/events/Dispatcher.h"

#include "game/model/events/Handler.h"

namespace model::events {
namespace {

/// An event whose handlers are running.
class Firing {
public:
    explicit Firing(IntNode const& event) : _event(event), _outer(std::exchange(_innermost, this)) {}
    Firing(Firing const&) = delete;
    Firing& operator=(Firing const&) = delete;
    ~Firing() { _innermost = _outer; }

    static bool isGoingOn(IntNode const& event) {
        Firing const* firing = _innermost;
        while (firing && &firing->_event != &event) {
            firing = firing->_outer;
        }
        return firing != nullptr;
    }

private:
    static inline constinit Firing const* _innermost = nullptr;

    IntNode const& _event;
    Firing const* const _outer;
};

template <class Node, class T>
void setParameter(IntNode* event, char const* name, T value) {
    if (Node* const parameter = event ? parameterOf<Node>(*event, name) : nullptr) {
        parameter->setValue(value);
    }
}

} // namespace

BaseNode* Dispatcher::_findEvent(char const* name) const {
    return _eventsRoot ? _eventsRoot->lookup(name) : nullptr;
}

void Dispatcher::registerHandler(char const* name, Handler* handler) {
    // Creating the event tells the root's observers, which may destroy the handler.
    cstl::WeakPtr<Handler> const survivor = handler;
    if (IntNode* const event = _eventsRoot ? getOrCreateSub<IntNode>(_eventsRoot.get(), name) : nullptr) {
        event->addObserver(survivor.get());
    }
}

void Dispatcher::unregisterHandler(char const* name, Handler* handler) {
    if (BaseNode* const event = _findEvent(name)) {
        event->remObserver(handler);
    }
}

void Dispatcher::beginEvent(char const* name) {
    _outerParameters.restore();
    IntNode* const event = nodeCast<IntNode>(_findEvent(name));
    _currentEvent = event;
    if (event && Firing::isGoingOn(*event)) {
        _outerParameters = KeptParameters(*event);
    }
}

void Dispatcher::eventIntData(char const* name, int32_t value) {
    setParameter<IntNode>(_currentEvent.get(), name, value);
}

void Dispatcher::eventBoolData(char const* name, bool value) {
    setParameter<BoolNode>(_currentEvent.get(), name, value);
}

void Dispatcher::eventFloatData(char const* name, float value) {
    setParameter<FloatNode>(_currentEvent.get(), name, value);
}

void Dispatcher::eventCharData(char const* name, char const* value) {
    setParameter<CharNode>(_currentEvent.get(), name, value);
}

void Dispatcher::endEvent() {
    IntNode* const event = _currentEvent.get();
    if (!event) {
        return;
    }
    cstl::WeakPtr<Dispatcher> const survivor = this;
    KeptParameters outerParameters = std::exchange(_outerParameters, {});
    BaseNode::UseScope const inUse(*event);
    {
        Firing const firing(*event);
        event->setValue(static_cast<int32_t>(static_cast<uint32_t>(event->getValue()) + 1));
    }
    outerParameters.restore();
    if (survivor) {
        _currentEvent = nullptr;
    }
}

} // namespace model::events
