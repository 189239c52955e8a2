/*
 * Lays out the settings of each kind of bus effect as plain data over a common base, which holds
 * the kind and answers two virtual queries. An effect comes about in one of two ways: its default
 * constructor fills in every setting, while the one from an `Input` sets none and only records the
 * object. Base constructors run first, so an object is recorded once for each level, with its most
 * derived type last.
 */
#pragma once

#include "datacompile/Input.h"

#include <array>

// Descriptions of the effects in a bus's slots. Projects carry them, but OpenAL's plain mixer runs none. A
// default constructor gives the values that a new effect of its kind starts with.
namespace sound2 {

struct DSPEffect {
    // The 16-bit value is part of the image, from `Delay` as 0 to `NativeReverb` as 8. Inserting
    // or reordering entries would change the meaning of stored effects, so a new kind belongs at
    // the end.
    enum Kind : uint16_t {
        Delay,
        Compressor,
        Expander,
        MatrixReverb,
        ParametricEQ,
        PeakLimiter,
        RoomReverb,
        ReverbLite,
        NativeReverb,
    };

    explicit DSPEffect(Kind kind) : kind(kind) {}
    // Leaves `kind` alone, so that the value stored in the image stands. An initializer for it,
    // here or in the class, would overwrite that value.
    explicit DSPEffect(datacompile::Input& in) { in.record(this); }
    virtual ~DSPEffect() = default;

    /// In decibels: what the bus loses while the effect is bypassed.
    virtual float getOutputGain() const { return 0; }
    // False for `RoomReverb`, `ReverbLite` and the native reverbs. `MatrixReverb` doesn't override
    // it and so answers true.
    virtual bool kindFlag() const { return true; }

    Kind kind;
};

struct DSPEffectDelay final : DSPEffect {
    DSPEffectDelay() : DSPEffect(Delay), time(0.5f), flag(0), levels{50, 50}, outputGain(0) {}
    explicit DSPEffectDelay(datacompile::Input& in) : DSPEffect(in) { in.record(this); }
    float getOutputGain() const override { return outputGain; }

    float time;
    uint16_t flag;
    float levels[2];
    float outputGain;
};

/// The settings of the three effects that work on loudness.
struct Dynamics {
    float threshold;
    float ratio;
    float attack;
    float release;
    float outputGain;
    uint16_t flag;
};

struct DSPEffectCompressor final : DSPEffect {
    // The braces fill `Dynamics` by position: threshold -12, ratio 4, attack 0.01, release 0.1,
    // output gain 0, flag 1. A field added or moved in `Dynamics` shifts the values of all three
    // effects that use it.
    DSPEffectCompressor() : DSPEffect(Compressor), dynamics{-12, 4, 0.01f, 0.1f, 0, 1} {}
    explicit DSPEffectCompressor(datacompile::Input& in) : DSPEffect(in) { in.record(this); }

    Dynamics dynamics;
};

struct DSPEffectExpander final : DSPEffect {
    // Attack and release are the other way round than in the compressor: 0.1 and 0.01.
    DSPEffectExpander() : DSPEffect(Expander), dynamics{-30, 4, 0.1f, 0.01f, 0, 1} {}
    explicit DSPEffectExpander(datacompile::Input& in) : DSPEffect(in) { in.record(this); }

    Dynamics dynamics;
};

struct DSPEffectPeakLimiter final : DSPEffect {
    DSPEffectPeakLimiter() : DSPEffect(PeakLimiter), dynamics{-12, 10, 0.01f, 0.2f, 0, 1} {}
    explicit DSPEffectPeakLimiter(datacompile::Input& in) : DSPEffect(in) { in.record(this); }

    Dynamics dynamics;
};

/// No image can hold one.
struct DSPEffectMatrixReverb final : DSPEffect {
    DSPEffectMatrixReverb() : DSPEffect(MatrixReverb) {}
};

// Each index is one band across the five arrays: band 1 starts enabled, with type 6, gain 0,
// frequency 2000 and quality 5.
struct DSPEffectParametricEQ final : DSPEffect {
    DSPEffectParametricEQ()
        : DSPEffect(ParametricEQ),
          bandEnabled{1, 1, 1},
          bandType{4, 6, 5},
          bandGain{0, 0, 0},
          bandFrequency{120, 2000, 5000},
          bandQuality{5, 5, 5},
          outputGain(0) {}
    explicit DSPEffectParametricEQ(datacompile::Input& in) : DSPEffect(in) { in.record(this); }

    uint16_t bandEnabled[3];
    uint16_t bandType[3];
    float bandGain[3];
    float bandFrequency[3];
    float bandQuality[3];
    float outputGain;
};

struct DSPEffectRoomReverb final : DSPEffect {
    DECLARE_TYPE_ID(DSPEffectRoomReverb, 0xDA2279B1);

