/*
 * Checks how a tree of nodes links up, passes its transforms down and is copied and destroyed. The
 * fixture builds a small tree whose numbers make the path of a transform readable from one world
 * x. Local changes reach the world matrices at an update, so the tests alternate edits, updates
 * and reads.
 */
#include "gfx/SceneNode.h"

#include "datainstance/Instancing.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

using gfx::SceneNode;
using math::translationMatrix;
using testing::ElementsAre;

namespace {

std::vector<SceneNode*> childrenOf(SceneNode const& node) {
    std::vector<SceneNode*> children;
    for (SceneNode* child = node.getFirstChild(); child; child = child->getNextSibling()) {
        children.push_back(child);
    }
    return children;
}

float worldX(SceneNode const& node) {
    return node.getWorldMatrix().translation().x;
}

/// Twice the size at the root, with an arm at x = 1 and a leg at x = 2, and a hand at x = 10 on the arm.
class SceneNodes : public testing::Test {
protected:
    SceneNodes() {
        root.setLocalMatrix({{{2, 0, 0}, {0, 2, 0}, {0, 0, 2}, {0, 0, 0}}});
        arm.setLocalMatrix(translationMatrix({1, 0, 0}));
        leg.setLocalMatrix(translationMatrix({2, 0, 0}));
        hand.setLocalMatrix(translationMatrix({10, 0, 0}));
        arm.attachTo(root);
        leg.attachTo(root);
        hand.attachTo(arm);
        root.updateWorldMatrix();
    }

    // Declared before the nodes and so destroyed after them, which lets it catch what their
    // destructors log.
    support::LogCapture log;
    SceneNode hand, leg, arm, root;
};

TEST_F(SceneNodes, WorldMatricesFollowOnlyAtAnUpdateFromAnywhereInTheTree) {
    // The arm's 1 and the hand's 10 are doubled by the root: 2 * (1 + 10) = 22.
    EXPECT_EQ(worldX(hand), 22);
    hand.setLocalMatrix(translationMatrix({20, 0, 0}));
    EXPECT_EQ(worldX(hand), 22);
    root.updateWorldMatrix();
    EXPECT_EQ(worldX(hand), 42);

    root.setLocalMatrix(math::mIdentity);
    // An update that starts at the hand still takes in the root's change: without the doubling, 1
    // + 20 = 21.
    hand.updateWorldMatrix();
    EXPECT_EQ(worldX(hand), 21);

    // Editing in place doesn't mark the node as changed, so a plain update passes it over and the
    // forced one is needed to get 1 + 30 = 31.
    hand.editLocalMatrix().translation().x = 30;
    root.updateWorldMatrix();
    EXPECT_EQ(worldX(hand), 21);
    root.forceUpdateWorldMatrix();
    EXPECT_EQ(worldX(hand), 31);
}

TEST_F(SceneNodes, MoveBetweenParentsButNeverIntoThemselves) {
    EXPECT_FALSE(arm.attachTo(hand));
    EXPECT_FALSE(arm.attachTo(arm));
    EXPECT_THAT(childrenOf(root), ElementsAre(&arm, &leg));
    // Attaching to the same parent again moves the node to the end of the list.
    arm.attachTo(root);
    EXPECT_THAT(childrenOf(root), ElementsAre(&leg, &arm));

    arm.attachTo(leg);
    root.updateWorldMatrix();
    // The path is now root, leg, arm, hand: 2 * (2 + 1 + 10) = 26.
    EXPECT_EQ(worldX(hand), 26);
    arm.detach();
    arm.updateWorldMatrix();
    EXPECT_EQ(worldX(hand), 11);
    EXPECT_THAT(childrenOf(leg), ElementsAre());
}

TEST_F(SceneNodes, OneThatIsDestroyedLeavesItsChildrenInTheirPlaces) {
    {
        SceneNode between;
        between.attachTo(leg);
        hand.attachTo(between);
        root.updateWorldMatrix();
    }
    hand.updateWorldMatrix();
    // The hand has lost its parent, yet an update keeps it at 2 * (2 + 10) = 24, so its old world
    // place has become its local one.
    EXPECT_EQ(worldX(hand), 24);
    EXPECT_TRUE(log.contains("destructing node is not detached "));
    EXPECT_EQ(leg.getFirstChild(), nullptr);
    EXPECT_EQ(hand.getParent(), nullptr);
}

TEST_F(SceneNodes, ACopyHasTheSameShapeWhicheverNodeCameFirst) {
    support::PoolBalance balance;
    SceneNode* legCopy = nullptr;
    SceneNode* rootCopy = nullptr;
    {
        // Both copies share one translator, which remembers what it has copied. So the root's copy
        // takes the existing copy of the leg as its child and doesn't make a second.
        datainstance::PointerTranslator pass;
        legCopy = datainstance::cloneRef(&leg, pass);
        rootCopy = datainstance::cloneRef(&root, pass);
    }
    ASSERT_THAT(childrenOf(*rootCopy), ElementsAre(testing::Ne(&arm), legCopy));
    rootCopy->setLocalMatrix(math::mIdentity);
    rootCopy->updateWorldMatrix();
    EXPECT_EQ(worldX(*rootCopy->getFirstChild()->getFirstChild()), 11);
    EXPECT_EQ(worldX(hand), 22);

    // What a script has hung on the copy isn't the copy's to free.
    hand.attachTo(*legCopy);
    rootCopy->attachTo(leg);
    leg.updateWorldMatrix();
    float const placeOfHand = worldX(hand);
    cstl::WeakPtr<SceneNode> const handle = legCopy;
    datainstance::destroy(rootCopy);
    EXPECT_FALSE(handle);
    EXPECT_EQ(hand.getParent(), nullptr);
    hand.updateWorldMatrix();
    EXPECT_EQ(worldX(hand), placeOfHand);
    EXPECT_EQ(leg.getFirstChild(), nullptr);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    EXPECT_THAT(log.texts(), testing::IsEmpty());
}

} // namespace
