#include "sound2/core/openal/OpenALDevice.h"
#include "sound2/streamer/StreamerCommon.h"
#include "tests/sound2/EngineFixture.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/memory/AllocationCounter.h"

namespace sound2 {
namespace {

using testing::HasSubstr;

/// OpenAL reads its settings once, so each of these tests needs the process of its own that ctest gives it.
class Output : public EngineFixture {
protected:
    Output() { setenv("ALSOFT_DRIVERS", "null", true); }

    uint16_t addOggTone(double hertz, double seconds) {
        builder::Samples const samples = builder::tone(hertz, 0.5, seconds);
        return bank.addOgg(encodeOgg(samples), samples);
    }

    void startOpenAl() {
        write(bank.files());
        restart(std::make_unique<OpenALDevice>());
    }

    template <class Condition>
    bool updateUntil(Condition condition) {
        return support::waitUntil([&] {
            pass(1);
            return condition();
        });
    }
};

TEST_F(Output, TwentyEightLoopingVoicesUpdateWithoutAllocatingAndNoMoreStart) {
    bank.events["ogg"] = {
        {Action::Play, &bank.root.addSound("Ogg", addOggTone(440, 0.05), SoundNode::forever)}};
    bank.events["raw"] = {{Action::Play, &bank.root.addSound("Raw", beep, SoundNode::forever)}};
    bank.events["timer"] = {{Action::Play, &bank.root.addSound("Timer", beep, 20)}};
    startOpenAl();
    for (uint32_t count = 1; count < kMaxVoices; ++count) {
        post(count % 2 ? "ogg" : "raw");
    }
    post("timer");
    object->postEventByName("ogg");
    pass(0);
    EXPECT_EQ(log.count("Can't create sound instance: out of free instances."), 1u);

    // Recording a late buffer's log line would allocate.
    support::LogCapture const quiet(ovs::MSG_FATAL);
    support::AllocationCounter allocations;
    ASSERT_TRUE(updateUntil([] { return SoundEngine::device()->busyVoices.size() < kMaxVoices; }));
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

TEST_F(Output, SoundsThatCannotBePlayedEndInsteadOfLooping) {
    builder::Samples surround = builder::tone(440, 0.5, 0.1);
    surround.channels = 6;
    bank.events["bad"] = {
        {Action::Play, &bank.root.addSound("Surround", bank.addPcm(surround), SoundNode::forever)},
        {Action::Play, &bank.root.addSound("Empty", bank.addPcm({}))},
        {Action::Play, &bank.root.addSound("Noise", bank.addOgg(builder::Bytes(20000), {}))}};
    startOpenAl();
    post("bad");
    EXPECT_TRUE(updateUntil([] { return voices().empty(); }));
    EXPECT_EQ(log.count("OpenAL call failed"), 1u) << log.text();
}

TEST_F(Output, AVoiceThatGetsNoSourceLeavesNothingBehind) {
    setenv("ALSOFT_CONF", data.write("openal.conf", "sources = 20\n").c_str(), true);
    bank.events["hum"] = {
        {Action::Play, &bank.root.addSound("Hum", addOggTone(440, 0.05), SoundNode::forever)}};
    bank.events["stop"] = {{Action::StopAll}};
    startOpenAl();
    EXPECT_TRUE(log.contains("created only 20 sources instead of 28")) << log.text();

    for (size_t round = 1; round <= 2; ++round) {
        for (int count = 0; count < 30; ++count) {
            post("hum");
        }
        EXPECT_EQ(voices().size(), 20u);
        EXPECT_EQ(log.count("no more sources in pool"), 10 * round);
        post("stop");
        EXPECT_EQ(StreamerCommon::instance()->readerCount(), 0u);
    }
}

TEST_F(Output, AVoiceWaitsForLateChunksAndRecoversFromRunningDry) {
    bank.events["long"] = {
        {Action::Play, &bank.root.addSound("Long", bank.addPcm(builder::tone(440, 0.5, 5)))}};
    startOpenAl();
    post("long");
    EXPECT_TRUE(log.contains("Streamer was too slow to get all needed data"));
    EXPECT_EQ(voices(), Names({"Long"}));

    // Sources are numbered from 1, and the first voice has the first.
    auto const sourceIs = [](ALint wanted) {
        ALint state = 0;
        alGetSourcei(1, AL_SOURCE_STATE, &state);
        return state == wanted;
    };
    ASSERT_TRUE(updateUntil([&] { return sourceIs(AL_PLAYING); }));
    ASSERT_TRUE(support::waitUntil([&] { return sourceIs(AL_STOPPED); }));
    EXPECT_TRUE(updateUntil([&] { return sourceIs(AL_PLAYING); }));
    EXPECT_TRUE(log.contains("Small sound lag appeared: Long"));
}

TEST_F(Output, WithoutADeviceEventsAreProcessedInSilence) {
    setenv("ALSOFT_DRIVERS", "none", true);
    bank.events["beep"] = {{Action::Play, &addSound(bank.root, "Beep")}};
    startOpenAl();
    post("beep");
    EXPECT_FALSE(SoundEngine::initialized());
    EXPECT_EQ(log.texts(ovs::MSG_ERROR),
              Names({"Can't create OpenAL device", "Can't create sound instance: out of free instances."}));
}

TEST_F(Output, AScriptsEventsSoundAsDescribed) {
    SoundNode& counted = bank.root.addSound("Counted", addOggTone(440, 0.5), 3);
    SoundNode& shifted = bank.root.addSound("Shifted", bank.addPcm(builder::tone(440, 0.5, 0.15)));
    shifted.defaults = {{0, -1200, -6}};
    SoundNode& held = bank.root.addSound("Held", addOggTone(660, 2));
    bank.parameters["Level"] = {0.25f, 0, 1};
    bank.events["counted"] = {{Action::Play, &counted}};
    bank.events["shifted"] = {{Action::Play, &shifted}};
    bank.events["held"] = {{Action::Play, &held}};
    bank.events["pause"] = {{Action::PauseAll}};
    bank.events["resume"] = {{Action::ResumeAll}};
    bank.events["fade"] = {{Action::Play, &held},
                           {.kind = Action::Stop, .target = &held, .delayMs = 1, .fadeMs = 1500}};
    support::GameRun game;
    for (auto const& [path, bytes] : bank.files()) {
        game.writeData(path, bytes);
    }
    ASSERT_TRUE(game.runScript("tests/sound2/Listen.lua"));

    std::vector<support::Recording> const sounds = game.audio().sounds(/*minGap=*/0.3);
    ASSERT_EQ(sounds.size(), 5u) << game.output();
    EXPECT_NEAR(support::cents(sounds[0].part(0.1, 0.4).pitch(), 440), 0, 5);
    EXPECT_NEAR(sounds[0].duration(), 3 * 0.5, 0.2);

    EXPECT_NEAR(support::cents(sounds[1].pitch(), 220), 0, 5);
    EXPECT_NEAR(sounds[1].level() / sounds[0].part(0.1, 0.4).level(), 0.5, 0.05);

    EXPECT_NEAR(support::cents(sounds[3].pitch(), 660), 0, 5);
    EXPECT_NEAR(sounds[2].duration() + sounds[3].duration(), 2, 0.1) << "a pause loses nothing";

    double const fullLevel = sounds[3].level();
    EXPECT_NEAR(sounds[4].part(0.7, 0.8).level() / fullLevel, 0.5, 0.2);
    EXPECT_LT(sounds[4].part(1.35, 1.45).level() / fullLevel, 0.3);
}

TEST(SilentGame, RunsOnAndSaysWhy) {
    using builder::SoundBank;
    std::pair<char const*, std::function<void(support::GameRun&)>> const cases[] = {
        {"Can't open sound chunks file", [](auto& game) { game.removeData("sound2"); }},
        {"too short for its sounds", [](auto& game) { game.writeData(SoundBank::chunksPath, "x"); }},
        {"The sound banks can't be used", [](auto& game) { game.writeData(SoundBank::projectPath, "x"); }},
    };
    for (auto const& [reason, spoil] : cases) {
        support::GameRun game;
        spoil(game);
        EXPECT_TRUE(game.runScriptText(R"(test.case("silence", function()
            gm.MusicController.get():fireEvent("chime")
            test.waitFrames(3)
            test.equal(sound2.SoundEngine.initialized(), false)
        end))"));
        EXPECT_THAT(game.output(), HasSubstr(reason));
    }
}

} // namespace
} // namespace sound2
