/*
 * Applies actions to one node for one sound object and works out the values its playbacks get.
 * Each frame beginTurn finds the nearest modified node above, and endTurn adds that node's stored
 * sum to this node's own values, so what run changes in between counts in the same frame. This
 * needs turns by ascending id, with the node above ending its turn first. Property values are
 * stored and passed down, while curves are evaluated afresh from the node up to the root.
 */
#include "sound2/objects/ModifiedNode.h"

#include "sound2/data/SoundProject.h"

namespace sound2 {
namespace {

/// A volume curve is drawn on a scale that is linear in gain, from -96.3 for silence to 0 for full level.
float decibelsOfCurveOutput(float output) {
    constexpr float silentOutput = -96.3f;
    // The factor is 1 / 96.3, so an output of 0 gives gain 1 and 0 dB, and -48.15 gives 0.5 and
    // about -6 dB. Gains below 0.001, which is -60 dB, drop straight to -100.
    constexpr float gainPerUnit = 0.010384216f;
    constexpr float smallestGain = 0.001f;
    constexpr float silenceDb = -100;
    float const gain = (output - silentOutput) * gainPerUnit;
    return gain >= smallestGain ? 20 * std::log10(gain) : silenceDb;
}

} // namespace

ModifiedNode::ModifiedNode(AudioNode& node, SoundObject& owner, Stores& stores)
    : normalActions(stores.normalActions),
      resumeActions(stores.resumeActions),
      _node(node),
      _owner(owner),
      _stores(stores) {
    // An unchanged node thus adds just what _inheritedValues adds for a node that has no
    // ModifiedNode.
    for (Property property : allProperties) {
        _ownValues[property] = FadingValue(node.ownDefaults()[property]);
    }
}

ModifiedNode::~ModifiedNode() {
    while (Playback* const playback = _playbacks.pop_front()) {
        _stores.playbacks.destroy(playback);
    }
}

void ModifiedNode::beginTurn(ModifiedNode const* previous) {
    // Turns go by ascending id and a subtree is a range of ids, so the ancestors are among the previous
    // node's.
    _ancestor = previous;
    // Say the previous node 5 ends at 7 and its ancestor 2 ends at 12. Node 8 lies past 7, so the
    // walk steps up to 2 and stays there, as 8 is below 12.
    while (_ancestor && id() >= _ancestor->_node.childrenEnd) {
        _ancestor = _ancestor->_ancestor;
    }
}

void ModifiedNode::endTurn(uint32_t now) {
    _values = _inheritedValues();
    for (Property property : allProperties) {
        _values[property] += _ownValues[property].evaluate(now);
    }
    if (_playbacks.empty()) {
        return;
    }
    // Curves stay out of _values because _curveValues walks up to the root itself. Stored there,
    // the curves above would count twice for the nodes below.
    Properties const values = _values + _curveValues();
    for (Playback& playback : _playbacks) {
        if (!playback.advance(now, values)) {
            _stores.playbacks.destroy(&playback);
        }
    }
}

bool ModifiedNode::run(uint16_t actionId, uint32_t now) {
    using enum Action::Kind;
    Action const& action = SoundProject::current()->actions[actionId];
    // A spared node also shields the nodes below it, as false ends the action's way down.
    if (action.sparesItsTarget() && action.targetId == id()) {
        return false;
    }
    // The nodes below inherit the values, and the kinds that aren't listed do nothing at any node. So neither
    // is passed on.
    // clang-format off
    switch (action.kind()) {
    case Play:
        _startPlayback(action, now);
        return false;
    case Stop: case StopAll: case StopAllExcept:
        for (Fade const fade = action.drawFade(); Playback& playback : _playbacks) {
            playback.stop(now, fade);
        }
        return true;
    case Pause: case PauseAll: case PauseAllExcept:
        _pause(action, now);
        return true;
    case Resume: case ResumeAll: case ResumeAllExcept:
        _resume(action, now);
        return true;
    case Mute: case UnMute: case UnMuteAll: case UnMuteAllExcept:
        for (Fade const fade = action.drawFade(); Playback& playback : _playbacks) {
            playback.setMuted(action.kind() == Mute, now, fade);
        }
        return true;
    case SetVolume:
        _set(Volume, action, Action::volumeLimit, now);
        return false;
    case SetPitch:
        _set(Pitch, action, Action::pitchLimit, now);
        return false;
    case SetLpf:
        _set(LowPass, action, Action::lowPassLimit, now);
        return false;
    case ResetVolume: case ResetVolumeAll: case ResetVolumeAllExcept:
        _reset(Volume, action, now);
        return false;
    case ResetPitch: case ResetPitchAll: case ResetPitchAllExcept:
        _reset(Pitch, action, now);
        return false;
    case ResetLpf: case ResetLpfAll: case ResetLpfAllExcept:
        _reset(LowPass, action, now);
        return false;
    default:
        return false;
    }
    // clang-format on
}

void ModifiedNode::schedule(Action::Instance const& instance, uint32_t delayMs, uint32_t now) {
    bool const isResume = SoundProject::current()->actions[instance.actionId].isResume();
    (isResume ? resumeActions : normalActions).schedule(instance, delayMs, now);
}

void ModifiedNode::_startPlayback(Action const& action, uint32_t now) {
    // The playback notes the present pause depth, because it plays even if older ones here are
    // paused.
    Playback* const playback = _stores.playbacks.create(_node, action, _pauseDepth);
    if (!playback) {
        return;
    }
    if (playback->begin(now)) {
        _playbacks.push_back(*playback);
    } else {
        _stores.playbacks.destroy(playback);
    }
}

void ModifiedNode::_pause(Action const& action, uint32_t now) {
    Fade const fade{action.drawFade().durationMs};
    // Pauses nest, so two of them take two plain resumes or one that lifts all levels.
    ++_pauseDepth;
    for (Playback& playback : _playbacks) {
        playback.pause(now, fade);
    }
    normalActions.pauseTopGroup(now);
    // With the modifier, resumes already waiting here keep running through the pause.
    if (!action.hasModifier()) {
        resumeActions.pauseTopGroup(now);
    }
}

void ModifiedNode::_resume(Action const& action, uint32_t now) {
    Fade const fade{action.drawFade().durationMs};
    bool const allLevels = action.hasModifier();
    // A resume without a pause leaves the depth at 0 instead of wrapping. The loop below needs the
    // new depth.
    _pauseDepth = allLevels || _pauseDepth == 0 ? 0 : _pauseDepth - 1;
    for (Playback& playback : _playbacks) {
        playback.resume(_pauseDepth, now, fade);
    }
    normalActions.resumePauseGroups(allLevels, now);
    resumeActions.resumePauseGroups(allLevels, now);
}

void ModifiedNode::_set(Property property, Action const& action, float limit, uint32_t now) {
    // The nodes below get the value through _inheritedValues, so setting it there as well would
    // count it twice.
    if (action.targetId != id()) {
        return;
    }
    FadingValue& value = _ownValues[property];
    if (action.isAbsolute()) {
        value.fadeTo(action.decodedValue(limit), now, action.drawFade());
    } else {
        value.fadeBy(action.decodedValue(limit), now, action.drawFade());
    }
}

void ModifiedNode::_reset(Property property, Action const& action, uint32_t now) {
    _ownValues[property].fadeTo(_node.ownDefaults()[property], now, action.drawFade());
}

Properties ModifiedNode::_inheritedValues() const {
    Properties sum{};
    for (AudioNode const* node = _node.parent; node; node = node->parent) {
        // Nodes without a ModifiedNode add their defaults. With a parent at -3 by default and the
        // ancestor above it at -6, the sum is -9, and the walk ends because the ancestor's value
        // already includes all above it.
        if (_ancestor && node == &_ancestor->_node) {
            return sum + _ancestor->_values;
        }
        sum = sum + node->ownDefaults();
    }
    return sum;
}

Properties ModifiedNode::_curveValues() const {
    Properties sums{};
    for (AudioNode const* node = &_node; node; node = node->parent) {
        if (node->curvesBlockIndex == AudioNode::noCurves) {
            continue;
        }
        for (Property property : allProperties) {
            sums[property] +=
                _sumOfCurves(SoundProject::current()->nodeCurveBlocks[node->curvesBlockIndex], property);
        }
    }
    return sums;
}

float ModifiedNode::_sumOfCurves(AudioNode::CurvesBlock const& block, Property property) const {
    float sum = 0;
    uint32_t const range = block.rangeOf(property);
    for (uint32_t index = block.begin(range); index < block.end(range); ++index) {
        RTPCCurve const& curve = SoundProject::current()->curves[index];
        float const output = curve.evaluateCurve(_owner.getParameter(*curve.parameter));
        // Volume curves are added as decibels, so their gains multiply: two at half gain give
        // about -12 dB.
        sum += property == Volume ? decibelsOfCurveOutput(output) : output;
    }
    return sum;
}

} // namespace sound2
