/*
 * Checks the model tree itself: adding and deleting nodes, telling observers, finding nodes by
 * path, and the text commands. Most tests build a small tree through the fixture, attach observers
 * that write each event into one shared list, and compare that list in order. Others change the
 * tree from within a callback, which the tree has to survive. Observers and search handlers are
 * called in the middle of an operation, so what they do takes effect before that operation
 * returns.
 */
#include "game/model/MultiObserver.h"
#include "tests/model/ModelFixture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"

#include <deque>
#include <random>

namespace model {
namespace {

using testing::ElementsAre;

class Tree : public ModelFixture {
protected:
    /// Writes lines such as "SubAdd b" into `heard`.
    auto recorder() {
        // The event code is the index into this table, so the names must stand in the order of the
        // codes. The function keeps a pointer to the test and must not outlive it.
        return [this](BaseNode* subject, EventCode code) {
            constexpr char const* names[] = {"Add ",    "Change ",    "Delete ",
                                             "SubAdd ", "SubChange ", "SubDelete "};
            heard.push_back(names[code] + std::string(subject->getName()));
        };
    }

    // Collects the paths in the order the search finds them and never stops it early, so a node
    // found twice would show up twice.
    std::vector<std::string> matches(std::string const& path) {
        struct : FindHandler {
            FoundNodeCommand foundNode(BaseNode* node) override {
                paths.emplace_back(NodeSupp::getPath(node));
                return FoundNodeCommand_Continue;
            }
            std::vector<std::string> paths;
        } collector;
        NodeSupp::find(root, path.c_str(), &collector);
        return collector.paths;
    }