    DSPEffectRoomReverb()
        : DSPEffect(RoomReverb), room{0, 0.05f, 2, 1, -5, 0.02f, 8500}, outputGain(5), level(55) {}
    explicit DSPEffectRoomReverb(datacompile::Input& in) : DSPEffect(in) { in.record(this); }
    // A new effect of this kind answers 5, where the base would answer 0.
    float getOutputGain() const override { return outputGain; }
    bool kindFlag() const override { return false; }

    float room[7];
    float outputGain;
    float level;
};

struct DSPEffectReverbLite final : DSPEffect {
    DSPEffectReverbLite() : DSPEffect(ReverbLite), room{2.5f, 10000, 60}, outputGain(0) {}
    explicit DSPEffectReverbLite(datacompile::Input& in) : DSPEffect(in) { in.record(this); }
    float getOutputGain() const override { return outputGain; }
    bool kindFlag() const override { return false; }

    float room[3];
    float outputGain;
};

/// The base of the reverbs that other platforms' sound systems provide.
struct DSPEffectNativeReverb : DSPEffect {
    // Both derived reverbs pass through here and get the same `kind`, so `kind` alone can't tell
    // them apart; their registered types do.
    DSPEffectNativeReverb() : DSPEffect(NativeReverb) {}
    explicit DSPEffectNativeReverb(datacompile::Input& in) : DSPEffect(in) { in.record(this); }
    bool kindFlag() const override { return false; }
};

struct DSPEffectNativeReverbXAudio final : DSPEffectNativeReverb {
    // The 22 fields of 4 bytes make 88, which with the 8 bytes of the base gives the 96 of the
    // layout below. Fields must keep their order, both for the image and for the positional
    // defaults in the constructor.
    struct XAudio2ReverbParams {
        float WetDryMix;
        uint32_t ReflectionsDelay, ReverbDelay, RearDelay;
        uint32_t PositionLeft, PositionRight, PositionMatrixLeft, PositionMatrixRight;
        uint32_t EarlyDiffusion, LateDiffusion;
        uint32_t LowEQGain, LowEQCutoff, HighEQGain, HighEQCutoff;
        float RoomFilterFreq, RoomFilterMain, RoomFilterHF;
        float ReflectionsGain, ReverbGain, DecayTime, Density, RoomSize;
    };

    DSPEffectNativeReverbXAudio()
        : params{100, 5, 5, 5, 6, 6, 27, 27, 8, 8, 8, 4, 8, 4, 5000, 0, 0, 0, 0, 1, 100, 100} {}
    explicit DSPEffectNativeReverbXAudio(datacompile::Input& in) : DSPEffectNativeReverb(in) {
        in.record(this);
    }

    XAudio2ReverbParams params;
};

struct DSPEffectNativeReverbMSStream final : DSPEffectNativeReverb {
    // Eleven floats, the mode and four more floats are 64 bytes, so the whole effect takes 72.
    struct PS3ReverbParams {
        float Room, RoomHF, DecayTime, DecayHFRatio;
        float Reflections, ReflectionsDelay, Reverb, ReverbDelay;
        float Diffusion, Density, HFReference;
        uint32_t mode;
        float extras[4];
    };

    DSPEffectNativeReverbMSStream()
        : params{-1000,
                 -100,
                 1.49f,
                 0.83f,
                 -2602,
                 0.007f,
                 200,
                 0.011f,
                 100,
                 100,
                 5000,
                 2,
                 {100, 50, 20, -10000}} {}
    explicit DSPEffectNativeReverbMSStream(datacompile::Input& in) : DSPEffectNativeReverb(in) {
        in.record(this);
    }

    PS3ReverbParams params;
};

// The numbers hold for 4-byte pointers: the virtual table pointer comes first, then `kind` at 4.
// `kind` ends at 6, and the size is rounded up to 8.
IMAGE_LAYOUT(DSPEffect, 8, (kind, 4));
IMAGE_LAYOUT(DSPEffectDelay, 28, (time, 8), (outputGain, 24));
IMAGE_LAYOUT(DSPEffectCompressor, 32, (dynamics, 8));
IMAGE_LAYOUT(DSPEffectExpander, 32);
IMAGE_LAYOUT(DSPEffectPeakLimiter, 32);
// `bandEnabled` starts at 6, inside the padding at the end of the base, since 16-bit values fit
// there. `bandType` follows at 12 and ends at 18, and the floats start at the next multiple of 4,
// which is 20. A compiler that doesn't reuse a base's tail padding would place them differently.
IMAGE_LAYOUT(DSPEffectParametricEQ, 60, (bandEnabled, 6), (bandGain, 20));
IMAGE_LAYOUT(DSPEffectRoomReverb, 44, (outputGain, 36));
IMAGE_LAYOUT(DSPEffectReverbLite, 24);
IMAGE_LAYOUT(DSPEffectNativeReverb, 8);
IMAGE_LAYOUT(DSPEffectNativeReverbXAudio, 96, (params, 8));
IMAGE_LAYOUT(DSPEffectNativeReverbMSStream, 72, (params, 8));

} // namespace sound2
