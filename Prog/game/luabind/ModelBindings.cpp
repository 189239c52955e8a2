/*
 * Publishes the data model to Lua: a tree of nodes, an event dispatcher with filters, and C++
 * classes whose virtual calls a script can answer. The tree is registered first, then the event
 * classes, then the overridable ones. An overridable class holds a MessengerSlot, and its C++
 * override passes the engine's call on to that slot. Nodes and filters that a script creates stay
 * its own until a tree or a holder takes them.
 */
#include "game/model/Manager.h"
#include "game/model/MultiObserver.h"
#include "game/model/NodeSupp.h"
#include "game/model/NodeTypesManager.h"
#include "game/model/events/Dispatcher.h"
#include "game/model/events/Handler.h"
#include "lua/bind/Namespace.h"
#include "lua/wrap/MessengerSlot.h"

using namespace lua::bind;
using lua::wrap::defineScriptClass;
using lua::wrap::MessengerSlot;

namespace model {
namespace luawrap {

// Lets a script decide how far a node search goes. The search continues only if the script answers
// FoundNodeCommand_Continue and this handler is still alive after the call.
struct FindHandler final : model::FindHandler {
    FoundNodeCommand foundNode(BaseNode* node) override {
        // The script may destroy this handler while it runs. The weak pointer is a local taken
        // before the call, so it can be tested afterwards without reading a member of a dead
        // object.
        cstl::WeakPtr<FindHandler> const survivor = this;
        bool const goesOn = _luawrap_foundNodeMessenger.call(node) == FoundNodeCommand_Continue;
        // If the handler died, the answer is Finish even when the script said Continue, so that
        // the search does not come back to it.
        return goesOn && survivor ? FoundNodeCommand_Continue : FoundNodeCommand_Finish;
    }

    MessengerSlot _luawrap_foundNodeMessenger;
};

// Passes node events to a script. The text given to callPure is the C++ name of the method, which
// identifies the call if the script has not supplied one.
struct Observer final : model::Observer {
    void onEvent(BaseNode* subject, EventCode code) override {
        _luawrap_onEventMessenger.callPure("model::Observer::onEvent", subject, code);
    }

    MessengerSlot _luawrap_onEventMessenger;
};

struct MultiObserver final : model::MultiObserver {
    void onEvent(BaseNode* subject, EventCode code) override {
        _luawrap_onEventMessenger.callPure("model::MultiObserver::onEvent", subject, code);
    }

    MessengerSlot _luawrap_onEventMessenger;
    MessengerSlot _luawrap_populateMessenger;
};

} // namespace luawrap

namespace events::luawrap {

// Works as Observer does, but receives only the event node, from which the script reads the rest.
struct Handler final : events::Handler {
    void handleEvent(BaseNode* eventNode) override {
        _luawrap_handleEventMessenger.callPure("model::events::Handler::handleEvent", eventNode);
    }

