/*
 * Turns the node tree, parameters and events of a bank into the linked tables of a SoundProject
 * inside an image. A first walk over the tree numbers the nodes and counts what the tables must
 * hold; the tables are then made at full size, and a second walk in the same order fills them.
 * Events come last and name nodes by the ids of the first walk. References into the tables are
 * kept while more is added, so the code relies on Image leaving its objects in place.
 */
#include "tools/builder/sound/ProjectWriter.h"

#include <cmath>

namespace builder {
namespace {

using namespace sound2;

// Spreads the range from -limit to limit evenly over 0 to Action::fullValue: -limit gives 0, a
// value of 0 gives half of fullValue, and limit gives all of it. Other kinds keep their plain
// number, such as a mask of effect slots.
uint16_t encodeValue(SoundAction const& action) {
    auto const scaled = [&](float limit) {
        return static_cast<uint16_t>(std::lround((action.value + limit) / (2 * limit) * Action::fullValue));
    };
    switch (action.kind) {
    case Action::SetVolume:
        return scaled(Action::volumeLimit);
    case Action::SetPitch:
        return scaled(Action::pitchLimit);
    case Action::SetLpf:
        return scaled(Action::lowPassLimit);
    default:
        return static_cast<uint16_t>(action.value);
    }
}

class ProjectWriter {
public:
    ProjectWriter(SoundBank const& bank, Image& image)
        : _bank(bank), _image(image), _project(image.add<SoundProject>()) {}

    // The order matters: the tables need the counts from _number, and _writeNode links to the
    // parameters, the bus and the tables.
    SoundProject& write() {
        _number(_bank.root);
        _writeParameters();
        _writeBus();
        _makeNodeTables();
        _writeNode(_bank.root, nullptr);
        _writeEvents();
        return _project;
    }

private:
    void _number(SoundNode const& node) {
        // A parent is numbered before its children. Ids start at 1, which leaves 0 for an action
        // without a target.
        _ids.emplace(&node, _ids.size() + 1);
        // Random containers share a table with sequences, so both count as Sequence.
        ++_kindCounts[node.kind == SoundNode::Random ? SoundNode::Sequence : node.kind];
        _curveCount += node.curves.size();
        for (SoundNode const& child : node.children) {
            _number(child);
        }
    }

    void _writeParameters() {
        GameParameter* stored = _image.makeArray(_project.gameParameters, _bank.parameters.size()).data();
        for (auto const& [name, parameter] : _bank.parameters) {
            _image.setText(stored->name, name);
            stored->value = parameter.value;
            stored->minValue = parameter.minValue;
            stored->maxValue = parameter.maxValue;
            _parameters[name] = stored++;
        }
    }

    void _writeBus() {
        AudioBus& bus = _image.makeArray(_project.buses, 1).front();
        _image.setText(bus.path.name, "Master");
        bus.effects.fill(AudioBus::noEffect);
    }

    void _makeNodeTables() {
        _image.makeArray(_project.nodes, _ids.size());
        _image.makeArray(_project.nodeDefaults, _ids.size());
        _image.makeArray(_project.nodeCurveBlocks, _ids.size());
        _image.makeArray(_project.curves, _curveCount);
        _image.makeArray(_project.mixers, _kindCounts[SoundNode::Mixer]);
        _image.makeArray(_project.blendContainers, _kindCounts[SoundNode::Blend]);
        _image.makeArray(_project.randomSequenceContainers, _kindCounts[SoundNode::Sequence]);
        _image.makeArray(_project.sounds, _kindCounts[SoundNode::Sound]);
    }

    /// Gives the id that follows the node's subtree.
    uint16_t _writeNode(SoundNode const& node, AudioNode* parent) {
        AudioNode& stored = _writeKind(node);
        uint16_t const index = _ids.at(&node) - 1;
        _image.link(_project.nodes[index], stored);
        _image.setText(stored.path.name, node.name);
        _image.link(stored.path.parentPath, parent ? &parent->path : nullptr);
        _image.link(stored.parent, parent);
        _image.link(stored.outputBus, _project.buses.front());
        stored.maxInstances = node.maxInstances;
        stored.limitInstances = node.maxInstances != 0;
        stored.refuseWhenFull = node.refuseWhenFull;

        stored.defaultSettingsIndex = index;
        _project.nodeDefaults[index].lowPass.value = node.defaults[LowPass];
        _project.nodeDefaults[index].pitch.value = node.defaults[Pitch];
        _project.nodeDefaults[index].volume.value = node.defaults[Volume];
        // The block below is filled in either case, but a node without curves doesn't refer to it.
        stored.curvesBlockIndex = node.curves.empty() ? AudioNode::noCurves : index;
        _writeCurves(node, _project.nodeCurveBlocks[index]);

        // Ids run through a subtree without gaps, so a node's descendants are the ids from
        // childrenBegin up to, but not including, childrenEnd. Say the root holds A and C, and A
        // holds B: the ids are root 1, A 2, B 3, C 4. B returns 4, so A gets 3 to 4, and the root
        // gets 2 to 5. Without children the range is empty.
        stored.childrenEnd = stored.childrenBegin = _ids.at(&node) + 1;
        for (SoundNode const& child : node.children) {
            stored.childrenEnd = _writeNode(child, &stored);
        }
        return stored.childrenEnd;
    }

