/*
 * Builds a network, writes it as an image, loads that and compares how it plays. Changes to the
 * builder's objects have to come before the LoadedImage, which writes them. playThrough is the
 * common measure: its two positions must match expectedPositions for a loaded network and for its
 * copies. Copies come from clone and go back through destroy, after which PoolBalance must find
 * nothing left. Further tests load forged and damaged images, and one that is laid out byte by
 * byte.
 */
#include "anim/Blend2Node.h"
#include "anim/GlobalParameterHolder.h"
#include "anim/ListConditionChecker.h"
#include "anim/MixTransition.h"
#include "anim/NodeMapping.h"
#include "anim/ParameterTransitionConditionChecker.h"
#include "anim/UserData.h"
#include "datainstance/Instancing.h"
#include "mem/CreatePool.h"
#include "tests/anim/Fixtures.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/data/HandImage.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"

namespace anim::test {

/// What an event may carry.
struct Note final : UserData {
    explicit Note(datacompile::Input& in) : UserData(in) { in.record(this); }
    // Lets a receiver tell a Note from other user data before it casts.
    rtti::TypeId typeId() const override { return rtti::typeId<Note>; }

    uint32_t value;
};

} // namespace anim::test

// Stored objects name their class by type id, so Note has to be registered before an image can
// carry one.
DATACOMPILE_REGISTER(anim::test::Note);

namespace anim::test {
namespace {

using datainstance::PointerTranslator;

/// A network with every kind of node, one of them shared, and a machine inside a machine.
struct Images : testing::Test {
    Images() {
        animation.addBone("bone");
        animation.addSwitch("on", 1);
        // The one float parameter, at index 0. It sets the hold position, a playing rate, a mix
        // time and the blend weights, so a network plays differently as soon as a test sets
        // params[0] to 0.
        auto const half = animation.addParameter("half", 0.5f);
        auto const ramp = [](float t) { return builder::BoneMotion{.offset = {t, 0, 0}}; };
        clip = &animation.addClip("ramp", {.duration = 4,
                                           .bones = {{"bone", ramp}},
                                           .events = {{"foot", {{0, 0}, {2, 2}}}},
                                           .frameRate = 1,
                                           .rootMotion = [](float t) { return math::vUnitX * t; },
                                           .rootBone = "bone"});
        // Reached both through the random node and through the filter, but copied once. The eleven
        // nodes of a copy are two machines, this hold, play, signal, random, filter, blend,
        // matched blend and two loops.
        auto& shared = animation.hold(*clip, half);
        auto& idle = animation.play(*clip, {.rate = half, .events = {{"own", {{0, 1}}}}});
        // Maps bone 0 to itself, so loading and copying meet a mapping while the positions stay
        // the same.
        auto& mapping = image.add<NodeMapping>();
        mapping.boneCount = 1;
        image.linkArray(mapping.indices, image.addCopy(std::array{0}));
        image.link(idle.mapping, mapping);
        animation.addState(inner, "idle", &idle);
        animation.addState(inner, "go", &animation.random({{&animation.signal("signal"), 1}, {&shared, 0}}));
        animation.addTransition(inner, "idle", "go", {.mixTime = half, .condition = "on"});
        animation.addTransition(inner, "go", "idle");

        blend = &static_cast<Blend2Node&>(animation.blend(inner, animation.filter(shared, {"bone"}), half));
        auto& gait = animation.matchedBlend(animation.loop(*clip), animation.loop(*clip), half, "foot");
        animation.addState(outer, "idle", blend, {{"inside", {{0, 1}}}});
        animation.addState(outer, "go", &gait);
        animation.addTransition(outer, "idle", "go", {.mixTime = 2});
        animation.addTransition(outer, "go", "idle", {.mixTime = 2});
        animation.finish(outer);
    }

    // Expects a network that has not been played yet. It plays idle for 2 s and then spends 1 s in
    // the 2 s mix towards go. The result of tryTransition is not checked here, because a damaged
    // network may refuse.
    static std::vector<float> playThrough(Network& network) {
        Player player;
        std::vector<float> positions{player.step(network, 2)};
        network.tryTransition("go");
        positions.push_back(player.step(network, 1));
        return positions;
    }