    MessengerSlot _luawrap_handleEventMessenger;
};

} // namespace events::luawrap

namespace {

// What a script has created and never handed over is freed with its Lua state.

template <class Node>
void destroyUnlessInTree(Node* node) {
    // A parent means that the tree owns the node. A node that was created and then added with
    // addSub is therefore kept when its Lua value goes, and one that was never added is destroyed.
    if (!node->getParent()) {
        node->destroy();
    }
}

template <class Filter>
void destroyUnlessHeld(Filter* filter) {
    // A linked filter belongs to whatever holds it, and freeing it would leave a dangling link
    // there. An unlinked one goes back to the model's pool.
    if (!filter->isLinked()) {
        mem::destroy(pool(), filter);
    }
}

template <class Node>
void addTypeMembers(Class<Node>& node) {
    // Type ids reach Lua as plain addresses, so a script can compare the one from an object with
    // the one from a class. The return type of asBase is spelled out so that the binding sees a
    // BaseNode and not the concrete class.
    node.method("getInstanceRtti", [](Node& self) { return asAddress(self.getInstanceRtti()); })
        .function("rttiType", [] { return asAddress(rtti::typeId<Node>); })
        .method("asBase", [](Node& self) -> BaseNode* { return &self; });
}

// Registers one concrete node class with its base, type members, creation and cast. The created
// node is tied to destroyUnlessInTree, so its parent at the time of release decides its fate.
template <class Node>
void addNodeKind(Namespace& space, char const* name) {
    auto kind = space.beginClass<Node>(name);
    kind.template base<BaseNode>()
        .with(addTypeMembers<Node>)
        .template function<NilAllowed>(
            "create",
            [](char const* name) { return toScript<&destroyUnlessInTree<Node>>(create<Node>(name)); })
        .template function<&nodeCast<Node>>("asMe");
    // A kind without getValue still compiles and simply has no get or set. A kind that has
    // getValue must have setValue too.
    if constexpr (requires { &Node::getValue; }) {
        kind.template method<&Node::getValue>("get").template method<&Node::setValue, NilAllowed>("set");
    }
}

template <class T>
void addFilterKind(Namespace& space, char const* name) {
    using Filter = events::MatchFilter<T>;
    // The value has the filter's own type, so one lambda serves numbers, booleans and strings. The
    // new filter is tied to destroyUnlessHeld.
    auto const createFilter = [](char const* key, T value, int32_t mode) {
        return toScript<&destroyUnlessHeld<Filter>>(create<Filter>(key, value, mode));
    };
    // For setValue, NilAllowed matters only where T is char const*, since an int, a bool or a
    // float cannot be null.
    space.beginClass<Filter>(name)
        .template base<events::BaseFilter>()
        .template function<NilAllowed>("create", createFilter)
        .template method<&Filter::getKey>("getKey")
        .template method<&Filter::setValue, NilAllowed>("setValue")
        .template method<&Filter::setMode>("setMode");
}

void registerTree(lua_State* state) {
    Namespace space(state, "model");
    // The event codes are what a script compares with the code given to onEvent, and the two
    // FoundNodeCommand values are the answers for its foundNode.
    space.constant("Event_OnAdd", Event_OnAdd)
        .constant("Event_OnChange", Event_OnChange)
        .constant("Event_OnDelete", Event_OnDelete)
        .constant("Event_OnSubAdd", Event_OnSubAdd)
        .constant("Event_OnSubChange", Event_OnSubChange)
        .constant("Event_OnSubDelete", Event_OnSubDelete)
        .constant("FoundNodeCommand_Continue", FoundNodeCommand_Continue)
        .constant("FoundNodeCommand_Finish", FoundNodeCommand_Finish);

    space.beginClass<NodeSupp>("NodeSupp")
        .function<&NodeSupp::getPath>("getPath")
        .function<&NodeSupp::find>("find")
        .function<&NodeSupp::findAny>("findAny")
        .function<&NodeSupp::findOneOrError>("findOneOrError");

    // getSub takes a signed index from the script and makes it unsigned, so -1 arrives as
    // 4294967295. destroy is a function, so the node is passed as its argument.
    space.beginClass<BaseNode>("BaseNode")
        .with(addTypeMembers<BaseNode>)
        .method<&BaseNode::getName>("getName")
        .method<&BaseNode::getSubIndex>("getSubIndex")
        .method<&BaseNode::getParent>("getParent")
        .method<&BaseNode::getSubsCount>("getSubsCount")
        .method("getSub", [](BaseNode& self, int index) { return self.getSub(static_cast<uint32_t>(index)); })
        .method("lookup", [](BaseNode& self, char const* name) { return self.lookup(name); })
        .method<&BaseNode::addSub>("addSub")
        .method<&BaseNode::delSub>("delSub")
        .method<&BaseNode::clear>("clear")
        .method<&BaseNode::addObserver>("addObserver")
        .method<&BaseNode::remObserver>("remObserver")
        .function("destroy", [](BaseNode& node) { node.destroy(); });

    // These come after BaseNode, which each of them names as its base.
    addNodeKind<GroupNode>(space, "GroupNode");
    addNodeKind<BoolNode>(space, "BoolNode");
    addNodeKind<FloatNode>(space, "FloatNode");
    addNodeKind<IntNode>(space, "IntNode");
    addNodeKind<CharNode>(space, "CharNode");

    space.beginClass<Manager>("Manager")
        .singleton("instance")
        .method("getRoot", [](Manager& self) -> BaseNode* { return self.getRoot(); })
        .method<&Manager::getDispatcher>("getDispatcher")
        .method<&Manager::loadAbsolute, NilAllowed>("loadAbsolute");
}

void registerEventBus(lua_State* state) {
    using namespace events;
    Namespace space(state, "model.events");
    space.constant("Filter_Equal", Filter_Equal)
        .constant("Filter_LOEqual", Filter_LOEqual)
        .constant("Filter_GOEqual", Filter_GOEqual);

    // One Lua class is needed for each value type, because each MatchFilter instance is a separate
    // C++ type.
    addFilterKind<int32_t>(space, "IntFilter");
    addFilterKind<bool>(space, "BoolFilter");
    addFilterKind<float>(space, "FloatFilter");
    addFilterKind<char const*>(space, "CharFilter");

    space.beginClass<Dispatcher>("Dispatcher")
        .constructor<NilAllowed, BaseNode*>()
        .method<&Dispatcher::registerHandler>("registerHandler")
        .method<&Dispatcher::unregisterHandler>("unregisterHandler")
        .method<&Dispatcher::beginEvent, NilAllowed>("beginEvent")
        .method<&Dispatcher::eventIntData>("eventIntData")
        .method<&Dispatcher::eventBoolData>("eventBoolData")
        .method<&Dispatcher::eventFloatData>("eventFloatData")
        .method<&Dispatcher::eventCharData, NilAllowed>("eventCharData")
        .method<&Dispatcher::endEvent>("endEvent");

    // The C++ Handler appears in Lua as HandlerSetter, since the name model.events.Handler goes to
    // the script class defined in registerOverridables. asSetter returns the same pointer, typed
    // as the C++ base, which gives access to addFilter and delFilter.
    space.beginClass<Handler>("HandlerSetter")
        .base<Observer>()
        .function("asSetter", [](Handler* handler) { return handler; })
        .method<&Handler::addFilter>("addFilter")
        .method<&Handler::delFilter>("delFilter");
}

void registerOverridables(lua_State* state) {
    // The C++ classes go into the luawrap namespaces, apart from the script classes of the same
    // short names that are defined at the end.
    Namespace space(state, "model.luawrap");
    space.beginClass<luawrap::FindHandler>("FindHandler")
        .base<FindHandler>()
        .constructor<>()
        .messenger<&luawrap::FindHandler::_luawrap_foundNodeMessenger>("foundNode");
    space.beginClass<luawrap::Observer>("Observer")
        .base<Observer>()
        .constructor<>()
        .messenger<&luawrap::Observer::_luawrap_onEventMessenger>("onEvent");
    space.beginClass<luawrap::MultiObserver>("MultiObserver")
        .constructor<>()
        .messenger<&luawrap::MultiObserver::_luawrap_onEventMessenger>("onEvent")
        .messenger<&luawrap::MultiObserver::_luawrap_populateMessenger>("populate");
    Namespace(state, "model.events.luawrap")
        .beginClass<events::luawrap::Handler>("Handler")
        .base<events::Handler>()
        .constructor<>()
        .messenger<&events::luawrap::Handler::_luawrap_handleEventMessenger>("handleEvent");

    // The listed methods must match the messenger names above: MultiObserver, for example, has
    // both onEvent and populate. A rename has to be made in both places.
    defineScriptClass(state, "model.FindHandler", {"foundNode"});
    defineScriptClass(state, "model.Observer", {"onEvent"});
    defineScriptClass(state, "model.MultiObserver", {"onEvent", "populate"});
    defineScriptClass(state, "model.events.Handler", {"handleEvent"});
}

} // namespace
} // namespace model

void registerModelBindings(lua_State* state) {
    model::registerTree(state);
    model::registerEventBus(state);
    model::registerOverridables(state);
}