    // The counts now serve as cursors that fill each table from the back: of three sounds, the
    // first one met takes index 2 and the last one index 0.
    AudioNode& _writeKind(SoundNode const& node) {
        switch (node.kind) {
        case SoundNode::Mixer:
            return _project.mixers[--_kindCounts[node.kind]];
        case SoundNode::Blend:
            return _project.blendContainers[--_kindCounts[node.kind]];
        case SoundNode::Sound:
            return _writeSound(node, _project.sounds[--_kindCounts[node.kind]]);
        default:
            return _writeContainer(node,
                                   _project.randomSequenceContainers[--_kindCounts[SoundNode::Sequence]]);
        }
    }

    static AudioNode& _writeSound(SoundNode const& node, AudioNodeSound& stored) {
        stored.headerIndex = node.headerIndex;
        // One pass gives no loop and a count of 1, three passes a loop with a count of 3, and
        // forever an infinite loop with a count of 0.
        stored.looping = node.passes != 1;
        stored.infiniteLoop = node.passes == SoundNode::forever;
        stored.loopCount = std::max(node.passes, 0);
        return stored;
    }

    AudioNode& _writeContainer(SoundNode const& node, AudioNodeRandomSequenceContainer& stored) {
        stored.randomMode = node.kind == SoundNode::Random;
        stored.shuffle = node.shuffle;
        stored.avoidRepeat = node.avoidCount != 0;
        stored.avoidCount = node.avoidCount;
        stored.pingPong = node.pingPong;
        stored.continuous = node.continuous;
        stored.sequenceIdCount = node.children.size();
        // The children already have their ids from _number, though they are written after their
        // container.
        std::ranges::transform(node.children,
                               _image.makeArray(stored.sequenceIds, node.children.size()).begin(),
                               [&](SoundNode const& child) { return _ids.at(&child); });
        return stored;
    }

    // Puts the node's curves in one run of the shared table, grouped by property. Each property
    // has a begin and an end in bounds, counted from base: if the first property has no curves and
    // the second has two, their pairs are 0, 0 and 0, 2. A parameter that the bank doesn't have
    // makes at() throw.
    void _writeCurves(SoundNode const& node, AudioNode::CurvesBlock& block) {
        block.base = _curvesWritten;
        for (Property property : allProperties) {
            block.bounds[2 * block.rangeOf(property)] = _curvesWritten - block.base;
            for (SoundNode::Curve const& curve : node.curves) {
                if (curve.property == property) {
                    RTPCCurve& stored = _project.curves[_curvesWritten++];
                    _image.link(stored.parameter, _parameters.at(curve.parameter));
                    _image.setArray(stored.points, curve.points);
                }
            }
            block.bounds[2 * block.rangeOf(property) + 1] = _curvesWritten - block.base;
        }
    }

    void _writeEvents() {
        // All events share one list, in which each owns a half-open range: events with two and
        // three actions get 0 to 2 and 2 to 5.
        std::vector<Action> actions;
        SoundEvent* stored = _image.makeArray(_project.events, _bank.events.size()).data();
        for (auto const& [name, eventActions] : _bank.events) {
            _image.setText(stored->name, name);
            stored->actionsBegin = actions.size();
            for (SoundAction const& action : eventActions) {
                actions.push_back(_encode(action));
            }
            stored++->actionsEnd = actions.size();
        }
        _image.setArray(_project.actions, actions);
    }

    Action _encode(SoundAction const& action) const {
        Action stored{action.delayMs, action.delayMs, action.fadeMs, action.fadeMs, encodeValue(action), 0, 0,
                      action.kind,    action.flags};
        if (action.onBus) {
            stored.targetId = Action::firstBusId;
            stored.flags |= Action::globalBit;
        } else if (action.target) {
            // Nodes are found by address, so the target must be in this bank's tree; at() throws
            // for any other.
            stored.targetId = _ids.at(action.target);
        }
        // An "except" action has to reach all the other nodes, so its target is only the one to spare.
        if (stored.targetId == 0 || (stored.sparesItsTarget() && !action.onBus)) {
            stored.kindByte |= Action::noTargetBit;
        }
        return stored;
    }

    SoundBank const& _bank;
    Image& _image;
    SoundProject& _project;
    std::map<SoundNode const*, uint16_t> _ids;
    std::map<SoundNode::Kind, uint32_t> _kindCounts; ///< counts down as the nodes are written
    std::map<std::string, GameParameter*> _parameters;
    uint32_t _curveCount = 0;
    uint32_t _curvesWritten = 0;
};

} // namespace

SoundProject& writeSoundProject(SoundBank const& bank, Image& image) {
    return ProjectWriter(bank, image).write();
}

} // namespace builder
