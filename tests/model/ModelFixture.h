/*
 * Gives each model test a fresh manager with an empty tree, together with shortcuts to add nodes
 * and to look them up by path. Two helper templates turn a function into an observer and a node
 * class into a factory.
 */
#pragma once

#include "game/model/Manager.h"
#include "game/model/NodeSupp.h"
#include "game/model/NodeTypesManager.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

#include <functional>

namespace model {

/// A manager whose tree starts with nothing but its root.
class ModelFixture : public testing::Test {
protected:
    template <class Node = GroupNode>
    Node* add(char const* parentPath, char const* name) {
        return getOrCreateSub<Node>(at(parentPath), name);
    }

    BaseNode* at(char const* path) { return NodeSupp::findAny(root, path); }

    // The order of these members matters: the log and the handler collections are built before the
    // manager and outlive it, and `root` is read from the finished manager.
    support::LogCapture log;
    gmp::HandlerCollections collections;
    cstl::ScopedSingleton<Manager> manager{1 << 20, ManagerRole::TreeOnly};
    BaseNode* root = manager->getRoot();
};

/// Calls a function; `Base` is Observer or MultiObserver.
template <class Base = Observer>
struct Reaction final : Base {
    explicit Reaction(std::function<void(BaseNode*, EventCode)> react) : react(std::move(react)) {}
    void onEvent(BaseNode* subject, EventCode code) override { react(subject, code); }

    std::function<void(BaseNode*, EventCode)> react;
};

template <class Node>
struct Factory final : NodeTypeFactory {
    Factory() : NodeTypeFactory(rtti::typeId<Node>) {}
    BaseNode* create(char const* name) override { return model::create<Node>(name); }
};

} // namespace model
