/*
 * Checks what sound actions do to voices: starting, stopping, fading, muting, pausing, delaying
 * and changing properties, on nodes and on a bus. A test describes nodes and events in the bank,
 * calls start(), posts events and moves the clock with pass(), then compares the voices and their
 * gain, pitch or filter. Bank changes must come before start(). Checks may follow post() directly,
 * whereas postEventByName() leaves the event queued for the next pass, which is how several events
 * get into one frame.
 */
#include "sound2/core/AudioBusInstance.h"
#include "sound2/objects/EventProcessor.h"
#include "tests/sound2/EngineFixture.h"

#include <set>
#include <thread>

namespace sound2 {
namespace {

constexpr float tolerance = 0.002f;
// The flags hold the fade's shape and the mode bits together, so both are given at once.
constexpr uint8_t withModifier = ShapeLinear | Action::modifierBit;

/// Root holds the mixer Sfx, with the sounds A and B, and the sound Music.
class Actions : public EngineFixture {
protected:
    Actions() {
        bank.events["a"] = {{Action::Play, &a}};
        bank.events["b"] = {{Action::Play, &b}};
        bank.events["music"] = {{Action::Play, &music}};
        bank.events["pause"] = {{Action::Pause, &sfx}};
        bank.events["resume"] = {{Action::Resume, &sfx}};
        bank.events["stop"] = {{Action::Stop, &sfx}};
    }

