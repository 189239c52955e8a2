#include "game/model/events/Dispatcher.h"

#include "game/model/events/Handler.h"

namespace model::events {
namespace {

template <class Node, class T>
void setParameter(IntNode* event, char const* name, T value) {
    if (Node* const parameter = event ? getOrCreateSub<Node>(event, name) : nullptr) {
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
    _currentEvent = nodeCast<IntNode>(_findEvent(name));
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
    if (!_currentEvent) {
        return;
    }
    cstl::WeakPtr<Dispatcher> const survivor = this;
    _currentEvent->setValue(static_cast<int32_t>(static_cast<uint32_t>(_currentEvent->getValue()) + 1));
    if (survivor) {
        _currentEvent = nullptr;
    }
}

} // namespace model::events