    // After 2 s, idle at rate 0.5 stands at 1 and the clip held at half of its 4 s stands at 2, so
    // weight 0.5 gives 1.5. One second into the 2 s mix, the result is halfway from that 1.5 to
    // the 1 that the loops have reached: 1.25.
    std::vector<float> const expectedPositions{1.5f, 1.25f};
    // Declaration order matters from here on: animation needs image, and the two machines need
    // animation. All four exist before the constructor's body connects them.
    builder::Image image;
    builder::AnimationBuilder animation{image};
    StateMachineNode& inner = animation.stateMachine();
    StateMachineNode& outer = animation.stateMachine();
    Clip* clip;
    Blend2Node* blend;
};

TEST_F(Images, AThousandCopiesLeaveThePoolsBalancedAndTheTemplatePlayable) {
    LoadedImage const loaded(image);
    Network& source = *loaded.root<Network>();
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "instances", 65536, mem::defaultPool(), false);
    EventLog listener;
    // Added before the first copy is made. The copies fire events too, so the empty log after the
    // loop shows that a copy does not take over the listeners of its source.
    source.addListener(&listener);
    {
        // Starts after the image and the pool exist, so it counts what the copies take and give
        // back.
        support::PoolBalance const balance;
        for (int pass = 0; pass < 1000; ++pass) {
            Network* copy = datainstance::clone(&source, pool);
            // No event has this name, so the log stays empty although the copy has a listener of
            // its own when it is destroyed.
            copy->addListener(&listener, "never");
            ASSERT_EQ(playThrough(*copy), expectedPositions);
            ASSERT_STREQ(copy->stateMachines.first()->currentStateName(), "go");
            // Must stay within this copy. If the parameters were shared with source, the next copy
            // would miss the expected positions.
            copy->parameters->floats.params[0].value = 0;
            datainstance::destroy(copy, pool);
        }
        EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    }
    EXPECT_THAT(listener.heard, ElementsAre());
    EXPECT_EQ(playThrough(source), expectedPositions);
    // Other events, such as foot, may be heard as well, hence the superset.
    EXPECT_THAT(listener.heard, testing::IsSupersetOf({"+inside", "+own", "-inside"}));
}

TEST_F(Images, ACopyFailsWholeWhenItsPoolRunsOut) {
    LoadedImage const loaded(image);
    bool hasSucceeded = false;
    size_t blockCount = 0;
    // Gives the pool one block more in each round until the copy fits. The 100 merely bounds the
    // loop.
    while (!hasSucceeded && ++blockCount < 100) {
        mem::PoolPtr pool;
        mem::createFixedSizePool(pool, "tight", blockCount, 256, mem::defaultPool());
        support::PoolBalance const balance;
        Network* copy = datainstance::clone(loaded.root<Network>(), pool);
        hasSucceeded = copy && playThrough(*copy) == expectedPositions;
        // Allows two outcomes, null or a copy that plays correctly. A copy with parts missing
        // would be non-null with wrong positions and fail here.
        EXPECT_EQ(copy != nullptr, hasSucceeded);
        // Also called with the null of a failed copy, whose blocks clone must have returned by
        // itself.
        datainstance::destroy(copy, pool);
        EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    }
    // The network, its parameters, eleven nodes, four states and four transitions.
    EXPECT_EQ(blockCount, 21u);
}

TEST_F(Images, AFullTranslationTableFailsACopyButNotARelease) {
    LoadedImage const loaded(image);
    // The number of table entries left free. A copy needs 22, one more than the 21 blocks that it
    // takes from a pool.
    for (uint32_t room = 0; room < 25; ++room) {
        support::PoolBalance const balance;
        // Copied before the table fills up, so that its release below can be tried with no entry
        // free.
        Network* earlier = datainstance::clone(loaded.root<Network>());
        {
            PointerTranslator enclosingPass;
            for (uint32_t i = room; i < PointerTranslator::maxEntries; ++i) {
                // The same pair takes a new entry each time. The clone below runs inside this pass
                // and has to make do with what is left of the table.
                enclosingPass.addEntry(&room, &room);
            }
            Network* copy = datainstance::clone(loaded.root<Network>());
            EXPECT_EQ(copy != nullptr, room >= 22) << room;
            datainstance::destroy(copy);
            datainstance::destroy(earlier);
        }
        EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
    }
}

TEST_F(Images, ANodeCopiedAloneTakesItsParametersAlong) {
    LoadedImage const loaded(image);
    support::PoolBalance const balance;
    Node* copy = datainstance::clone(loaded.root<Network>()->root);
    // Comes after the copy on purpose. A copy that still used these parameters would hold and play
    // at 0 and give 0 instead of 1.5.
    loaded.root<Network>()->parameters->floats.params[0].value = 0;
    EXPECT_EQ(Player().step(*copy, 2), expectedPositions[0]);
    datainstance::destroy(copy);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(Images, AnEventCarriesItsUserData) {
    auto& note = image.add<Note>();
    note.value = 7;
    // events points to the first event of the clip, which is foot, the name that the listener asks
    // for.
    image.link(clip->eventList->events->userData, note);
    struct : Listener {
        void onEvent(Event const& event, EventPhase) override { received = event.userData; }
        UserData* received = nullptr;
    } listener;

    LoadedImage const loaded(image);
    loaded.root<Network>()->addListener(&listener, "foot");
    playThrough(*loaded.root<Network>());
    ASSERT_TRUE(listener.received);
    EXPECT_EQ(listener.received->typeId(), rtti::typeId<Note>);
    EXPECT_EQ(static_cast<Note*>(listener.received)->value, 7u);
}

TEST_F(Images, OverlongListsAndStoredPosesAreCutOff) {
    auto& list = image.add<ListConditionChecker>();
    // Fills every slot, so that no item is null wherever the count of 100 is cut off.
    for (auto& item : list.items) {
        image.link(item, image.add<ParameterTransitionConditionChecker>());
    }
    list.count = 100;
    image.link(inner.conditionChecker, list);
    outer.sourceOperations.count = 100;
    // Leaves a list pointer without events. The state loses its inside event, which the positions
    // do not depend on.
    outer.findState("idle")->eventList->count = 0;

    support::LogCapture log;
    LoadedImage const loaded(image);
    EXPECT_TRUE(log.contains("Importing not empty sourceOperations list, may result in crash on unimport"));
    EXPECT_TRUE(log.contains("Saving EventList that has no events but has non-NULL pointer is illegal"));
    EXPECT_EQ(playThrough(*loaded.root<Network>()), expectedPositions);
}

using Forgery = void (*)(Images&);

struct ForgedImages : Images, testing::WithParamInterface<Forgery> {};

// The forgery changes the builder's objects before LoadedImage writes them. Refusal means a null
// root together with a logged message.
TEST_P(ForgedImages, AreRefused) {
    GetParam()(*this);
    support::LogCapture log;
    EXPECT_EQ(LoadedImage(image).root<Network>(), nullptr);
    EXPECT_TRUE(log.contains("an object is not valid")) << log.text();
}

// Each entry breaks one rule in an otherwise valid image. In order: a node that contains itself, a
// missing input, a parameter index past the single float, a clip whose kind contradicts its class,
// a bare Clip, a current state and then a transition target from the wrong machine, a mix that
// leads to its own machine, and a list that contains itself.
Forgery const forgeries[] = {
    [](Images& i) { i.image.link(i.blend->input1, i.outer); },
    [](Images& i) { i.image.link(i.blend->input2, nullptr); },
    [](Images& i) { i.blend->weight.parameter.index = 1; },
    [](Images& i) { i.clip->kind = Clip::Kind::Linear; },
    [](Images& i) { i.image.add<Clip>(); },
    [](Images& i) { i.image.link(i.outer.currentState, i.inner.currentState); },
    [](Images& i) { i.image.link(i.inner.states.last()->transitions.first()->target, i.outer.currentState); },
    [](Images& i) {
        i.image.link(static_cast<MixTransition*>(i.outer.currentState->transitions.first())->targetNode,
                     i.outer);
    },
    [](Images& i) {
        auto& list = i.image.add<ListConditionChecker>();
        // The list becomes its own item 0. The network does not refer to it, yet the root is
        // refused, so objects out of the root's reach are checked too.
        i.image.link(list.items[list.count++], list);
    },
};

INSTANTIATE_TEST_SUITE_P(Each, ForgedImages, testing::ValuesIn(forgeries));

TEST_F(Images, SurviveDamage) {
    builder::ImageBytes const bytes = image.write();
    playThrough(*LoadedImage(bytes).root<Network>());
    // Tells whether the damaged image was accepted. If so, it must get through copying,
    // restarting, playing and release, but the positions are not compared, since damage may change
    // a plain value.
    auto const attempt = [&](std::vector<std::byte>& damaged) {
        LoadedImage const loaded(damaged, bytes.rootOffset);
        Network* copy = datainstance::clone(loaded.root<Network>());
        if (!copy) {
            return false;
        }
        copy->reset();
        playThrough(*copy);
        playThrough(*loaded.root<Network>());
        // The blocks of a copy include no clip, so it still uses the one in the image and has to
        // go before loaded does.
        datainstance::destroy(copy);
        return true;
    };
    support::expectSurvivesDamage(bytes.bytes, attempt,
                                  {.maxTruncations = 50, .mutations = 3000, .expectsLoggedRefusals = false});
}

TEST(ImageTypes, HaveTheIdsThatFilesUse) {
    // Images name their classes by these ids, so a changed id would make existing images
    // unreadable.
    EXPECT_EQ(rtti::typeId<Node>, 0x26B2D730u);
    EXPECT_EQ(rtti::typeId<ParameterHolder<float>>, 0xAD2E74AEu);
    EXPECT_EQ(rtti::typeId<Transition::Item>, 0x49011581u);
    // For a class nested in a template, the id is that of the name without arguments plus three
    // times that of the argument.
    EXPECT_EQ(rtti::typeId<Accessor<unsigned>::_Pair>,
              typeIdOfName("anim::Accessor::_Pair") + 3 * typeIdOfName("unsigned int"));
    for (char const* const name :
         {"anim::UserData", "anim::TimeSeg", "anim::Blend2MatchEventsNode::Animation", "anim::NodeMapping",
          "anim::NameTable::Entry", "anim::ClipSet::Entry"}) {
        EXPECT_TRUE(datacompile::ClassesTable::findType(typeIdOfName(name))) << name;
    }
}

TEST(ImageTypes, LoadFromAnImageAssembledByHand) {
    if (!cstl::hasBindingLayout) {
        GTEST_SKIP() << "the image is a 32-bit one";
    }
    // The blocks follow a table of 10 classes.
    enum Offset : uint32_t {
        // One word and ten pairs of id and size take 4 + 10 * 8 = 84 bytes. Each later offset adds
        // the size of the block before it, so machine is at 84 + 32 = 116. The last pair, with id
        // 0, spans everything from translation to end.
        network = 84,
        machine = 116,
        state = 180,
        node = 220,
        clip = 312,
        entry = 364,
        list = 380,
        event = 388,
        segment = 404,
        translation = 412,
        rotation = 444,
        scale = 448,
        name = 452,
        end = 456
    };
    support::HandBytes hand(end);
    hand.put(0, 10 << 8 | 2, typeIdOfName("anim::Network"), 32, typeIdOfName("anim::StateMachineNode"), 64,
             typeIdOfName("anim::State"), 40, typeIdOfName("anim::AnimationNode"), 92,
             typeIdOfName("anim::ClipUniform"), 52, typeIdOfName("anim::ClipUniform::Entry"), 16,
             typeIdOfName("anim::EventList"), 8, typeIdOfName("anim::Event"), 16,
             typeIdOfName("anim::TimeSeg"), 8, 0, end - translation);
    hand.put(network + 8, 2.f, 0, 0, 1);
    hand.put(machine + 20, 1);
    hand.put(node + 28, 0, 0, 2, 0, 0, 0, 1.f, 0, 0, 0, 0.f, 0, 0, 0, 1.f);
    hand.put(clip + 12, 0, 1.f, 1, 0, -1, 0, 2, 1.f);
    hand.put(entry, 2 << 16 | 0x78);
    hand.put(list, 1);
    hand.put(event + 4, 1);
    // Runs on through the blocks up to the end: 2 words for the segment, 8 for translation and one
    // each for rotation, scale and name make 13 words, or 456 - 404 = 52 bytes.
    hand.put(segment, 0.1f, 0.2f, 1.f, 0.f, 0.f, 8.f, 0.f, 0.f, 0, 512 << 20, 0x40, 3.f, 'g' | 'o' << 8);
    // Pairs of the place of a pointer and its target. The state and the event point to the same
    // name, so go is expected for both.
    std::pair<uint32_t, uint32_t> const links[] = {
        {network, machine},       {network + 12, machine}, {network + 16, machine},
        {machine + 12, state},    {machine + 16, state},   {machine + 24, state},
        {machine + 28, state},    {state + 20, name},      {state + 24, node},
        {node + 20, clip},        {clip + 4, list},        {clip + 32, entry},
        {entry + 4, translation}, {entry + 8, rotation},   {entry + 12, scale},
        {list + 4, event},        {event, name},           {event + 8, segment}};
    for (auto const& [slot, target] : links) {
        hand.link(slot, target);
    }

    LoadedImage const loaded(hand.bytes, network);
    ASSERT_TRUE(loaded.root<Network>());
    Player player;
    // The results fit a clip time of 1.25, twice the step. Past the loop at 1 s that is 0.25, and
    // X runs from 1 to 1 + 8 * 512 / 1024 = 5, so it stands at 1 + 0.25 * 4 = 2. The segment from
    // 0.1 to 0.2 is met in both rounds, hence two events.
    EXPECT_EQ(player.step(*loaded.root<Network>(), 0.625f), 2);
    // The one float at scale serves all three axes.
    EXPECT_EQ(player.pose->bones[0].scale, math::Vector3(3, 3, 3));
    EXPECT_THAT(namesOf(player.events), ElementsAre("go", "go"));
    EXPECT_STREQ(loaded.root<Network>()->stateMachines.first()->currentStateName(), "go");
}

} // namespace
} // namespace anim::test
