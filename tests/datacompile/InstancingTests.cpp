/*
 * Copies and destroys object graphs whose nodes can be shared or form cycles. A translator carried
 * through one pass maps each object to its counterpart, so that a second link to it finds the copy
 * instead of making another.
 */
#include "datainstance/Instancing.h"
#include "ovs/Log.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gtest/gtest.h>

namespace {

using datainstance::PointerTranslator;

struct Node {
    Node() = default;

    Node(Node const& source, PointerTranslator& translator)
        : left(cloneRef(source.left, translator)), right(cloneRef(source.right, translator)) {}

    virtual ~Node() = default;
    // A derived class needs its own override, since copy builds the static type of *this; without
    // one a Leaf would become a Node.
    virtual Node* clone(PointerTranslator& translator) const { return copy(*this, translator); }

    // Shared members are met more than once; the translator keeps a second visit from freeing them
    // again.
    void destroyMembers(PointerTranslator& translator) {
        destroyRef(left, translator);
        destroyRef(right, translator);
    }

    Node* left = nullptr;
    Node* right = nullptr;
};

struct Leaf : Node {
    using Node::Node;

    Node* clone(PointerTranslator& translator) const override { return copy(*this, translator); }
};

TEST(Instancing, KeepsSharedAndCyclicStructureAndFreesEachCopyOnce) {
    Node root;
    Node middle;
    Leaf shared;
    root.left = &middle;
    root.right = middle.right = &shared;
    middle.left = &root;

    support::PoolBalance const balance;
    Node* copy = datainstance::clone(&root);
    // Four links lead to three objects, hence three blocks.
    EXPECT_EQ(balance.liveBlocks(), 3u);
    EXPECT_EQ(copy->left->left, copy);
    EXPECT_EQ(copy->left->right, copy->right);
    EXPECT_TRUE(copy->right != &shared && dynamic_cast<Leaf*>(copy->right));
    datainstance::destroy(copy);
    EXPECT_EQ(copy, nullptr);
    EXPECT_EQ(balance.liveBlocks(), 0u);
}

TEST(PointerTranslator, HoldsALimitedNumberOfPairsForOnePass) {
    // One pair too many: the last is dropped with a single message, while those before it stay
    // usable.
    std::vector<char> objects(PointerTranslator::maxEntries + 1);
    support::LogCapture log;
    {
        PointerTranslator translator;
        for (char& object : objects) {
            translator.addEntry(&object, &object);
        }
        EXPECT_EQ(translator.find(&objects.end()[-2]), &objects.end()[-2]);
        EXPECT_EQ(translator.find(&objects.back()), nullptr);
    }
    EXPECT_EQ(log.count("items vector is full"), 1u);
    EXPECT_EQ(PointerTranslator().find(&objects.front()), nullptr);
}

} // namespace
