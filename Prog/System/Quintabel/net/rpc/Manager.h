#pragma once

#include "crt/Component.h"
#include "mem/PoolArray.h"
#include "thread/CriticalSection.h"

#include <cstdint>

namespace net::rpc {

class Group;

struct ManagerConfiguration {
    uint32_t maxGroups = 16;
    /// No call can be larger than this.
    uint32_t callBufferSize = 16384;
};

/// Knows groups by name and keeps the shared call buffer. Any thread may use it.
/// Whoever names a group holds a `crt::ComponentUse<Manager>`; posting calls works without one.
class Manager : public crt::ConfigurableComponent<Manager, ManagerConfiguration> {
public:
    static constexpr char const* componentName = "Manager";
    static constexpr size_t maxNameLength = 63;

    static ManagerConfiguration const& getConfiguration() { return configuration(); }

    /// The group stays its owner's. False, with an error in the log, when the name is too long or the table
    /// full.
    bool registerGroup(char const* name, Group* group);

    /// Both give the first group of exactly that name, or null.
    Group* unregisterGroup(char const* name);
    Group* findGroup(char const* name) const;

    /// Gives the calling thread a call buffer of its own, which it must release before it ends.
    void allocThreadBuffer();
    void releaseThreadBuffer();

private:
    friend Component;

    struct Row {
        char name[maxNameLength + 1] = {};
        Group* group = nullptr;
    };

    explicit Manager(crt::InitStatus& status);
    ~Manager();

    /// `_count` when there is no such row.
    size_t _findRow(char const* name) const;

    mutable thread::CriticalSection _lock;
    mem::PoolArray<Row> _rows;
    size_t _count = 0;
};

} // namespace net::rpc
