/*
 * Turns a play request that has reached a sound into a voice, within the limits set by the sound
 * and the nodes above it. The sound's `play` first calls `checkInstanceLimit`, which walks up the
 * parents and has each limited node count its busy voices; only then does it create the instance.
 * A node kind without its own `play` gets the base one, which logs an error and starts nothing.
 */
#include "sound2/data/AudioNode.h"

#include "datacompile/AutoRegister.h"
#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/SoundEngine.h"
#include "sound2/core/PlatformDevice.h"
#include "sound2/data/SoundProject.h"

DATACOMPILE_REGISTER(sound2::RandomRangeBased<float>);
DATACOMPILE_REGISTER(sound2::MultiRange<uint16_t, uint8_t, 8>);
DATACOMPILE_REGISTER(cstl::ArrayCompile<uint8_t, 8>);
DATACOMPILE_REGISTER(sound2::AudioNode);
DATACOMPILE_REGISTER(sound2::AudioNode::DefaultSettings);
DATACOMPILE_REGISTER(sound2::AudioNode::CurvesBlock);
DATACOMPILE_REGISTER(sound2::AudioNodeActorMixer);
DATACOMPILE_REGISTER(sound2::AudioNodeBlendContainer);
DATACOMPILE_REGISTER(sound2::AudioNodeSound);

namespace sound2 {

AudioNode::AudioNode(datacompile::Input& in) : path(in) {
    in.relocate(parent);
    in.relocate(outputBus);
    in.record(this);
}

PlayResult AudioNode::play(PlayRequest&) {
    OVS_LOG_ERROR(engineChannel) << "Can't play " << path << ": playback for " << typeName()
                                 << " is not supported.";
    return PlayResult::Unplayable;
}

Properties AudioNode::ownDefaults() const {
    DefaultSettings const& defaults = SoundProject::current()->nodeDefaults[defaultSettingsIndex];
    return {{defaults.lowPass.value, defaults.pitch.value, defaults.volume.value}};
}

bool AudioNode::checkInstanceLimit() const {
    for (AudioNode const* node = this; node; node = node->parent) {
        if (node->limitInstances && !node->_makeRoom()) {
            return false;
        }
    }
    return true;
}

bool AudioNode::_makeRoom() const {
    uint32_t count = 0;
    SoundInstance* oldest = nullptr;
    // The first match counts as the oldest, so this needs `busyVoices` to be in starting order.
    for (SoundInstance& voice : SoundEngine::device()->busyVoices) {
        if (voice.params().node->_isAtOrBelow(*this)) {
            oldest = oldest ? oldest : &voice;
            ++count;
        }
    }
    // With `maxInstances` 2 and two voices below this node, a third play stops the first voice, or
    // is refused if `refuseWhenFull` is set. With a maximum of 0 and no voices there is nothing to
    // stop, so the play is refused.
    if (count < maxInstances) {
        return true;
    }
    if (refuseWhenFull || !oldest) {
        return false;
    }
    oldest->stop();
    return true;
}

bool AudioNode::_isAtOrBelow(AudioNode const& ancestor) const {
    AudioNode const* node = this;
    while (node && node != &ancestor) {
        node = node->parent;
    }
    return node != nullptr;
}

PlayResult AudioNodeSound::play(PlayRequest& request) {
    if (!checkInstanceLimit()) {
        return PlayResult::Refused;
    }
    // `outputBus` is read without a check, which relies on `fits` having turned down a sound that
    // has none.
    SoundInstanceParams const params{
        .name = path.name,
        .voiceFlag = voiceFlag != 0,
        .looping = looping != 0,
        .infiniteLoop = infiniteLoop != 0,
        .loopCount = loopCount,
        .busIndex = outputBus->busIndex,
        .node = this,
        .owner = &request.owner,
    };
    request.voice = SoundEngine::createInstance(headerIndex, params);
    return request.voice ? PlayResult::Started : PlayResult::NoVoice;
}

} // namespace sound2
