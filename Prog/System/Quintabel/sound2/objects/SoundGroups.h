#pragma once

#include "sound2/core/SoundInstance.h"

namespace sound2 {

/// The voices that one node has started for one sound object, oldest first, in groups that are paused
/// together.
///
/// Pauses nest. A voice that starts while the others are paused opens a new group and plays, so every group
/// but the newest is paused. A group is a run of voices with the same group number, and ends with its last
/// voice.
class SoundGroups {
public:
    /// Stops the voices at once.
    ~SoundGroups();

    void addInstance(SoundInstance& voice);

    void pauseInstances(uint32_t durationMs);

    /// Lifts one level of the newest paused group, or all levels of all groups. Groups that play again become
    /// one.
    void resumeInstances(uint32_t durationMs, bool allLevels);

    // These four reach the voices of every group.

    /// A voice that doesn't belong to `node` or to a node below it is logged and left playing.
    void stopInstances(AudioNode const& node, Fade const& fade);
    void muteInstances(Fade const& fade);
    void unmuteInstances(Fade const& fade);
    void fadeInstancesBy(Property property, float delta, Fade const& fade);

    /// The frame of those voices that play or, with `evenIfPaused`, of all.
    void advance(uint32_t now, bool evenIfPaused);

private:
    cstl::SafeExclusiveBDList<SoundInstance, SoundGroups> _voices;
};

} // namespace sound2
