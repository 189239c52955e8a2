/*
 * Registers the effect types that an image can hold, and the parameter structs nested in two of
 * them. A new kind of effect needs its line here as well as its layout in the header.
 * `DSPEffectMatrixReverb` has no constructor from an `Input`, hence no line.
 */
#include "sound2/data/DSPEffects.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(sound2::DSPEffect);
DATACOMPILE_REGISTER(sound2::DSPEffectDelay);
DATACOMPILE_REGISTER(sound2::DSPEffectCompressor);
DATACOMPILE_REGISTER(sound2::DSPEffectExpander);
DATACOMPILE_REGISTER(sound2::DSPEffectParametricEQ);
DATACOMPILE_REGISTER(sound2::DSPEffectPeakLimiter);
DATACOMPILE_REGISTER(sound2::DSPEffectRoomReverb);
DATACOMPILE_REGISTER(sound2::DSPEffectReverbLite);
DATACOMPILE_REGISTER(sound2::DSPEffectNativeReverb);
DATACOMPILE_REGISTER(sound2::DSPEffectNativeReverbXAudio);
DATACOMPILE_REGISTER(sound2::DSPEffectNativeReverbXAudio::XAudio2ReverbParams);
DATACOMPILE_REGISTER(sound2::DSPEffectNativeReverbMSStream);
DATACOMPILE_REGISTER(sound2::DSPEffectNativeReverbMSStream::PS3ReverbParams);
