#pragma once

#include "game/model/BaseNode.h"
#include "game/model/MultiObserver.h"
#include "net/rpc/Addressable.h"

#include <list>

namespace model {

class NodeSync;

/// Turns the changes of a subtree into its `NodeSync`'s calls.
class SyncObserver final : public MultiObserver {
public:
    /// The arriving call that is being applied to the selected node, and so must not be sent back.
    enum class Applying { Nothing, Addition, Value, Deletion };

    explicit SyncObserver(NodeSync& sync) : _sync(sync) {}

    void onEvent(BaseNode* subject, EventCode code) override;

    Applying applying = Applying::Nothing;

private:
    /// True once for each arriving call. What a local observer makes of the change is our own.
    bool _takeEcho(BaseNode* subject, Applying call);

    NodeSync& _sync;
};

/// Mirrors a subtree through a call group, both ways: local changes become calls, and arriving calls are
/// applied without being echoed. The group decides whether they go over a link or into a file. UI thread
/// only.
class NodeSync final : public net::rpc::Addressable<NodeSync> {
public:
    enum class Role {
        Recorder,
        /// Also sends back each value that it applies. So both ends agree after they have set one at the same
        /// time.
        Server,
        /// Is sent the server's tree, of which it may have a copy from an earlier connection.
        Client,
    };

    NodeSync(BaseNode* root, net::rpc::Group* group, Role role = Role::Recorder);

    /// Sends the calls that rebuild `from` with its subtree or, for null, everything below the root.
    void sendTree(BaseNode* from);

private:
    friend SyncObserver;

    void _collectUnnamed(BaseNode& parent);

    /// The node that an addition stands for, if it is there already.
    BaseNode* _findExisting(BaseNode& parent, char const* name, rtti::TypeId type);

    void _sendAddition(BaseNode const& node);
    void _sendValue(BaseNode const& node);
    bool _sendValueThrough(BaseNode const& node, net::rpc::Buffer& buffer);

    /// Selects the child, after creating it if it is new and its kind has a factory.
    void signal_AddSub(char const* parentPath, char const* name, rtti::TypeId type);
    /// Selects the node.
    void signal_Change(char const* path);
    void signal_Delete(char const* path);
    /// Sets the selected node's value, and ends the selection.
    void signal_Value(net::rpc::StreamBoth& value);

    Role const _role;
    cstl::WeakPtr<BaseNode> _root;
    cstl::WeakPtr<BaseNode> _selected;
    /// A client's nodes without a name that the server has not spoken of yet, in the order of the tree.
    std::list<cstl::WeakPtr<BaseNode>> _unnamed;
    SyncObserver _observer{*this};

    RPC_METHOD(signal_AddSub);
    RPC_METHOD(signal_Change);
    RPC_METHOD(signal_Delete);
    RPC_METHOD(signal_Value);
};

} // namespace model
