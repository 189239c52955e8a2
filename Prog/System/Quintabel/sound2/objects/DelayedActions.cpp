/*
 * Keeps the actions that wait at a node and gives them back in the order they fall due, leaving
 * pauses out of the countdown. Due times are stored on the group's clock, which shows the current
 * time minus `pauseClock` while the group runs. `schedule` converts to that clock and `peekDue`
 * back from it. The caller peeks first and then pops.
 */
#include "sound2/objects/DelayedActions.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"

namespace sound2 {
namespace {

constexpr uint32_t suspiciousGroupCount = 6;
constexpr uint32_t maxGroupsOfANode = 255;

} // namespace

DelayedActions::~DelayedActions() {
    while (!_groups.empty()) {
        popDue();
    }
}

void DelayedActions::schedule(Action::Instance instance, uint32_t delayMs, uint32_t now) {
    bool const hasRunningGroup = !_groups.empty() && _groups.last()->pauseDepth == 0;
    // Room for the record is checked before a group is opened, so that no group is left empty;
    // `peekDue` reads the first record without a test.
    if (_store._hasRecord() && (hasRunningGroup || _openGroup())) {
        PauseGroup& group = *_groups.last();
        instance.dueTime = now + delayMs - group.pauseClock;
        _insert(group, *_store._records.create(instance));
    }
}

bool DelayedActions::_openGroup() {
    if (_groups.size() == maxGroupsOfANode || !_store._hasGroup()) {
        OVS_LOG_ERROR(engineChannel) << "Pause groups overflow (" << _store._sort << " actions).";
        return false;
    }
    _groups.push_back(*_store._groups.create());
    if (_groups.size() >= suspiciousGroupCount) {
        OVS_LOG_WARNING(engineChannel) << "Suspiciously many pause groups (" << _groups.size()
                                       << ") for sound object (" << _store._sort << " actions).";
    }
    return true;
}

// From the back, since a new action is usually due last.
void DelayedActions::_insert(PauseGroup& group, Record& record) {
    // Stays null when the record belongs last. A record that ties with another goes behind it.
    Record* following = nullptr;
    for (Record* other = group.records.last(); other && record.instance.runsBefore(other->instance);
         other = group.records.previous(*other)) {
        following = other;
    }
    group.records.insertBefore(following, record);
}

std::optional<Action::Instance> DelayedActions::peekDue(uint32_t now) const {
    PauseGroup const* const group = _groups.last();
    if (!group || group->pauseDepth != 0) {
        return {};
    }
    Action::Instance first = group->records.first()->instance;
    first.dueTime += group->pauseClock;
    bool const isDue = static_cast<int32_t>(now - first.dueTime) >= 0;
    return isDue ? std::optional(first) : std::nullopt;
}

void DelayedActions::popDue() {
    PauseGroup& group = *_groups.last();
    _store._records.destroy(group.records.pop_front());
    if (group.records.empty()) {
        _removeTopGroup();
    }
}

void DelayedActions::pauseTopGroup(uint32_t now) {
    if (PauseGroup* const group = _groups.last(); group && group->pauseDepth++ == 0) {
        // Only the first level stops the clock. A group with `pauseClock` 0 that is paused at 1200
        // and resumed at 2000 ends with 2000 - 1200 = 800, so an action due at 1500 now comes at
        // 2300.
        group->pauseClock = now - group->pauseClock;
    }
}

void DelayedActions::resumePauseGroups(bool allLevels, uint32_t now) {
    for (PauseGroup* group = _groups.last(); group; group = _groups.previous(*group)) {
        if (group->pauseDepth != 0) {
            _lift(*group, allLevels, now);
            if (!allLevels) {
                break;
            }
        }
    }
    // Groups are lifted from the newest down, so when the one below runs, the top one does too, as
    // merging needs.
    while (_groups.size() > 1 && _groups.previous(*_groups.last())->pauseDepth == 0) {
        _mergeTopGroupDown();
    }
}

void DelayedActions::_lift(PauseGroup& group, bool allLevels, uint32_t now) {
    group.pauseDepth = allLevels ? 0 : group.pauseDepth - 1;
    if (group.pauseDepth == 0) {
        group.pauseClock = now - group.pauseClock;
    }
}

void DelayedActions::_mergeTopGroupDown() {
    PauseGroup& top = *_groups.last();
    PauseGroup& below = *_groups.previous(top);
    while (Record* const record = top.records.pop_front()) {
        // Moves the time onto the lower clock: with `pauseClock` 0 above and 800 below, 3000
        // becomes 2200, which `peekDue` turns back into 3000.
        record->instance.dueTime += top.pauseClock - below.pauseClock;
        _insert(below, *record);
    }
    _removeTopGroup();
}

void DelayedActions::_removeTopGroup() {
    PauseGroup* const top = _groups.last();
    _groups.erase(*top);
    _store._groups.destroy(top);
}

} // namespace sound2
