/*
 * Fires named events over the node tree. beginEvent() selects an existing event node, the setters
 * write its child parameters, and endEvent() increments the node's value, which is the change that
 * its observers hear. Setting a value runs observers, which may fire other events or destroy the
 * dispatcher, so the state needed afterwards is moved into locals and the dispatcher is watched
 * through a weak pointer.
 */
#include "game/model/events/Dispatcher.h"

#include "game/model/events/Handler.h"

namespace model::events {
namespace {

/// An event whose handlers are running.
class Firing {
public:
    // Links this firing in front of the enclosing one. The destructor unlinks it, which relies on
    // destruction in reverse order, as with scoped locals.
    explicit Firing(IntNode const& event) : _event(event), _outer(std::exchange(_innermost, this)) {}
    Firing(Firing const&) = delete;
    Firing& operator=(Firing const&) = delete;
    ~Firing() { _innermost = _outer; }

    // Searches outward by node address, so an event counts as going on even when the innermost
    // firing is of another event.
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
    // A begin that never got its end may still hold outer parameters. They go back before the new
    // snapshot below, which would otherwise record the abandoned values.
    _current.outerParameters.restore();
    IntNode* const event = nodeCast<IntNode>(_findEvent(name));
    _current.event = event;
    if (event && Firing::isGoingOn(*event)) {
        // Example: a handler that hears damage 7 fires the same event with 3. The 7 is kept here,
        // the nested handlers hear 3, and endEvent() puts 7 back for the handlers still waiting.
        _current.outerParameters = KeptParameters(*event);
    }
}

template <class Node, class T>
void Dispatcher::_setParameter(char const* name, T value) {
    IntNode* const event = _current.event.get();
    if (!event) {
        return;
    }
    // The tree's observers hear of the value, and may fire events of their own.
    cstl::WeakPtr<Dispatcher> const survivor = this;
    // The selection is empty while observers run, so an event that they begin and end can't
    // overwrite this one.
    Selection selection = std::exchange(_current, {});
    if (Node* const parameter = parameterOf<Node>(*event, name)) {
        parameter->setValue(value);
    }
    if (survivor) {
        _current = std::move(selection);
    }
}

void Dispatcher::eventIntData(char const* name, int32_t value) {
    _setParameter<IntNode>(name, value);
}

void Dispatcher::eventBoolData(char const* name, bool value) {
    _setParameter<BoolNode>(name, value);
}

void Dispatcher::eventFloatData(char const* name, float value) {
    _setParameter<FloatNode>(name, value);
}

void Dispatcher::eventCharData(char const* name, char const* value) {
    _setParameter<CharNode>(name, value);
}

void Dispatcher::endEvent() {
    IntNode* const event = _current.event.get();
    if (!event) {
        return;
    }
    cstl::WeakPtr<Dispatcher> const survivor = this;
    // Taken out before the handlers run; a nested beginEvent() would otherwise restore these
    // values too early.
    KeptParameters outerParameters = std::exchange(_current.outerParameters, {});
    BaseNode::UseScope const inUse(*event);
    {
        Firing const firing(*event);
        // The sum is unsigned so that the counter wraps from 2147483647 to -2147483648 without
        // signed overflow. Each firing thus changes the value.
        event->setValue(static_cast<int32_t>(static_cast<uint32_t>(event->getValue()) + 1));
    }
    outerParameters.restore();
    if (survivor) {
        _current.event = nullptr;
    }
}

} // namespace model::events
