#pragma once

#include "cstl/Singleton.h"
#include "game/model/Nodes.h"
#include "gmp/Handlers.h"
#include "mem/Owned.h"

namespace model {

namespace events {
class Dispatcher;
}

enum class ManagerRole { TreeOnly, WithEvents };

/// Owns the data model: its pool, its root and, in the role that has one, the game's event bus over the group
/// "events". Nodes can exist only while it does. It also carries out the kernel's "model" commands. UI thread
/// only.
class Manager final : public cstl::Singleton<Manager>, public gmp::HDL_CMD_MANAGER {
public:
    Manager(int poolSize, ManagerRole role);
    ~Manager() override;

    GroupNode* getRoot() const { return _root; }
    events::Dispatcher* getDispatcher() const { return _dispatcher.get(); }

    /// Replays a record file from the mount table onto the root.
    void loadAbsolute(char const* path);

    /// Records everything below `from`, with paths from the root, in a native file.
    void saveAbsoluteFrom(BaseNode* from, char const* path);

    ///     model addg|addb|addi|addf|addc PARENT [NAME]
    ///     model setb|seti|setf|setc PATH VALUE
    static gmp::CommandResult executeCommand(BaseNode* root, ovs::TOKEN_LIST const& tokens);

    static inline constinit mem::PoolPtr _mempool;

private:
    gmp::CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override;

    GroupNode* _root = nullptr;
    mem::Owned<events::Dispatcher> _dispatcher;
};

} // namespace model