    std::vector<std::string> heard;
};

TEST_F(Tree, RefusedChangesLeaveEverythingAsItWas) {
    BaseNode* const a = add("", "a");
    BaseNode* const b = add("a", "b");
    // Has the same name as an existing child of the root, which is why the root's index refuses
    // it.
    BaseNode* const loose = create<GroupNode>("a");
    BaseNode* const looseChild = getOrCreateSub<GroupNode>(loose, "c");

    EXPECT_FALSE(root->addSub(loose));
    EXPECT_TRUE(log.contains("Failed to index named node: a. Map violation"));
    EXPECT_FALSE(root->addSub(b));
    // A node may not go below itself, neither directly, nor through its own child, nor with the
    // root as the child.
    EXPECT_FALSE(loose->addSub(loose));
    EXPECT_FALSE(looseChild->addSub(loose));
    EXPECT_FALSE(loose->addSub(root));
    // `b` is a grandchild, and only direct children can be deleted this way.
    EXPECT_FALSE(root->delSub(b));
    EXPECT_EQ(add<IntNode>("", "a"), nullptr);
    root->destroy();
    // The refused node still belongs to the test, which has to destroy it. The same call on the
    // root, just above, has no effect.
    loose->destroy();

    EXPECT_EQ(root->getSubsCount(), 1u);
    EXPECT_EQ(root->lookup("a"), a);
    EXPECT_EQ(at("a.b"), b);
}

TEST_F(Tree, DeletionGoesBottomUpAndRenumbersTheRest) {
    for (char const* name : {"first", "a", "last"}) {
        add("", name);
    }
    add("a", "x");
    add("a", "y");
    Reaction<MultiObserver> watcher(recorder());
    watcher.attach(root, true);

    EXPECT_TRUE(root->delSub(at("a")));
    // Children go from last to first, and before their parent. For each node the parent's
    // observers hear of it before its own do.
    EXPECT_THAT(heard,
                ElementsAre("SubDelete y", "Delete y", "SubDelete x", "Delete x", "SubDelete a", "Delete a"));
    // "last" moves from index 2 to 1, which leaves index 2 empty.
    EXPECT_EQ(at("last")->getSubIndex(), 1u);
    EXPECT_EQ(root->getSub(2), nullptr);
    EXPECT_EQ(at("a"), nullptr);
}

TEST_F(Tree, OnlyRealChangesAreToldAndOnlyOneLevelUp) {
    add("", "a");
    auto* const number = add<FloatNode>("a", "n");
    auto* const text = add<CharNode>("a", "t");
    Reaction<> own(recorder()), parent(recorder()), grandparent(recorder());
    root->addObserver(&own);
    number->addObserver(&own);
    at("a")->addObserver(&parent);
    root->addObserver(&grandparent);

    // Negative zero equals the initial 0, and a null text equals the initial empty one, so neither
    // counts as a change.
    number->setValue(-0.0f);
    text->setValue(nullptr);
    EXPECT_THAT(heard, ElementsAre());
    number->setValue(2);
    text->setValue("abc");
    // The new text lies inside the old one. It must be copied before the old storage is released
    // or overwritten.
    text->setValue(text->getValue() + 1);
    // The root is two levels above "n" and "t", so its observers add nothing to the list.
    EXPECT_THAT(heard, ElementsAre("Change n", "SubChange n", "SubChange t", "SubChange t"));
    EXPECT_STREQ(text->getValue(), "bc");
}

TEST_F(Tree, SettingAnObservedNumberAllocatesNothing) {
    auto* const number = add<IntNode>("", "n");
    int changes = 0;
    Reaction<MultiObserver> watcher([&](BaseNode*, EventCode) { ++changes; });
    watcher.attach(root, true);

    // Counting starts only now, because adding the node and attaching the watcher may allocate.
    support::AllocationCounter allocations;
    number->setValue(1);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    // The recursive watcher hears the change twice, once at the number and once at the root as its
    // parent.
    EXPECT_EQ(changes, 2);
}

TEST_F(Tree, ARecursiveWatchFollowsNewNodesButNotWhatTheyBringAlong) {
    Reaction<MultiObserver> watcher(recorder());
    watcher.attach(root, true);
    BaseNode* const group = create<GroupNode>("g");
    auto* const brought = getOrCreateSub<IntNode>(group, "old");
    root->addSub(group);

    brought->setValue(1);
    add<IntNode>("g", "new")->setValue(1);
    // "old" joined its group before the group joined the tree, so it is not watched itself and is
    // heard only through "g". "new" arrives under a watched node and is heard both ways.
    EXPECT_THAT(heard, ElementsAre("SubAdd g", "SubChange old", "SubAdd new", "Change new", "SubChange new"));
}

TEST_F(Tree, APlainWatchHearsOneNodeFromItsArrivalToTheManagersEnd) {
    BaseNode* const group = create<GroupNode>("g");
    Reaction<MultiObserver> watcher(recorder());
    // The group is watched before it has a parent, so its own arrival is heard as well.
    watcher.attach(group, false);
    watcher.attach(root, false);
    root->addSub(group);
    add<IntNode>("g", "n")->setValue(1);
    EXPECT_THAT(heard, ElementsAre("Add g", "SubAdd g", "SubAdd n", "SubChange n"));

    heard.clear();
    Manager::destroyInstance();
    // The root's watch ends with its own deletion, so no "SubDelete g" follows. The number was
    // never watched itself and is heard only through "g". Afterwards `root` and `group` point to
    // nothing.
    EXPECT_THAT(heard, ElementsAre("Delete root", "SubDelete n", "Delete g"));
}

TEST_F(Tree, ANodeDeletedByAnObserverGetsNoFurtherSteps) {
    auto* const number = add<IntNode>("", "n");
    Reaction<> later(recorder());
    Reaction<> deleter([](BaseNode* subject, EventCode) { subject->destroy(); });
    root->addObserver(&later);
    number->addObserver(&deleter);
    number->setValue(1);

    // Observers added later are called first. The deleter removes the new node before `later`
    // hears of its arrival, so only the deletion is noted and add() returns null.
    root->addObserver(&deleter);
    EXPECT_EQ(add("", "doomed"), nullptr);
    EXPECT_THAT(heard, ElementsAre("SubDelete n", "SubDelete doomed"));
}

TEST_F(Tree, SurvivesObserversThatRebuildItAtRandom) {
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(7);
    int budget = 0;
    std::deque<Reaction<>> observers;
    auto const meddle = [&] {
        // Callbacks call this function again, so the budget is what ends the nesting: a round has
        // 8 steps, shared by all depths.
        if (budget-- <= 0) {
            return;
        }
        BaseNode* node = root;
        // Walks down from the root and stops at each level with a chance of one in four, or at a
        // node without children.
        while (node->getSubsCount() > 0 && random() % 4 != 0) {
            node = node->getSub(random() % node->getSubsCount());
        }
        // One in eight steps destroys the node, one adds an observer, and the other six set a
        // number in one of four possible children. The child may be null, since an observer can
        // delete it at once.
        if (unsigned const choice = random() % 8; choice == 0) {
            node->destroy();
        } else if (choice == 1) {
            node->addObserver(&observers[random() % observers.size()]);
        } else if (IntNode* const child =
                       getOrCreateSub<IntNode>(node, std::to_string(random() % 4).c_str())) {
            child->setValue(static_cast<int32_t>(random()));
        }
    };
    for (int index = 0; index < 20; ++index) {
        observers.emplace_back([&](BaseNode*, EventCode) { meddle(); });
    }
    // The first named child makes the root allocate its index, which stays afterwards. Without
    // this line the balance below would count it as a leak.
    add("", "sizes the root's index")->destroy();

    support::PoolBalance balance(pool());
    {
        Reaction<MultiObserver> watcher([&](BaseNode*, EventCode) { meddle(); });
        watcher.attach(root, true);
        for (int round = 0; round < 400; ++round) {
            budget = 8;
            meddle();
        }
        // Clearing the tree still notifies observers. With no budget left they return at once and
        // cannot add nodes again.
        budget = 0;
    }
    root->clear();
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(Tree, AnExhaustedPoolRefusesWorkAndKeepsOldValues) {
    auto* const text = add<CharNode>("", "t");
    text->setValue("kept");
    // The text takes 2 MiB, while the fixture gives the manager only 1 MiB.
    text->setValue(std::string(2 << 20, 'x').c_str());
    EXPECT_STREQ(text->getValue(), "kept");
    EXPECT_TRUE(log.contains("failed to set value for CharNode"));

    // Adds nameless groups until the pool is full. The command that succeeds after the clearing
    // shows that their memory came back.
    while (gmp::dispatchCommand("model addg .") == gmp::CMD_DONE) {
    }
    root->clear();
    EXPECT_EQ(gmp::dispatchCommand("model addg ."), gmp::CMD_DONE);
}

TEST_F(Tree, PathsMatchByNameIndexAndWildcard) {
    add("", "a");
    add("a", "c");
    add("a", nullptr);
    add("a.[1]", "c");
    add("", "b");

    // With 32 wildcards the path has 33 parts and finds nothing. Cutting off the first two
    // characters leaves 32 parts, which still work.
    std::string tooDeep = "a";
    for (int level = 0; level < 32; ++level) {
        tooDeep.insert(0, "*.");
    }
    // An empty index counts as 0, text behind the bracket is ignored, and 4294967296 must not wrap
    // round to 0. One doubled dot is tolerated, two are not. A wildcard stands for any number of
    // levels, even none, so "a.*.c" also finds ".a.c", but it may not come last.
    std::pair<std::string, std::vector<std::string>> const cases[] = {
        {"", {""}},
        {".", {""}},
        {"/b", {".b"}},
        {"B", {}},
        {"[1]x", {".b"}},
        {"[]", {".a"}},
        {"[2]", {}},
        {"[4294967296]", {}},
        {"a\\c.", {".a.c"}},
        {"a..c", {".a.c"}},
        {"a...c", {}},
        {"a.*", {}},
        {"a.*.c", {".a.c", ".a.[1].c"}},
        {tooDeep, {}},
        {tooDeep.substr(2), {".a"}},
    };
    for (auto const& [path, expected] : cases) {
        EXPECT_EQ(matches(path), expected) << path;
    }

    EXPECT_EQ(NodeSupp::findOneOrError(at("a"), "*.c"), nullptr);
    EXPECT_THAT(log.texts(ovs::MSG_ERROR),
                ElementsAre("findOneOrError: too many nodes found for root: '.a' with pattern '*.c'",
                            "findOneOrError: found '.a.c'", "findOneOrError: found '.a.[1].c'"));
}

TEST_F(Tree, SeveralWildcardsFindEachNodeOnce) {
    BaseNode* last = root;
    for (int level = 0; level < 40; ++level) {
        last = getOrCreateSub<GroupNode>(last, "x");
    }
    BaseNode* const end = getOrCreateSub<GroupNode>(last, "end");
    ASSERT_EQ(NodeSupp::findOneOrError(root, "*.*.end"), end);
    // Each "x" except the topmost has another one above it, so 39 of the 40 match. Many can be
    // reached through several splits between the wildcards, yet each is reported once.
    EXPECT_EQ(matches("*.x.*.x").size(), 39u);

    std::string wildcards;
    for (int count = 0; count < 31; ++count) {
        wildcards += "*.";
    }
    // Trying each way to spread 31 wildcards over 40 levels would practically never end, so the
    // search has to remember where it has already been.
    EXPECT_EQ(matches(wildcards + "x").size(), 40u);
}

TEST_F(Tree, ASearchDoesNotTakeANewNodeForADeletedOne) {
    struct Replacer final : FindHandler {
        FoundNodeCommand foundNode(BaseNode* node) override {
            paths.push_back(NodeSupp::getPath(node));
            // At the second find the search is in ".b.x". Deleting "a" frees memory that the new
            // nodes may receive, so a search that knows visited nodes by address alone could skip
            // ".c.x".
            if (BaseNode* const root = node->getParent()->getParent(); paths.size() == 2) {
                root->getSub(0)->destroy();
                getOrCreateSub<GroupNode>(getOrCreateSub<GroupNode>(root, "c"), "x");
            }
            return FoundNodeCommand_Continue;
        }
        std::vector<std::string> paths;
    } replacer;
    for (char const* name : {"a", "b"}) {
        add("", name);
        add(name, "x");
    }
    NodeSupp::find(root, "*.*.x", &replacer);
    EXPECT_THAT(replacer.paths, ElementsAre(".a.x", ".b.x", ".c.x"));
}

TEST_F(Tree, AnOverlongPathIsCutAndLogged) {
    std::string const name(600, 'n');
    BaseNode* const node = getOrCreateSub<GroupNode>(add("", name.c_str()), name.c_str());
    // The full path would have 1 + 600 + 1 + 600 = 1202 characters, of which 1023 are kept.
    EXPECT_EQ(NodeSupp::getPath(node), ("." + name + "." + name).substr(0, 1023));
    EXPECT_TRUE(log.contains("NodeSupp not enough place to store node's path"));
}

TEST_F(Tree, KernelCommandsAddAndSetNodes) {
    // Command words ignore case. The integer gets no name and is reached as "[1]", behind "b" at
    // index 0. Values out of range go to the limit: 99999999999 becomes INT32_MAX and 1e40 becomes
    // infinity.
    for (char const* line :
         {"MODEL AddG . quest", "model addb quest b", "model addi quest", "model addf quest f",
          "model addc quest c", "model setb quest.b t", "model seti quest.[1] 99999999999",
          "model setf quest.f 1e40", "model setc quest.c \"two words\""}) {
        EXPECT_EQ(gmp::dispatchCommand(line), gmp::CMD_DONE) << line;
    }
    // Missing or surplus arguments, a name already taken, an unknown parent, a node of another
    // kind and an unknown verb are all failures of this handler.
    for (char const* line :
         {"model", "model addb", "model addb . x y", "model addg . quest", "model addg none x",
          "model seti quest.f 1", "model setc quest.c", "model frob . x"}) {
        EXPECT_EQ(gmp::dispatchCommand(line), gmp::CMD_FAILED) << line;
    }
    // The first word only begins like "model", so the command is left to other handlers instead of
    // being failed.
    EXPECT_EQ(gmp::dispatchCommand("models addg . x"), gmp::CMD_NOT_MINE);

    EXPECT_EQ(root->getSubsCount(), 1u);
    EXPECT_TRUE(nodeCast<BoolNode>(at("quest.b"))->getValue());
    EXPECT_EQ(nodeCast<IntNode>(at("quest.[1]"))->getValue(), INT32_MAX);
    EXPECT_EQ(nodeCast<FloatNode>(at("quest.f"))->getValue(), INFINITY);
    EXPECT_STREQ(nodeCast<CharNode>(at("quest.c"))->getValue(), "two words");
}

} // namespace
} // namespace model
