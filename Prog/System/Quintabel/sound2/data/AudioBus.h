#pragma once

#include "sound2/data/GameParameter.h"

namespace sound2 {

/// A mixing bus, as the project describes it; see AudioBusInstance.
struct AudioBus {
    static constexpr uint32_t effectSlotCount = 4;
    static constexpr uint16_t noEffect = 0xFFFF;

    struct DefaultSettings {
        float unusedBefore[4];
        float volumeDb;
        float unusedAfter;
    };

    /// Stored, but no bus follows a game parameter.
    struct CurvesBlock : MultiRange<uint16_t, uint8_t, 12> {};

    explicit AudioBus(datacompile::Input& in) : path(in) { in.record(this); }

    NodePathNode path;
    DefaultSettings defaults;
    uint16_t reserved0;
    uint16_t busIndex;
    uint32_t reserved1[2];
    std::array<uint16_t, effectSlotCount> effects; ///< indices into the project's effects
    uint32_t reserved2;
};

IMAGE_LAYOUT(AudioBus, 56, (defaults.volumeDb, 24), (busIndex, 34), (effects, 44));
IMAGE_LAYOUT(AudioBus::DefaultSettings, 24);
IMAGE_LAYOUT(AudioBus::CurvesBlock, 14);

} // namespace sound2
