#include "sound2/objects/ModifiedNode.h"

#include "sound2/data/SoundProject.h"

namespace sound2 {
namespace {

/// Smaller changes are not passed on to the voices.
constexpr float smallestChange = 0.001f;

/// A volume curve is drawn on a scale that is linear in gain, from -96.3 for silence to 0 for full level.
float decibelsOfCurveOutput(float output) {
    constexpr float silentOutput = -96.3f;
    constexpr float gainPerUnit = 0.010384216f;
    constexpr float smallestGain = 0.001f;
    constexpr float silenceDb = -100;
    float const gain = (output - silentOutput) * gainPerUnit;
    return gain >= smallestGain ? 20 * std::log10(gain) : silenceDb;
}

} // namespace

ModifiedNode::ModifiedNode(AudioNode& node, SoundObject& owner, DelayedActions::Store& normalStore,
                           DelayedActions::Store& resumeStore)
    : normalActions(normalStore),
      resumeActions(resumeStore),
      _node(node),
      _owner(owner),
      _offsets(node.ownDefaults()),
      _values(node.chainDefaults()) {}

void ModifiedNode::beginTurn(ModifiedNode const* previous, uint32_t now) {
    // Turns go by ascending id and a subtree is a range of ids, so the ancestors are among the previous
    // node's.
    _ancestor = previous;
    while (_ancestor && id() >= _ancestor->_node.childrenEnd) {
        _ancestor = _ancestor->_ancestor;
    }
    _soundGroups.advance(now, /*evenIfPaused=*/false);
    _applyCurves();
}

bool ModifiedNode::run(uint16_t actionId, uint32_t now) {
    using enum Action::Kind;
    Action const& action = SoundProject::current()->actions[actionId];
    if (action.sparesItsTarget() && action.targetId == id()) {
        return false;
    }
    // clang-format off
    switch (action.kind()) {
    case Play:
        _play(action, actionId);
        return false;
    case Stop: case StopAll: case StopAllExcept:
        _soundGroups.stopInstances(_node, action.drawFade());
        return true;
    case Pause: case PauseAll: case PauseAllExcept:
        _pause(action, now);
        return true;
    case Resume: case ResumeAll: case ResumeAllExcept:
        _resume(action, now);
        return true;
    case Mute:
        _soundGroups.muteInstances(action.drawFade());
        return true;
    case UnMute: case UnMuteAll: case UnMuteAllExcept:
        _soundGroups.unmuteInstances(action.drawFade());
        return true;
    case SetVolume:
        _set(Volume, action, Action::volumeLimit);
        return true;
    case SetPitch:
        _set(Pitch, action, Action::pitchLimit);
        return true;
    case SetLpf:
        _set(LowPass, action, Action::lowPassLimit);
        return true;
    case ResetVolume: case ResetVolumeAll: case ResetVolumeAllExcept:
        _reset(Volume, action);
        return true;
    case ResetPitch: case ResetPitchAll: case ResetPitchAllExcept:
        _reset(Pitch, action);
        return true;
    case ResetLpf: case ResetLpfAll: case ResetLpfAllExcept:
        _reset(LowPass, action);
        return true;
    default:
        // The other kinds do nothing at any node, so there is no point in passing them on.
        return false;
    }
    // clang-format on
}

void ModifiedNode::_play(Action const& action, uint16_t actionId) {
    _reapply(Volume, {});
    SoundInstance* const voice =
        _node.play({&_owner, SoundProject::eventOfAction(actionId), _values, /*postsEndEvent=*/false});
    if (voice) {
        _soundGroups.addInstance(*voice);
        voice->setProperties(_curveValues, /*absolute=*/false);
        voice->requestPlay(action.drawFade());
    }
}

void ModifiedNode::_pause(Action const& action, uint32_t now) {
    _soundGroups.pauseInstances(action.drawFade().durationMs);
    normalActions.pauseTopGroup(now);
    if (!action.hasModifier()) {
        resumeActions.pauseTopGroup(now);
    }
}

void ModifiedNode::_resume(Action const& action, uint32_t now) {
    bool const allLevels = action.hasModifier();
    _soundGroups.resumeInstances(action.drawFade().durationMs, allLevels);
    normalActions.resumePauseGroups(allLevels, now);
    resumeActions.resumePauseGroups(allLevels, now);
}

void ModifiedNode::_set(Property property, Action const& action, float limit) {
    Fade const fade = action.drawFade();
    if (action.targetId == id()) {
        _setOffset(property, action.decodedValue(limit) + (action.isAbsolute() ? 0 : _offsets[property]),
                   fade);
    } else {
        _reapply(property, fade);
    }
}

void ModifiedNode::_reset(Property property, Action const& action) {
    Fade const fade = action.drawFade();
    if (action.targetId == id() || action.targetId == 0) {
        CurveShape const shape = action.targetId == 0 ? ShapeLinear : ShapeHold;
        _setOffset(property, _node.ownDefaults()[property], {fade.durationMs, shape});
    } else {
        _reapply(property, fade);
    }
}

void ModifiedNode::_setOffset(Property property, float offset, Fade const& fade) {
    float const delta = offset - std::exchange(_offsets[property], offset);
    _values[property] += delta;
    _applyDelta(property, delta, fade);
}

void ModifiedNode::_reapply(Property property, Fade const& fade) {
    float const value = _offsets[property] + _inheritedValues()[property];
    _applyDelta(property, value - std::exchange(_values[property], value), fade);
}

void ModifiedNode::_applyDelta(Property property, float delta, Fade const& fade) {
    if (std::abs(delta) >= smallestChange) {
        _soundGroups.fadeInstancesBy(property, delta, fade);
    }
}

Properties ModifiedNode::_inheritedValues() const {
    Properties sum{};
    for (AudioNode const* node = _node.parent; node; node = node->parent) {
        if (_ancestor && node == &_ancestor->_node) {
            return sum + _ancestor->_values;
        }
        sum = sum + node->ownDefaults();
    }
    return sum;
}

void ModifiedNode::_applyCurves() {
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
    for (Property property : allProperties) {
        _applyDelta(property, sums[property] - _curveValues[property], {});
    }
    _curveValues = sums;
}

float ModifiedNode::_sumOfCurves(AudioNode::CurvesBlock const& block, Property property) const {
    float sum = 0;
    uint32_t const range = block.rangeOf(property);
    for (uint32_t index = block.begin(range); index < block.end(range); ++index) {
        RTPCCurve const& curve = SoundProject::current()->curves[index];
        float const output = curve.evaluateCurve(_owner.getParameter(*curve.parameter));
        sum += property == Volume ? decibelsOfCurveOutput(output) : output;
    }
    return sum;
}

} // namespace sound2
