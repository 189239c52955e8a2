#include "game/model/NodeSync.h"

#include "game/model/NodeSupp.h"
#include "game/model/NodeTypesManager.h"
#include "ovs/Log.h"

#include <algorithm>

namespace model {
namespace {

using Applying = SyncObserver::Applying;

constexpr char const* syncChannel = "model::NodeSync";

/// Holds every value but a long text.
constexpr size_t smallValueSize = 256;

} // namespace

void SyncObserver::onEvent(BaseNode* subject, EventCode code) {
    if (code == Event_OnChange && !_takeEcho(subject, Applying::Value)) {
        _sync.rpc_signal_Change(NodeSupp::getPath(subject));
        _sync._sendValue(*subject);
    } else if (code == Event_OnSubAdd && !_takeEcho(subject, Applying::Addition)) {
        _sync._sendAddition(*subject);
    } else if (code == Event_OnSubDelete && !_takeEcho(subject, Applying::Deletion)) {
        _sync.rpc_signal_Delete(NodeSupp::getPath(subject));
    }
}

bool SyncObserver::_takeEcho(BaseNode* subject, Applying call) {
    bool const isEcho = applying == call && subject == _sync._selected.get();
    if (isEcho) {
        applying = Applying::Nothing;
    }
    return isEcho;
}

NodeSync::NodeSync(BaseNode* root, net::rpc::Group* group, Role role) : _role(role), _root(root) {
    if (role == Role::Client) {
        _collectUnnamed(*root);
    }
    _observer.attach(root, true);
    attach(group);
}

void NodeSync::_collectUnnamed(BaseNode& parent) {
    for (uint32_t index = 0; BaseNode* const node = parent.getSub(index); ++index) {
        if (!node->getName()) {
            _unnamed.emplace_back(node);
        }
        _collectUnnamed(*node);
    }
}

void NodeSync::sendTree(BaseNode* from) {
    if (from) {
        _sendAddition(*from);
    }
    BaseNode const* const parent = from ? from : _root.get();
    for (uint32_t index = 0; parent && index < parent->getSubsCount(); ++index) {
        sendTree(parent->getSub(index));
    }
}

void NodeSync::_sendAddition(BaseNode const& node) {
    rpc_signal_AddSub(NodeSupp::getPath(node.getParent()), node.getName(), node.getInstanceRtti());
    _sendValue(node);
}

void NodeSync::_sendValue(BaseNode const& node) {
    net::rpc::StackBuffer<smallValueSize> small;
    if (!_sendValueThrough(node, small) && !_sendValueThrough(node, net::rpc::ManagerBuffer::buffer)) {
        OVS_LOG_ERROR(syncChannel) << "Rpc sync failed to send node: value is too long: "
                                   << NodeSupp::getPath(&node);
    }
}

bool NodeSync::_sendValueThrough(BaseNode const& node, net::rpc::Buffer& buffer) {
    std::span<std::byte> const memory = buffer.acquire();
    auto value = net::rpc::StreamBoth::writer(memory);
    if (node.writeValue(value) && value.ok()) {
        rpc_signal_Value(value);
    }
    buffer.release(memory);
    return value.ok();
}

BaseNode* NodeSync::_findExisting(BaseNode& parent, char const* name, rtti::TypeId type) {
    if (name) {
        return parent.lookup(name);
    }
    auto const known = std::ranges::find_if(_unnamed, [&](cstl::WeakPtr<BaseNode> const& node) {
        return node && node->getParent() == &parent && node->getInstanceRtti() == type;
    });
    if (known == _unnamed.end()) {
        return nullptr;
    }
    BaseNode* const node = known->get();
    _unnamed.erase(known);
    return node;
}

void NodeSync::signal_AddSub(char const* parentPath, char const* name, rtti::TypeId type) {
    _selected = nullptr;
    BaseNode* const parent = NodeSupp::findOneOrError(_root.get(), parentPath);
    if (!parent) {
        OVS_LOG_ERROR(syncChannel) << "Rpc sync failed to add node: no such parent: " << parentPath;
        return;
    }

    BaseNode* const existing = _findExisting(*parent, name, type);
    if (!existing) {
        _selected = NodeTypesManager::instance().createNode(name, type);
        _observer.applying = Applying::Addition;
        parent->addSubOrDestroy(_selected.get());
        _observer.applying = Applying::Nothing;
    } else if (existing->getInstanceRtti() == type) {
        _selected = existing;
    } else {
        OVS_LOG_ERROR(syncChannel) << "Rpc sync failed to add node: parent: " << parentPath
                                   << ", already has child: " << name << ", but it has other rtti: 0x"
                                   << asAddress(existing->getInstanceRtti()) << "(has) != 0x"
                                   << asAddress(type) << "(new)";
    }
}

void NodeSync::signal_Change(char const* path) {
    _selected = NodeSupp::findOneOrError(_root.get(), path);
    if (!_selected) {
        OVS_LOG_ERROR(syncChannel) << "Rpc sync failed to change node: no such node: " << path;
    }
}

void NodeSync::signal_Delete(char const* path) {
    _selected = NodeSupp::findOneOrError(_root.get(), path);
    if (!_selected) {
        OVS_LOG_ERROR(syncChannel) << "Rpc sync failed to delete node: no such node: " << path;
    } else if (_selected.get() != _root.get()) {
        _observer.applying = Applying::Deletion;
        _selected->destroy();
        _observer.applying = Applying::Nothing;
    }
    _selected = nullptr;
}

void NodeSync::signal_Value(net::rpc::StreamBoth& value) {
    if (_selected) {
        _observer.applying = _role == Role::Server ? Applying::Nothing : Applying::Value;
        _selected->readValue(value);
        _observer.applying = Applying::Nothing;
    }
    _selected = nullptr;
}

} // namespace model