    // The order of these members matters: Sfx must exist before A and B are added to it. They are
    // initialized before the constructor's body runs, so the events there can take their
    // addresses.
    SoundNode& sfx = bank.root.add(SoundNode::Mixer, "Sfx");
    SoundNode& a = addSound(sfx, "A");
    SoundNode& b = addSound(sfx, "B");
    SoundNode& music = addSound(bank.root, "Music");
};

TEST_F(Actions, ReachTheirSubtreeOrAllButOneNodeOfTheirOwnObject) {
    bank.events["solo"] = {{Action::StopAllExcept, &b}};
    bank.events["silence"] = {{.kind = Action::StopAll, .flags = Action::globalBit}};
    bank.events["mixer"] = {{Action::Play, &sfx}};
    start();
    SoundObjectPtr const other = SoundObject::create(math::vZero, math::vZero);
    // The name differs in case from the event "a" and still finds it. This voice belongs to
    // another object, so it outlives "stop" and "solo", which act on the posting object, and ends
    // with the global "silence".
    other->postEventByName("A");
    pass(0);
    for (char const* event : {"music", "a", "b", "stop"}) {
        post(event);
    }
    EXPECT_EQ(voices(), Names({"A", "Music"}));
    post("b");
    post("solo");
    EXPECT_EQ(voices(), Names({"A", "B"}));
    post("silence");
    EXPECT_EQ(voices(), Names());

    post("mixer");
    post("nothing");
    // Ids are positions in the event list. 0 is the first event, which plays A; the event count
    // lies one past the end and is only logged.
    object->postEventById(0);
    object->postEventById(SoundProject::current()->events.size());
    pass(0);
    EXPECT_EQ(voices(), Names({"A"}));
    EXPECT_EQ(log.texts(ovs::MSG_ERROR),
              Names({"Can't play Root/Sfx: playback for AudioNodeActorMixer is not supported.",
                     "Can not find sound event: nothing",
                     "Can not find sound event with ID = " + std::to_string(bank.events.size())}));
}

TEST_F(Actions, OfOneFrameRunInTheOrderOfPostingAndOfOneEventDownTheTree) {
    // The Stop on Sfx runs before the Play on A beneath it, although it is listed second. It ends
    // B, and the new A survives.
    bank.events["only_a"] = {{Action::Play, &a}, {Action::Stop, &sfx}};
    start();
    for (char const* event : {"a", "stop", "b"}) {
        object->postEventByName(event);
    }
    pass(0);
    EXPECT_EQ(voices(), Names({"B"}));
    post("only_a");
    EXPECT_EQ(voices(), Names({"A"}));
}

TEST_F(Actions, FadesFollowTheClockAndOverlappingOnesMultiply) {
    bank.events["in"] = {{.kind = Action::Play, .target = &a, .fadeMs = 200, .flags = ShapeQuadraticIn}};
    // Two stops fade the same voice at once. After 50 ms they stand at 1 - 50/100 = 0.5 and 1 -
    // 50/200 = 0.75, and the gain is their product. After 100 ms the shorter one ends the voice.
    bank.events["out"] = {{.kind = Action::Stop, .target = &a, .fadeMs = 100},
                          {.kind = Action::Stop, .target = &a, .fadeMs = 200}};
    bank.events["slowly"] = {{.kind = Action::Stop, .target = &a, .fadeMs = 10000}};
    bank.events["rush"] = std::vector(9, bank.events["out"].front());
    start();
    post("in");
    EXPECT_EQ(newest().gain, 0);
    pass(100);
    // Half of the 200 ms has passed, and the quadratic shape gives 0.5 * 0.5 = 0.25.
    EXPECT_NEAR(newest().gain, 0.25, tolerance);
    pass(100);
    post("out");
    pass(50);
    EXPECT_NEAR(newest().gain, 0.5 * 0.75, tolerance);
    pass(50);
    EXPECT_EQ(voices(), Names());

    post("a");
    post("slowly");
    pass(5000);
    // "slowly" is at 5000 of 10000 ms, hence 0.5. The nine new fades start at full gain and change
    // nothing yet.
    post("rush");
    EXPECT_NEAR(newest().gain, 0.5, tolerance) << "a fade keeps its progress however many join it";
}

TEST(CurveShapes, RunFromZeroToOneEachInItsOwnWay) {
    // By stored number, at a quarter and at three quarters of the way.
    std::pair<float, float> const expected[shapeCount] = {
        {0, 0},           {0.25f, 0.75f},   {0.5781f, 0.9844f}, {0.4375f, 0.9375f}, {0.3343f, 0.8592f},
        {0.375f, 0.625f}, {0.125f, 0.875f}, {0.1408f, 0.6657f}, {0.0625f, 0.5625f}, {0.0156f, 0.4219f}};
    for (uint32_t number = 0; number < shapeCount; ++number) {
        auto const shape = static_cast<CurveShape>(number);
        SCOPED_TRACE(number);
        EXPECT_EQ(interpolate(shape, 0), 0);
        EXPECT_NEAR(interpolate(shape, 0.25f), expected[number].first, 1e-4);
        EXPECT_NEAR(interpolate(shape, 0.75f), expected[number].second, 1e-4);
        EXPECT_EQ(interpolate(shape, 1), 1);
    }
}

TEST_F(Actions, MutingWorksHoweverOftenAVoiceWasUnmuted) {
    bank.events["unmute"] = {{Action::UnMuteAll}};
    bank.events["mute"] = {{Action::Mute, &sfx}};
    bank.events["silently"] = {{Action::Play, &b}, {Action::Mute, &b}};
    start();
    post("a");
    // Surplus unmutes must not be saved up against a later mute: after 200 of them, a single mute
    // still silences the voice.
    for (int count = 0; count < 200; ++count) {
        post("unmute");
    }
    post("mute");
    EXPECT_EQ(newest().gain, 0);
    // Play and Mute aim at the same node within one event, and the voice is silent from its start.
    // The pass shows that it stays so.
    post("silently");
    pass(10);
    EXPECT_EQ(newest().gain, 0);
    post("unmute");
    EXPECT_EQ(newest().gain, 1);
}

// Mutes and unmutes posted while a voice is paused must still be in force once it resumes. The
// newer A keeps playing on the same node meanwhile. The last event decides the gain, whether 128
// equal or 64 alternating ones came before it, and whether they ran in separate frames or
// together.
TEST_F(Actions, ReachAPausedVoiceBeneathANewerOneHoweverManyTheyAre) {
    bank.events["mute"] = {{Action::Mute, &sfx}};
    bank.events["unmute"] = {{Action::UnMute, &sfx}};
    Names const plain(128, "unmute");
    Names alternating;
    for (int count = 0; count < 32; ++count) {
        alternating.insert(alternating.end(), {"mute", "unmute"});
    }
    start();
    for (bool const inOneFrame : {false, true}) {
        for (auto const& [between, last, gain] :
             {std::tuple(plain, "mute", 0), {alternating, "unmute", 1}, {alternating, "mute", 0}}) {
            SCOPED_TRACE(testing::Message() << between.size() << ", " << last << ", " << inOneFrame);
            for (char const* event : {"a", "pause", "a"}) {
                post(event);
            }
            // The first busy voice is the one started first, here the paused A. It stays busy
            // until "stop" ends the round, so the reference holds for the checks below.
            auto& oldest = static_cast<NotingVoice&>(*SoundEngine::device()->busyVoices.first());
            for (std::string const& event : between) {
                object->postEventByName(event.c_str());
                if (!inOneFrame) {
                    pass(1);
                }
            }
            post(last);
            post("resume");
            EXPECT_EQ(voices(), Names({"A", "A"}));
            EXPECT_EQ(oldest.gain, gain);
            // Clears both voices, so that the next combination again finds its own paused voice in
            // first place.
            post("stop");
        }
    }
}

TEST_F(Actions, PropertiesAddUpAlongTheTree) {
    bank.root.defaults[Volume] = -6;
    // The values are low-pass, pitch in cents and volume in decibels. Volume adds up from the
    // root: -6 - 6 = -12. A pitch of 1200 cents is one octave, a factor of 2.
    a.defaults = {{10, 1200, -6}};
    bank.events["down"] = {{.kind = Action::SetVolume, .target = &sfx, .value = -4, .fadeMs = 100}};
    bank.events["low"] = {
        {.kind = Action::SetPitch, .target = &a, .value = -1200, .flags = Action::absoluteBit},
        {.kind = Action::SetLpf, .target = &sfx, .value = 25}};
    bank.events["reset"] = {{Action::ResetVolumeAll}, {Action::ResetPitch, &a}};
    start();
    post("a");
    EXPECT_NEAR(newest().gain, gainOfDecibels(-12), tolerance);
    EXPECT_NEAR(newest().pitch, 2, tolerance);

    post("down");
    pass(50);
    // Half of the fade to -4 has run, so -2 is added to -12. The second "down" adds its own -4,
    // which makes -12 - 8 = -20 once both are through.
    EXPECT_NEAR(newest().gain, gainOfDecibels(-14), tolerance);
    post("down");
    post("low");
    post("low");
    pass(100);
    EXPECT_NEAR(newest().gain, gainOfDecibels(-20), tolerance);
    // The absolute pitch replaces A's 1200 instead of adding to it, so posting it twice still
    // gives -1200, a factor of 0.5. The filter value is relative and adds up: 10 + 25 + 25 = 60.
    EXPECT_NEAR(newest().pitch, 0.5, tolerance);
    EXPECT_NEAR(newest().lowPass, 60, 0.01);

    post("b");
    // B has no volume of its own: -6 from Root and -8 from the two "down" events on Sfx.
    EXPECT_NEAR(newest().gain, gainOfDecibels(-14), tolerance)
        << "a later voice starts at the mixer's volume";
    post("reset");
    post("a");
    EXPECT_NEAR(newest().gain, gainOfDecibels(-12), tolerance);
    EXPECT_NEAR(newest().pitch, 2, tolerance);
}

TEST_F(Actions, CurvesFollowTheObjectsParameterOrElseTheGlobalOne) {
    bank.parameters["Level"] = {1, 0, 1};
    sfx.curves = {{Volume, "Level", {{0, -96.3f, ShapeLinear}, {1, 0, ShapeQuadraticIn}}}};
    a.curves = {{Pitch, "Level", {{0.5f, 0, ShapeLinear}, {0.75f, 1200, ShapeLinear}}}};
    start();
    post("a");
    // The parameter starts at 1, where the volume curve gives 0 dB. The pitch curve ends at 0.75
    // and keeps its last value of 1200 beyond that.
    EXPECT_NEAR(newest().gain, 1, tolerance);
    EXPECT_NEAR(newest().pitch, 2, tolerance);

    setGameParameter("Level", 0.5f);
    // Unlike event names, parameter names depend on case: this call changes nothing, and the level
    // stays at 0.5. The volume curve runs between gains, not decibels, in the shape of the point
    // it leads to, hence 0.5 * 0.5 = 0.25.
    setGameParameter("level", 0);
    pass(0);
    EXPECT_NEAR(newest().gain, 0.25, tolerance);
    EXPECT_NEAR(newest().pitch, 1, tolerance);

    object->setParameter("Level", NAN);
    setGameParameter("Level", NAN);
    post("a");
    // The global parameter reads 1 after the NaN, which would give a gain of 1 as at the start.
    // The near silence shows that the object's own parameter comes first.
    EXPECT_NEAR(newest().gain, gainOfDecibels(-100), 1e-6);
    EXPECT_EQ(findGameParameter("Level")->value, 1);
}

TEST_F(Actions, PausesNestAndAVoiceStartedMeanwhilePlays) {
    bank.events["all"] = {{.kind = Action::ResumeAll, .flags = withModifier}};
    start();
    for (char const* event : {"a", "pause", "pause", "a"}) {
        post(event);
    }
    // Parentheses mark a paused voice. The first A has been paused twice and needs two resumes;
    // the second was started afterwards and isn't held by those pauses.
    EXPECT_EQ(voices(), Names({"(A)", "A"}));
    post("resume");
    EXPECT_EQ(voices(), Names({"(A)", "A"}));
    post("resume");
    post("pause");
    EXPECT_EQ(voices(), Names({"(A)", "(A)"})) << "the two groups have become one";

    // The new A is paused twice, on top of the pause that holds the older two. ResumeAll with the
    // modifier lifts every level at once, where a plain resume would take off one.
    for (char const* event : {"a", "pause", "pause", "all"}) {
        post(event);
    }
    EXPECT_EQ(voices(), Names({"A", "A", "A"}));
}

TEST_F(Actions, DelaysStandStillWhileTheirGroupIsPaused) {
    bank.events["later"] = {{.kind = Action::Play, .target = &a, .delayMs = 3000}};
    bank.events["soon"] = {{.kind = Action::Play, .target = &a, .delayMs = 100}};
    start();
    // 1000 of the 3000 ms pass before the pause, which leaves 2000 for after the resume.
    post("later");
    pass(1000);
    post("pause");
    post("soon");
    pass(100);
    EXPECT_EQ(voices().size(), 1u) << "an action scheduled during the pause counts down";

    // Posted during the pause, this one goes on counting, and 1000 ms are left at the resume. The
    // voices therefore start 1000 and 2000 ms after it, and the loop looks 1 ms before and exactly
    // at both times.
    post("later");
    pass(2000);
    post("resume");
    for (auto [milliseconds, count] : {std::pair(999, 1u), {1, 2u}, {999, 2u}, {1, 3u}}) {
        pass(milliseconds);
        EXPECT_EQ(voices().size(), count);
    }
}

TEST_F(Actions, OnlyAPauseWithTheModifierLetsADelayedResumeCountOn) {
    builder::SoundAction const resumeLater{.kind = Action::Resume, .target = &a, .delayMs = 100};
    bank.events["break"] = {resumeLater, {.kind = Action::Pause, .target = &a, .flags = withModifier}};
    // A plain pause also freezes the resume scheduled by the same event, although that is listed
    // first, so even 1000 ms later the voice is still paused.
    bank.events["freeze"] = {resumeLater, {Action::Pause, &a}};
    start();
    post("a");
    post("break");
    EXPECT_EQ(voices(), Names({"(A)"}));
    pass(100);
    EXPECT_EQ(voices(), Names({"A"}));
    post("freeze");
    pass(1000);
    EXPECT_EQ(voices(), Names({"(A)"}));
}

TEST_F(Actions, ADuePauseHoldsBackTheResumeThatIsDueBehindIt) {
    bank.events["both"] = {{.kind = Action::Pause, .target = &a, .delayMs = 10},
                           {.kind = Action::Resume, .target = &a, .delayMs = 20}};
    start();
    post("a");
    post("both");
    // Both actions fall due within this one pass, and must still take effect in order of time: the
    // pause at 10 ms freezes the resume with 10 ms left to go.
    pass(50);
    EXPECT_EQ(voices(), Names({"(A)"}));
}

TEST_F(Actions, DelayRangesCountInTensOfMilliseconds) {
    Action action{};
    action.delayMin = 2;
    action.delayMax = 3;
    std::set<uint32_t> delays;
    for (int draw = 0; draw < 200; ++draw) {
        delays.insert(action.drawDelay());
    }
    // Both limits can be drawn: 2 and 3 stand for 20 and 30 ms. 200 draws make it practically
    // certain that both turn up.
    EXPECT_EQ(std::pair(*delays.begin(), *delays.rbegin()), std::pair(20u, 30u));
}

TEST_F(Actions, ThatFindNoRoomAreDroppedAndLeaveTheRestInOrder) {
    builder::SoundAction const later{.kind = Action::Play, .target = &a, .delayMs = 100};
    bank.events["flood"] = std::vector(600, later);
    // The pause closes over the play still waiting, so every post opens a further pause group.
    bank.events["nest"] = {later, {Action::Pause, &a}};
    start();
    for (int count = 0; count < 300; ++count) {
        post("nest");
    }
    EXPECT_TRUE(log.contains("Suspiciously many pause groups (6) for sound object (normal actions)."));
    // 255 of the 300 pauses find a group, and the other 45 are dropped with a message.
    EXPECT_EQ(log.count("Pause groups overflow (normal actions)."), 45u);

    for (int round = 0; round < 2; ++round) {
        // Replacing the object releases the old one and ends its actions, so both rounds start
        // with a fresh object. Two floods ask for 1200 voices, and the voice limit decides how
        // many sound.
        object = SoundObject::create(math::vZero, math::vZero);
        pass(0);
        post("flood");
        post("flood");
        pass(100);
        EXPECT_EQ(voices().size(), kMaxVoices);
    }
}

TEST_F(Actions, ForANodeThatFindsNoRoomAreDroppedAndTheOthersRun) {
    constexpr uint32_t nodesEach = 64;
    for (uint32_t count = 0; count < nodesEach; ++count) {
        bank.events["touch"].push_back({Action::Mute, &bank.root.add(SoundNode::Mixer, "Empty")});
    }
    bank.events["both"] = {{Action::Play, &a}, {Action::Play, &music}};
    start();
    post("music");
    // Each object modifies 64 nodes, and together they use up the room for modified nodes.
    std::vector<SoundObjectPtr> crowd(EventProcessor::maxModifiedNodes / nodesEach);
    for (SoundObjectPtr& other : crowd) {
        other = SoundObject::create(math::vZero, math::vZero);
        other->postEventByName("touch");
    }
    pass(0);
    post("both");
    // Music was played by this object before, so its node already has a place and the second Play
    // runs. A would need a new place, and only its Play is dropped.
    EXPECT_EQ(voices(), Names({"Music", "Music"}));

    // Releasing the crowd gives its places back, after which A can play.
    crowd.clear();
    pass(0);
    post("a");
    EXPECT_EQ(voices(), Names({"Music", "Music", "A"}));
}

TEST_F(Actions, ALimitStealsTheOldestVoiceOrRefuses) {
    sfx.maxInstances = 2;
    music.maxInstances = 1;
    music.refuseWhenFull = true;
    bank.events["stop_a"] = {{Action::Stop, &a}};
    start();
    for (char const* event : {"music", "a", "b", "music", "b", "stop_a"}) {
        post(event);
    }
    // Sfx is full with A and B, so the second B takes the place of A, the oldest. Music is set to
    // refuse, and its second Play is ignored.
    EXPECT_EQ(voices(), Names({"Music", "B", "B"})) << "the stolen voice is no longer A's to stop";
}

TEST_F(Actions, ContainersPickByTheirMode) {
    auto const addContainer = [&](SoundNode::Kind kind, char const* name) -> SoundNode& {
        SoundNode& container = bank.root.add(kind, name);
        for (char const* child : {"1", "2", "3", "4"}) {
            addSound(container, child);
        }
        // Stopping first leaves the picked sound as the sole voice, so newest() names the pick.
        bank.events[name] = {{Action::StopAll}, {Action::Play, &container}};
        return container;
    };
    addContainer(SoundNode::Sequence, "pingpong").pingPong = true;
    addContainer(SoundNode::Random, "avoiding").avoidCount = 2;
    SoundNode& shuffled = addContainer(SoundNode::Random, "shuffled");
    shuffled.shuffle = true;
    shuffled.avoidCount = 1;
    start();
    auto const picks = [&](char const* event, int count) {
        std::string names;
        while (count-- > 0) {
            post(event);
            names += newest().params().name;
        }
        return names;
    };
    auto const distinct = [](std::string const& names) {
        return std::set(names.begin(), names.end()).size();
    };

    // At each end the direction turns and the last sound is repeated: 1234, 4321, then 12.
    EXPECT_EQ(picks("pingpong", 10), "1234432112");
    std::string const avoiding = picks("avoiding", 80), rounds = picks("shuffled", 80);
    EXPECT_EQ(distinct(avoiding), 4u);
    // The rounds must be shuffled anew and not repeat one fixed order.
    EXPECT_NE(rounds.substr(0, 40), rounds.substr(40));
    for (size_t at = 0; at + 4 <= rounds.size(); ++at) {
        // With two picks to avoid, any three neighbours differ.
        EXPECT_EQ(distinct(avoiding.substr(at, 3)), 3u) << avoiding;
        // A shuffled round plays all four sounds before the next begins. at / 4 * 4 is the start
        // of the round, for example 4 for position 6.
        EXPECT_EQ(distinct(rounds.substr(at / 4 * 4, 4)), 4u) << rounds;
        // This also covers the seam between rounds, where avoidCount keeps the last sound from
        // opening the next one.
        EXPECT_NE(rounds[at], rounds[at + 1]) << rounds;
    }
}

TEST_F(Actions, AContinuousContainerGoesOnUntilItIsStopped) {
    SoundNode& chain = sfx.add(SoundNode::Sequence, "Chain");
    chain.continuous = true;
    addSound(chain, "First");
    addSound(chain, "Second").defaults[Volume] = -20;
    bank.events["chain"] = {{Action::Play, &chain}};
    start();
    post("chain");
    // Stands in for the sound reaching its end; the next pass starts the following one. Its -20 dB
    // is a gain of 0.1.
    newest().isSoundOver = true;
    pass(0);
    EXPECT_EQ(voices(), Names({"Second"}));
    EXPECT_NEAR(newest().gain, 0.1, tolerance);
    post("stop");
    pass(0);
    EXPECT_EQ(voices(), Names());
}

TEST_F(Actions, OfAReleasedObjectEndWithItEvenWhenTheQueueIsFull) {
    bank.events["later"] = {{.kind = Action::Play, .target = &b, .delayMs = 100}};
    start();
    post("a");
    post("later");
    // No pass runs in between, so the events pile up in the queue. The release that follows must
    // get through all the same, and it takes the playing A and the delayed B with it.
    for (int count = 0; count < 2000; ++count) {
        object->postEventByName("music");
    }
    object = nullptr;
    pass(0);
    pass(100);
    EXPECT_EQ(voices(), Names());

    std::vector<SoundObjectPtr> all;
    // Creating objects until none is left shows that the released one went back to the pool; a
    // lost one would make the count fall short.
    while (SoundObjectPtr const next = SoundObject::create(math::vZero, math::vZero)) {
        all.push_back(next);
    }
    EXPECT_EQ(all.size(), SoundObject::maxObjects);
    EXPECT_TRUE(log.contains("Can't create sound object: out of free objects."));
}

TEST_F(Actions, OfReleasedObjectsLeaveRoomForNewOnesInTheSameFrame) {
    start();
    for (uint32_t count = 0; count < 4 * SoundObject::maxObjects; ++count) {
        // Released at the end of each turn, before any pass. The loop needs four times the pool,
        // so places must be reused within the frame, and the events of released objects must not
        // sound.
        SoundObjectPtr const brief = SoundObject::create(math::vZero, math::vZero);
        ASSERT_TRUE(brief) << count;
        brief->postEventByName("a");
    }
    post("b");
    EXPECT_EQ(voices(), Names({"B"}));
}

TEST_F(Actions, MayBePostedFromManyThreadsWhileTheEngineRuns) {
    bank.events["up"] = {{.kind = Action::SetPitch, .target = &music, .value = 1.5f}};
    start();
    post("music");
    NotingVoice const& voice = newest();
    std::atomic<int> running = 4;
    std::vector<std::jthread> posters;
    // The start value is read once, because running threads already lower the counter while the
    // rest are being started.
    for (int count = running; count > 0; --count) {
        posters.emplace_back([&] {
            for (int round = 0; round < 100; ++round) {
                object->postEventByName("up");
                if (SoundObjectPtr const own = SoundObject::create(math::vZero, math::vZero)) {
                    own->postEventByName("a");
                    std::this_thread::yield();
                }
            }
            --running;
        });
    }
    while (running > 0) {
        pass(1);
    }
    // Picks up events posted after the last pass of the loop but before the final thread counted
    // itself out.
    pass(1);
    EXPECT_EQ(voices(), Names({"Music"}));
    // The stored value can differ from 1.5, so the step is read back from the bank; "up" is the
    // last event and has the last action. Four threads post it 100 times each, giving 400 steps,
    // and half a step of tolerance exposes a single lost or doubled event.
    float const step = SoundProject::current()->actions.back().decodedValue(Action::pitchLimit);
    EXPECT_NEAR(1200 * std::log2(voice.pitch), 400 * step, step / 2) << "no event is lost or doubled";
}

TEST_F(Actions, OnABusChangeItsInstancesLevel) {
    struct : AudioBusInstance {
        void applyVolume(float value) override { gain = value; }
        // A gain is never negative, so -1 would show that applyVolume() was not called.
        float gain = -1;
    } bus;
    // The volume is set, not added to the bus's own -2 dB. The second action has a delay and
    // leaves no trace in the level, although the pass below lasts longer than that.
    bank.events["duck"] = {{.kind = Action::SetVolume, .value = -6, .onBus = true},
                           {.kind = Action::SetVolume, .value = -60, .delayMs = 5, .onBus = true}};
    bank.events["dry"] = {{.kind = Action::EnableBypass, .value = 0b0110, .onBus = true}};
    bank.events["back"] = {{.kind = Action::DisableBypass, .value = 0b0010, .onBus = true},
                           {.kind = Action::ResetVolume, .onBus = true}};
    write(bank.files([](builder::Image& image, SoundProject& project) {
        auto& reverb = image.add<DSPEffectReverbLite>();
        reverb.outputGain = 3;
        image.link(image.makeArray(project.effects, 1).front(), reverb);
        // Slot 1 of the bus refers to effect 0, the reverb. The bypass masks count slots as bits,
        // so 0b0010 means this one.
        project.buses[0].effects[1] = 0;
        project.buses[0].defaults.volumeDb = -2;
    }));
    restart();
    // Posted before the bus has an instance, this has no influence on the level it starts with.
    post("dry");
    ASSERT_TRUE(bus.registerAs(0));
    EXPECT_NEAR(bus.gain, gainOfDecibels(-2), tolerance) << "a bus starts at its own volume";

    // An effect counts once, however often it is bypassed.
    for (auto [event, decibels] :
         {std::pair("duck", -6), {"dry", -9}, {"dry", -9}, {"back", -2}, {"back", -2}}) {
        post(event);
        pass(10);
        EXPECT_NEAR(bus.gain, gainOfDecibels(decibels), tolerance) << event;
    }
}

} // namespace
} // namespace sound2
