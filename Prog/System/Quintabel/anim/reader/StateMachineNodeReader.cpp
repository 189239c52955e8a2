/*
 * Builds a state machine in two passes over its element: first one State for each distinct name,
 * then the transitions between them. MachineLoad keeps a StateTable that links names and groups to
 * the states made, and the second pass resolves its sources and targets there, so it must not run
 * before the first has succeeded. The initial state is chosen by name once all states exist, and
 * the reset comes last. Any failure drops the half-built machine and gives null.
 */
#include "anim/reader/StateMachineNodeReader.h"

#include "anim/reader/NetworkReader.h"
#include "anim/reader/StateTable.h"
#include "anim/reader/XmlText.h"

#include <algorithm>

namespace anim {
namespace {

using xml::Offset;

constexpr char const* logChannel = StateTable::logChannel;

/// Fills one machine from its element. Each step logs why it fails.
class MachineLoad {
public:
    MachineLoad(StateMachineNode& machine, pugi::xml_node element, NetworkReader& reader,
                ReadContext const& context)
        : _machine(machine), _element(element), _reader(reader), _context(context) {}

    bool readStates() {
        // The table must be complete before the first state is made, as a state needs all its
        // groups. States are then made in the order of their names, not of the document, and the
        // first failure stops the work.
        return _table.collect(_element, _reader) &&
               std::ranges::all_of(_table.states(), [this](auto const& named) {
                   return _readState(named.first.data(), named.second);
               });
    }

    bool readTransitions() {
        for (pugi::xml_node const transition : _element.children("transition")) {
            if (!_readTransition(transition)) {
                return false;
            }
        }
        return true;
    }

private:
    bool _readState(char const* name, StateTable::StateEntry const& entry) {
        // A link makes a table entry too, so an entry without a definition means that nothing in
        // this machine defines the state.
        if (!entry.definition) {
            OVS_LOG_ERROR(logChannel)
                << "State: '" << name << "' appears only as link, no real state node with content found";
            return false;
        }
        EventReader& events = _reader.events();
        EventReader::Scope const scope(events);
        // The events of the groups, enclosing ones included, are pushed before the state's own,
        // and all of them before attachEvents is called for the state.
        for (std::string_view const group : entry.groups) {
            for (pugi::xml_node const element : _table.elementsOf(group)) {
                events.pushElementEvents(element, _reader.parameterReader());
            }
        }
        events.pushElementEvents(entry.definition, _reader.parameterReader());

        pugi::xml_node const content = entry.definition.child("blend_node");
        // A state without content is allowed and gets a null node; only content that is present
        // but unreadable is an error.
        std::unique_ptr<Node> node = content ? _readContent(name, content) : nullptr;
        if (content && !node) {
            OVS_LOG_ERROR(logChannel) << "Failed to read blend_node in state " << name << Offset{content};
            return false;
        }
        State& state = _machine.appendState(name, std::move(node));
        // Files the state under its name and its groups; without this, transitions would resolve
        // to a null state.
        _table.setState(name, state);
        // The state counts as one part, and the result of attachEvents is added to it.
        return _reader.allowParts(1 + events.attachEvents("state", state, {0, 1}));
    }

    std::unique_ptr<Node> _readContent(char const* stateName, pugi::xml_node content) {
        EventReader::Scope const scope(_reader.events());
        // The automatic transitions matter here, before readTransitions has run, because their
        // events must be pushed when the content is read. That is why they are gathered from the
        // element beforehand.
        if (auto const sources = _autoSources.find(stateName); sources != _autoSources.end()) {
            _reader.events().pushAutoTransitionEvents(sources->second, _reader.parameterReader());
        }
        return _reader.readNode(content, _context);
    }

    bool _readTransition(pugi::xml_node transition) {
        pugi::xml_node const source = transition.child("source");
        std::string_view const sourceName = source.attribute("name").value();
        std::string_view const targetName = transition.child("target").attribute("name").value();
        // A missing child, a missing attribute and an empty name all read as "", so this one test
        // covers them.
        if (sourceName.empty() || targetName.empty()) {
            OVS_LOG_ERROR(logChannel)
                << "Transition node is missing its source or target child" << Offset{transition};
            return false;
        }
        auto const sources = _table.resolve(sourceName);
        auto const targets = _table.resolve(targetName);
        // A transition is made for each pair, so 3 sources and 4 targets count as 12 parts. The
        // count is checked before any is added, and in 64 bits so that the product of two 32-bit
        // sizes cannot overflow. A group without states gives 0 pairs, which is no error.
        if (!sources || !targets || !_reader.allowParts(uint64_t{sources->size()} * targets->size())) {
            return false;
        }

        char const* const condition = transition.child("condition").attribute("param").value();
        bool const isAutomatic = xml::isOne(source.attribute("auto_transition"));
        Accessor<float> mixTime;
        // The answer is ignored because the mix time is optional; without it the accessor keeps
        // its initial value. The get below takes the number once, so a "#" reference is not
        // followed afterwards.
        _reader.parameterReader().readFloat(transition, "MixTime", mixTime);
        for (State* const from : *sources) {
            for (State* const to : *targets) {
                _machine.addTransition(*from, source.attribute("event").value(), *to, mixTime.get(),
                                       isAutomatic, *condition != '\0' ? condition : nullptr);
            }
        }
        return true;
    }

    StateMachineNode& _machine;
    pugi::xml_node _element;
    NetworkReader& _reader;
    ReadContext const& _context;
    StateTable _table;
    // Initialised from _element, so it must stay declared after it: members are initialised in the
    // order of declaration.
    EventReader::AutoSources const _autoSources = EventReader::collectAutoSources(_element);
};

} // namespace

std::unique_ptr<Node> StateMachineNodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                                   ReadContext const& context) {
    Accessor<str::Prop> initialState;
    if (!reader.parameterReader().readString(element, "InitState", initialState)) {
        xml::logUnreadableParameter(logChannel, "InitState", element);
        return nullptr;
    }
    if (!element.child("state") && !element.child("state_group")) {
        OVS_LOG_ERROR(logChannel) << "No state nodes in StateMachine" << Offset{element};
        return nullptr;
    }

    auto machine = std::make_unique<StateMachineNode>(context.recordCapacity, context.operationQueueCapacity,
                                                      context.eventCapacity);
    // Lives only for this call. The table of names and groups goes with it, and the machine keeps
    // just the states and transitions.
    MachineLoad load(*machine, element, reader, context);
    if (!load.readStates() || !load.readTransitions()) {
        return nullptr;
    }
    if (!machine->setInitialState(initialState.get().c_str())) {
        OVS_LOG_ERROR(logChannel) << "Failed to find state named " << initialState.get().view()
                                  << " selected as init in state machine";
        return nullptr;
    }
    // Comes after setInitialState, so that the reset finds the initial state already chosen.
    machine->reset();
    return machine;
}

} // namespace anim
