#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "sound2/FixedStore.h"
#include "sound2/data/SoundEvent.h"

#include <optional>

namespace sound2 {

/// The actions that wait at one node of one sound object, in pause groups.
///
/// Each group has a clock of its own, which stands while the group is paused. An action that is scheduled
/// while the newest group is paused opens a new one and counts down there, so every group but the newest is
/// paused. No group is empty.
class DelayedActions {
    struct Record : cstl::ExclusiveBidirectionalList<Record>::Item {
        explicit Record(Action::Instance const& instance) : instance(instance) {}

        /// Its due time is on its group's clock.
        Action::Instance instance;
    };

    struct PauseGroup : cstl::ExclusiveBidirectionalList<PauseGroup>::Item {
        /// The time that the group has spent paused or, while it is, the time at which its clock stands.
        uint32_t pauseClock = 0;
        uint32_t pauseDepth = 0;
        cstl::ExclusiveBidirectionalList<Record> records; ///< the first is due first
    };

public:
    /// The room that all nodes share for one sort of action.
    class Store {
    public:
        static constexpr uint32_t maxRecords = 1024;
        static constexpr uint32_t maxGroups = 512;

        /// `sort` names it in the log.
        Store(char const* sort, uint32_t recordLimit, uint32_t groupLimit)
            : _sort(sort), _recordLimit(recordLimit), _groupLimit(groupLimit) {}

    private:
        friend DelayedActions;

        bool _hasRecord() const { return maxRecords - _records.freeCount() < _recordLimit; }
        bool _hasGroup() const { return maxGroups - _groups.freeCount() < _groupLimit; }

        char const* _sort;
        uint32_t _recordLimit;
        uint32_t _groupLimit;
        FixedStore<Record, maxRecords> _records{"Delayed sound actions"};
        FixedStore<PauseGroup, maxGroups> _groups{"Sound pause groups"};
    };

    explicit DelayedActions(Store& store) : _store(store) {}
    ~DelayedActions();

    /// Without room the action is dropped.
    void schedule(Action::Instance instance, uint32_t delayMs, uint32_t now);

    /// The first action whose time has come, if there is one, with that time. `popDue` removes it.
    std::optional<Action::Instance> peekDue(uint32_t now) const;
    void popDue();

    void pauseTopGroup(uint32_t now);

    /// Lifts one level of the newest paused group, or all levels of all groups. Groups that run again become
    /// one.
    void resumePauseGroups(bool allLevels, uint32_t now);

private:
    bool _openGroup();
    static void _insert(PauseGroup& group, Record& record);
    static void _lift(PauseGroup& group, bool allLevels, uint32_t now);
    void _mergeTopGroupDown();
    void _removeTopGroup();

    Store& _store;
    cstl::ExclusiveBidirectionalList<PauseGroup> _groups;
};

} // namespace sound2
