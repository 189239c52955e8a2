#pragma once

#include "game/model/events/KeptParameters.h"

namespace model::events {

class Handler;

/// A bus of named events, kept in the tree: each event is an IntNode that counts its firings, its parameters
/// are that node's children, and its handlers are that node's observers. The dispatcher owns none of them.
///
///     dispatcher.beginEvent("hit");
///     dispatcher.eventIntData("damage", 7);
///     dispatcher.endEvent(); // runs the handlers, newest first
///
/// Parameters keep their values from one firing to the next. A handler may fire the event that it is hearing;
/// the handlers after it still get the values of their own firing. Without a root or a current event, also
/// when the node has been deleted, the operations do nothing.
class Dispatcher final : public cstl::HandleTarget<Dispatcher> {
public:
    explicit Dispatcher(BaseNode* eventsRoot) : _eventsRoot(eventsRoot) {}

    /// Creates the event if it is new. A handler is registered for one event at a time.
    void registerHandler(char const* name, Handler* handler);
    void unregisterHandler(char const* name, Handler* handler);

    /// Only an event that exists can be begun.
    void beginEvent(char const* name);
    void eventIntData(char const* name, int32_t value);
    void eventBoolData(char const* name, bool value);
    void eventFloatData(char const* name, float value);
    void eventCharData(char const* name, char const* value);
    void endEvent();

private:
    /// The event between its begin and its end.
    struct Selection {
        cstl::WeakPtr<IntNode> event;
        /// If one of the event's own handlers has begun it: what the others have yet to hear.
        KeptParameters outerParameters;
    };

    BaseNode* _findEvent(char const* name) const;

    template <class Node, class T>
    void _setParameter(char const* name, T value);

    cstl::WeakPtr<BaseNode> _eventsRoot;
    Selection _current;
};

} // namespace model::events
