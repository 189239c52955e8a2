/*
 * Finds events in the installed project and works out what an action's packed fields mean: its
 * kind, its random delay and fade, and its place in the running order. Instances are sorted latest
 * first into lists that are consumed from the back, and `runsBefore` settles the order between
 * instances from different sources.
 */
#include "sound2/data/SoundEvent.h"

#include "datacompile/AutoRegister.h"
#include "math/RandGen.h"
#include "sound2/data/SoundProject.h"
#include "str/CString.h"

#include <tuple>

DATACOMPILE_REGISTER(sound2::SoundEvent);

namespace sound2 {

SoundEvent const* SoundEvent::findById(unsigned id) {
    SoundProject const* const project = SoundProject::current();
    return project && id < project->events.size() ? &project->events[id] : nullptr;
}

SoundEvent const* SoundEvent::findByName(char const* name) {
    SoundProject const* const project = SoundProject::current();
    if (!project) {
        return nullptr;
    }
    // This must be the order that the table is sorted in, with capitals as small letters, or the
    // binary search misses names that are there.
    auto const isBefore = [](char const* a, char const* b) { return str::compareI(a, b) < 0; };
    SoundEvent const* const found =
        std::ranges::lower_bound(project->events, name, isBefore, &SoundEvent::name);
    return found != project->events.end() && str::equalsI(found->name, name) ? found : nullptr;
}

bool Action::Instance::runsBefore(Instance const& other) const {
    // The unsigned difference wraps and its sign gives the order, as long as the times are less
    // than 2^31 apart. With due times 5 and 0xFFFFFFF0 it is 21, so the one at 5, from after the
    // wrap, runs later.
    auto const time = static_cast<int32_t>(dueTime - other.dueTime);
    return time != 0 ? time < 0
                     : std::tie(timestamp, nodeId, actionId) <
                           std::tie(other.timestamp, other.nodeId, other.actionId);
}

bool Action::Instance::byNodeIDAndTimestampAndActionIDLatestFirst(Instance const& a, Instance const& b) {
    return std::tie(a.nodeId, a.timestamp, a.actionId) > std::tie(b.nodeId, b.timestamp, b.actionId);
}

char const* Action::kindName() const {
    // clang-format off
    constexpr char const* names[] = {
        "Play", "Break",
        "Stop", "Stop All", "Stop All Except",
        "Pause", "Pause All", "Pause All Except",
        "Resume", "Resume All", "Resume All Except",
        "Mute", "UnMute", "UnMute All", "UnMute All Except",
        "Set Volume", "Reset Volume", "Reset Volume All", "Reset Volume All Except",
        "Set LFE Volume", "Reset LFE Volume", "Reset LFE Volume All", "Reset LFE Volume All Except",
        "Set Pitch", "Reset Pitch", "Reset Pitch All", "Reset Pitch All Except",
        "Set LPF", "Reset LPF", "Reset LPF All", "Reset LPF All Except",
        "Set State", "Enable State", "Disable State", "Set Switch",
        "Enable Bypass", "Disable Bypass",
        "Reset Bypass Effect", "Reset Bypass Effect All", "Reset Bypass Effect All Except",
        "Trigger",
        "Invalid",
    };
    // clang-format on
    static_assert(std::size(names) == Invalid + 1);
    // The six bits of a kind reach 63, so values from 42 up are clamped to the last name.
    return names[std::min(kind(), Invalid)];
}

bool Action::sparesItsTarget() const {
    constexpr Kind exceptKinds[] = {StopAllExcept,       PauseAllExcept,       ResumeAllExcept,
                                    UnMuteAllExcept,     ResetVolumeAllExcept, ResetLfeVolumeAllExcept,
                                    ResetPitchAllExcept, ResetLpfAllExcept,    ResetBypassEffectAllExcept};
    return std::ranges::count(exceptKinds, kind()) != 0;
}

bool Action::isResume() const {
    return kindByte == Resume || kindByte == (ResumeAll | noTargetBit) ||
           kindByte == (ResumeAllExcept | exceptBit);
}

uint32_t Action::drawDelay() const {
    constexpr uint32_t rangeUnit = 10;
    // Equal bounds of 50 give 50 ms, while bounds of 5 and 20 draw between 50 and 200 ms. Each
    // call may draw anew, so a caller must keep the result.
    return delayMin == delayMax
               ? delayMin
               : math::RandGen::getGlobal().getUInt32InRange(rangeUnit * delayMin, rangeUnit * delayMax);
}

Fade Action::drawFade() const {
    return {fadeMin == fadeMax ? fadeMin : math::RandGen::getGlobal().getUInt32InRange(fadeMin, fadeMax),
            shape()};
}

} // namespace sound2
