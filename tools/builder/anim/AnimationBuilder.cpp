/*
 * Builds an animation network inside an image out of the engine's own nodes. Plain fields are
 * assigned, while pointers, lists and texts go through the image, which has to know them to write
 * them. Control runs from the leaves up: clips go into playing nodes, those into blends, filters
 * or states, and finish links the top one to the network. Parameters sit in one holder that the
 * network shares with its nodes, and a state must exist before a transition can name it.
 */
#include "tools/builder/anim/AnimationBuilder.h"

#include "anim/Blend2MatchEventsNode.h"
#include "anim/Blend2Node.h"
#include "anim/Clip.h"
#include "anim/FilterNode.h"
#include "anim/GlobalParameterHolder.h"
#include "anim/MixTransition.h"
#include "anim/NullNode.h"
#include "anim/ParameterTransitionConditionChecker.h"
#include "anim/RandomContainerNode.h"
#include "anim/SingleFrameNode.h"
#include "mesh/Mesh.h"

namespace builder {
namespace {

/// Writes the holder anew, so that nodes can read it from the moment they are made.
template <class T>
void setParameters(Image& image, anim::ParameterHolder<T>& holder,
                   std::vector<std::pair<std::string, T>> const& values) {
    // Each call makes a new array for the whole list. Accessors given out earlier stay valid,
    // because they refer to the holder and an index, and the lists only grow at the end.
    auto const params = image.makeArray(holder.params, values.size());
    for (size_t i = 0; i < params.size(); ++i) {
        image.setText(params[i].name, values[i].first);
        params[i].value = values[i].second;
    }
    holder.count = holder.params.size();
}

anim::State& stateNamed(anim::StateMachineNode const& machine, std::string const& name) {
    anim::State* const state = machine.findState(name.c_str());
    if (!state) {
        fail("there is no state named " + name);
    }
    return *state;
}

} // namespace

AnimationBuilder::AnimationBuilder(Image& image) : _image(image), _network(image.add<anim::Network>()) {
    _network.rate = 1;
    // Linked at once, as addParameter and addSwitch reach the holder through the network.
    _image.link(_network.parameters, _image.add<anim::GlobalParameterHolder>());
}

anim::Accessor<float> AnimationBuilder::addParameter(std::string const& name, float value) {
    auto& floats = _network.parameters->floats;
    _parameters.emplace_back(name, value);
    setParameters(_image, floats, _parameters);
    // The newest parameter is the last one, so the third gets index 2.
    return {floats, floats.count - 1};
}

void AnimationBuilder::addSwitch(std::string const& name, unsigned value) {
    _switches.emplace_back(name, value);
    setParameters(_image, _network.parameters->uints, _switches);
}

anim::AnimationNode& AnimationBuilder::play(anim::Clip const& clip, PlayOptions const& options) {
    auto& node = _image.add<anim::AnimationNode>();
    // A clip of 2.5 seconds plays from 0 to 2.5 by default; a range in the options replaces both
    // ends.
    anim::TimeSeg const range = options.range.value_or(anim::TimeSeg{0, clip.duration});
    _image.link(node.clip, clip);
    node.flags.value = options.flags;
    _set(node.rate, options.rate);
    _set(node.rangeStart, range.start);
    _set(node.rangeEnd, range.end);
    _setEvents(node, options.events);
    // Comes last, so that it finds the clip, rate, range and events in place.
    node.reset();
    return node;
}

anim::Node& AnimationBuilder::hold(anim::Clip const& clip, anim::Accessor<float> const& fraction) {
    auto& node = _image.add<anim::SingleFrameNode>();
    _image.link(node.clip, clip);
    _set(node.frameTime, fraction);
    return node;
}

anim::Node& AnimationBuilder::signal(std::string const& eventName) {
    auto& node = _image.add<anim::NullNode>();
    node.id.assign(eventName.c_str());
    _setEvents(node, {{eventName, {{0, 1}}}});
    return node;
}

anim::Node& AnimationBuilder::blend(anim::Node& first, anim::Node& second,
                                    anim::Accessor<float> const& weight, anim::BlendMode mode) {
    auto& node = _image.add<anim::Blend2Node>();
    _image.link(node.input1, first);
    _image.link(node.input2, second);
    _set(node.weight, weight);
    node.mode = mode;
    return node;
}

anim::Node& AnimationBuilder::matchedBlend(anim::AnimationNode& first, anim::AnimationNode& second,
                                           anim::Accessor<float> const& weight, std::string const& eventName,
                                           anim::BlendMode mode) {
    auto& node = _image.add<anim::Blend2MatchEventsNode>();
    for (auto const& [animation, input] :
         {std::pair(&node.animation1, &first), {&node.animation2, &second}}) {
        animation->init(*input, eventName);
        _image.link(animation->node, input);
        // Linking the field to its own value marks the address that it holds after init. Without
        // the mark, the writer could take it for a pointer that was assigned instead of linked,
        // and end the program.
        _image.link(animation->event, animation->event);
    }
    _set(node.weight, weight);
    node.mode = mode;
    node.reset();
    return node;
}

anim::Node& AnimationBuilder::filter(anim::Node& input, std::vector<std::string> const& channels) {
    auto& data = _image.add<anim::FilterData>();
    // One bit for each channel known by now: 3 bones and 2 attributes make 5. A channel added
    // later has no bit here.
    _image.makeBits(data.mask, static_cast<uint32_t>(_bones.size() + _attributes.size()));
    for (std::string const& channel : channels) {
        data.mask.set(_channelIndex(channel));
    }
    auto& node = _image.add<anim::FilterNode>();
    _image.link(node.input, input);
    _image.link(node.filter, data);
    return node;
}

anim::Node& AnimationBuilder::random(std::vector<std::pair<anim::Node*, float>> const& choices) {
    float total = 0;
    for (auto const& [child, weight] : choices) {
        total += weight;
    }
    auto& node = _image.add<anim::RandomContainerNode>();
    auto const entries = _image.makeArray(node.entries, choices.size());
    for (size_t i = 0; i < entries.size(); ++i) {
        _image.link(entries[i].node, choices[i].first);
        // Weights 1 and 3 become 0.25 and 0.75. When they add up to 0, each entry gets 0, which
        // avoids a division by zero.
        entries[i].probability = total != 0 ? choices[i].second / total : 0;
    }
    return node;
}

anim::StateMachineNode& AnimationBuilder::stateMachine() {
    auto& machine = _image.add<anim::StateMachineNode>();
    _image.makeArray(machine.sourceOperations.records, machine.defaultRecordCapacity);
    machine.operationQueueCapacity = machine.defaultOperationQueueCapacity;
    machine.eventCapacity = machine.defaultEventCapacity;
    _image.link(machine.network, _network);
    _image.append(_network.stateMachines, machine);
    return machine;
}

anim::State& AnimationBuilder::addState(anim::StateMachineNode& machine, std::string const& name,
                                        anim::Node* node, EventDescriptions const& events) {
    // Transitions find their states by name, so two of the same name could not be told apart.
    if (machine.findState(name.c_str())) {
        fail("there are two states named " + name);
    }
    auto& state = _image.add<anim::State>();
    _image.setText(state.name, name);
    _image.link(state.node, node);
    _setEvents(state, events);
    _image.append(machine.states, state);
    // Done after the append, so that the first state finds itself here; later calls link that same
    // state again.
    _image.link(machine.initialState, machine.states.first());
    _image.link(machine.currentState, machine.states.first());
    return state;
}

void AnimationBuilder::addTransition(anim::StateMachineNode& machine, std::string const& from,
                                     std::string const& to, TransitionOptions const& options) {
    anim::State& source = stateNamed(machine, from);
    anim::State& target = stateNamed(machine, to);
    // A parameter counts as a mix time even while its value is 0, since that can change later. A
    // constant 0, or a target without a node to mix in, gives a plain transition.
    bool const mixes = target.node && (options.mixTime.useParam || options.mixTime.value != 0);
    anim::Transition& transition =
        mixes ? _addMixTransition(source, target, options.mixTime) : _image.add<anim::Transition>();
    transition.enabled = options.event.empty();
    transition.autoTransition = options.isAutomatic;
    _image.link(transition.target, target);
    _image.setText(transition.eventName, options.event);
    if (!options.condition.empty()) {
        _image.setText(transition.condition, options.condition);
    }
    // One checker serves the whole machine, and is made for its first transition with a condition.
    // The test goes by the field, which is why an empty condition is not written above.
    if (transition.condition && !machine.conditionChecker) {
        _image.link(machine.conditionChecker, _image.add<anim::ParameterTransitionConditionChecker>());
    }
    _image.append(source.transitions, transition);
}

anim::Network& AnimationBuilder::finish(anim::Node& root) {
    _image.link(_network.root, root);
    return _network;
}

anim::Network& AnimationBuilder::finish(anim::Node& root, mesh::Mesh& mesh) {
    _image.link(mesh.animatedNodes, addNodeSequence());
    _image.link(mesh.animatedAttributes, addAttributeSequence());
    _image.link(mesh.network, _network);
    return finish(root);
}

anim::Transition& AnimationBuilder::_addMixTransition(anim::State const& source, anim::State const& target,
                                                      anim::Accessor<float> const& mixTime) {
    auto& transition = _image.add<anim::MixTransition>();
    _set(transition.duration, mixTime);
    // The source's node may be null and is then linked as null; the target's is not, since
    // addTransition comes here only if there is one.
    _image.link(transition.sourceNode, source.node);
    _image.link(transition.targetNode, target.node);
    return transition;
}

// A holder, if there is one, must lie in this image, or linking it ends the program; a parameter
// of a builder for another image cannot be used here.
void AnimationBuilder::_set(anim::Accessor<float>& field, anim::Accessor<float> const& value) {
    // Field by field, which keeps stray padding out of the file.
    _image.link(field.parameter.holder, value.parameter.holder);
    field.parameter.index = value.parameter.index;
    field.value = value.value;
    field.useParam = value.useParam;
}

} // namespace builder
