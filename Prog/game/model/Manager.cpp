/*
 * Sets up and tears down the model's pool, root and dispatcher, and moves trees to and from record
 * files. The pool comes first and goes last, because the nodes and the dispatcher live in it. If
 * the root cannot be created, the manager stays without a tree and a dispatcher.
 */
#include "game/model/Manager.h"

#include "game/model/NodeSync.h"
#include "game/model/RemoteSyncClient.h"
#include "game/model/RemoteSyncServer.h"
#include "game/model/events/Dispatcher.h"
#include "mem/CreatePool.h"
#include "net/records/LoadGroup.h"
#include "net/records/SaveGroup.h"
#include "ovs/Log.h"

namespace model {
namespace {

constexpr int commandPriority = 500;

} // namespace

mem::PoolPtr const& pool() {
    return Manager::_mempool;
}

Manager::Manager(int poolSize, ManagerRole role) : HDL_CMD_MANAGER(commandPriority) {
    mem::createBufferPool(_mempool, "gamelib-model-Manager", poolSize, mem::defaultPool(),
                          /*threadSafe=*/false);
    _root = create<GroupNode>("root");
    if (!_root) {
        return;
    }
    _root->_isRoot = true;
    if (role == ManagerRole::WithEvents) {
        _dispatcher = mem::makeOwned<events::Dispatcher>(pool(), getOrCreateSub<GroupNode>(_root, "events"));
    }
}

Manager::~Manager() {
    RemoteSyncClient::destroyInstance();
    RemoteSyncServer::destroyInstance();
    _dispatcher = {};
    if (_root) {
        // `destroy` ignores a node marked as root and does not send this event for a node without
        // a parent, so the event is sent here and the mark removed first.
        _root->notify(_root, Event_OnDelete);
        _root->_isRoot = false;
        // `_root` is already null while the tree goes down, so an observer that calls `getRoot`
        // then gets null.
        std::exchange(_root, nullptr)->destroy();
    }
    _mempool.reset();
}

void Manager::loadAbsolute(char const* path) {
    OVS_LOG_REPORT(logChannel) << "Manager::loadAbsolute(): " << path;
    fs::async::FileHandle file = path ? fs::async::FileHandle(path) : fs::async::FileHandle();
    if (!file) {
        OVS_LOG_ERROR(logChannel) << "Manager::loadAbsolute() failed for: " << path;
        return;
    }
    net::rpc::groups::LoadGroup group(std::move(file));
    // Joins the root to the group, and so has to exist before `replay` runs.
    NodeSync sync(_root, &group);
    group.replay();
}

void Manager::saveAbsoluteFrom(BaseNode* from, char const* path) {
    OVS_LOG_REPORT(logChannel) << "Manager::saveAbsoluteFrom(): " << path;
    net::rpc::groups::SaveGroup group(path);
    NodeSync(from, &group).sendTree(nullptr);
    if (!group.close()) {
        OVS_LOG_ERROR(logChannel) << "Manager::saveAbsoluteFrom() failed for: " << path;
    }
}

} // namespace model
