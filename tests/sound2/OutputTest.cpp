/*
 * Runs the sound engine over real OpenAL devices, and in the end inside the whole game, and checks
 * sources, buffers, log lines and recordings. A test describes sounds and events in the bank, sets
 * any environment variables, starts the engine, posts events and then updates in a loop until a
 * condition holds. The test steers the engine's clock while OpenAL mixes in real time, so waits
 * are tied to what a source or the recorded file has reached and not to the engine's clock.
 */
#include "platform/media/OpenAlSetup.h"
#include "sound2/core/openal/OpenALDevice.h"
#include "sound2/streamer/StreamerCommon.h"
#include "tests/sound2/EngineFixture.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/program/VirtualDesktop.h"

#include <filesystem>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

/// How far the system's clock has been set forward, for the whole test program and its libraries.
static std::atomic<time_t> secondsSetForward = 0;

// Takes the place of the C library's function, for OpenAL's threads too, and asks the kernel
// directly, as a call by the usual name would come back here. Only the wall clock is moved;
// monotonic time stays as it is, and a negative setting moves the clock back.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept {
    auto const result = static_cast<int>(syscall(SYS_clock_gettime, clock, time));
    time->tv_sec += clock == CLOCK_REALTIME ? secondsSetForward.load() : 0;
    return result;
}

namespace sound2 {
namespace {

using testing::HasSubstr;
using testing::Not;

/// OpenAL reads its settings once, so each of these tests needs the process of its own that ctest gives it.
class Output : public EngineFixture {
protected:
    Output() { setenv("ALSOFT_DRIVERS", "null", true); }

    uint16_t addOggTone(double hertz, double seconds) {
        builder::Samples const samples = builder::tone(hertz, 0.5, seconds);
        return bank.addOgg(encodeOgg(samples), samples);
    }

    // Unlike start(), this doesn't insist on an initialized engine, as one test runs without a
    // device. A test may call it again for a fresh engine over the same bank.
    void startOpenAl() {
        write(bank.files());
        restart(std::make_unique<OpenALDevice>());
    }

    /// In samples. Sources are numbered from 1, and the first voice has the first.
    static ALint firstSourceOffset() {
        ALint offset = 0;
        alGetSourcei(1, AL_SAMPLE_OFFSET, &offset);
        return offset;
    }

    // Each try moves the engine's clock by a fixed step and updates before it looks, while the
    // mixer goes on in real time. So the engine's clock may run faster or slower than the sound,
    // and a step of 0 holds it still.
    template <class Condition>
    bool updateUntil(Condition condition, uint64_t millisecondsEach = 1) {
        return support::waitUntil([&] {
            pass(millisecondsEach);
            return condition();
        });
    }
};

TEST_F(Output, TwentyEightLoopingVoicesUpdateWithoutAllocatingAndNoMoreStart) {
    bank.events["ogg"] = {
        {Action::Play, &bank.root.addSound("Ogg", addOggTone(440, 0.05), SoundNode::forever)}};
    bank.events["raw"] = {{Action::Play, &bank.root.addSound("Raw", beep, SoundNode::forever)}};
    bank.events["timer"] = {{Action::Play, &bank.root.addSound("Timer", beep, 200)}};
    startOpenAl();
    // This makes 14 "ogg" and 13 "raw" voices, with "timer" as the 28th, so the next "ogg" finds
    // none free.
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
    // The timer's 200 passes of 10 ms end after about two seconds, which ends the wait. The list's
    // size is read directly because voices() builds strings, which would be counted.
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
    // The surround sound loops forever, yet a single failed call ends it. The empty and the
    // unreadable sound end without one.
    EXPECT_EQ(log.count("OpenAL call failed"), 1u) << log.text();
}

TEST_F(Output, AContainerGoesOnWhereASoundsChunksCannotBeRead) {
    SoundNode& chain = bank.root.add(SoundNode::Sequence, "Chain");
    chain.continuous = true;
    addSound(chain, "Beep");
    chain.addSound("Long", bank.addPcm(builder::tone(440, 0.5, 5)), SoundNode::forever);
    bank.events["long"] = {{Action::Play, &chain}};
    startOpenAl();
    // The file is cut only now, because the engine refuses one that is too short when it starts.
    // What is left still holds "Beep", which the bank got first.
    std::filesystem::resize_file(data.path(SoundBank::chunksPath), 2 * streamChunkSize);
    post("long");
    // The endless "Long" would never make way by itself, so seeing "Beep" after it shows that the
    // container has gone round.
    for (char const* name : {"Long", "Beep"}) {
        EXPECT_TRUE(updateUntil([&] { return voices() == Names{name}; }));
    }
    EXPECT_EQ(log.count("The rest of the sound can't be read: Long"), 1u) << log.text();
}

TEST_F(Output, AContainerTriesASoundThatCannotBePlayedOnceASecond) {
    SoundNode& chain = bank.root.add(SoundNode::Sequence, "Chain");
    chain.continuous = true;
    builder::Samples surround = builder::tone(440, 0.5, 0.1);
    surround.channels = 6;
    chain.addSound("Surround", bank.addPcm(surround));
    bank.events["bad"] = {{Action::Play, &chain}};
    startOpenAl();
    post("bad");
    ASSERT_TRUE(updateUntil([&] { return log.contains("OpenAL call failed"); }));
    // 30 frames of 100 ms are three seconds: the first try and one more for each second make the
    // limit of 4. Trying in each frame would log about 30.
    for (int frame = 0; frame < 30; ++frame) {
        pass(100);
    }
    EXPECT_LE(log.count("OpenAL call failed"), 4u) << log.text();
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
        // Of 30 voices, 20 get a source. If the 10 others stayed busy, the limit of 28 would be
        // reached after 8 of them and the rest would fail with another message. The second round
        // shows that stopping gives the sources back.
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
    // The first update comes too soon for the chunks, yet the voice stays and waits.
    EXPECT_TRUE(log.contains("Streamer was too slow to get all needed data"));
    EXPECT_EQ(voices(), Names({"Long"}));

    // Sources are numbered from 1, and the first voice has the first.
    auto const sourceIs = [](ALint wanted) {
        ALint state = 0;
        alGetSourcei(1, AL_SOURCE_STATE, &state);
        return state == wanted;
    };
    ASSERT_TRUE(updateUntil([&] { return sourceIs(AL_PLAYING); }));
    // Waits without updates, so that nothing refills the buffers and the source runs dry.
    ASSERT_TRUE(support::waitUntil([&] { return sourceIs(AL_STOPPED); }));
    EXPECT_TRUE(updateUntil([&] { return sourceIs(AL_PLAYING); }));
    EXPECT_TRUE(log.contains("Small sound lag appeared: Long"));
}

TEST_F(Output, EachBufferOfALoopLastsForSomeFrames) {
    bank.events["loop"] = {
        {Action::Play,
         &bank.root.addSound("Loop", bank.addPcm(builder::tone(440, 0.5, 0.1)), SoundNode::forever)}};
    startOpenAl();
    post("loop");
    // Buffers are numbered from 1, and the first voice has the first two.
    auto const sizeOf = [](ALuint buffer) {
        ALint size = 0;
        alGetBufferi(buffer, AL_SIZE, &size);
        return size;
    };
    ASSERT_TRUE(updateUntil([&] { return sizeOf(1) > 0 && sizeOf(2) > 0; }));
    // A buffer that ended where the sound does could hold just its last few bytes and run out
    // between two frames, so it has to go on from the loop's start.
    EXPECT_GE(std::min(sizeOf(1), sizeOf(2)), ALint(streamChunkSize));
}

TEST_F(Output, EightBitStereoIsHandedOverAsSuch) {
    builder::Samples samples = builder::tone(440, 0.5, 0.1);
    samples.channels = 2;
    uint16_t const index = bank.addPcm(samples);
    bank.events["old"] = {{Action::Play, &bank.root.addSound("Old", index, SoundNode::forever)}};
    startOpenAl();
    // The loaded header is changed after the start has read it and before a voice uses it. The
    // bytes themselves stay as they were, which doesn't matter here, as only the format that
    // reaches OpenAL is checked.
    static_cast<SoundDataWAV&>(*SoundHeaders::s_headers[index]).bitsPerSample = 8;
    post("old");
    ALint size = 0, bits = 0, channels = 0;
    // Buffers are numbered from 1.
    EXPECT_TRUE(updateUntil([&] {
        alGetBufferi(1, AL_SIZE, &size);
        return size > 0;
    }));
    alGetBufferi(1, AL_BITS, &bits);
    alGetBufferi(1, AL_CHANNELS, &channels);
    EXPECT_EQ(std::pair(bits, channels), std::pair(8, 2));
}

TEST_F(Output, WithoutADeviceEventsAreProcessedInSilence) {
    setenv("ALSOFT_DRIVERS", "none", true);
    bank.events["beep"] = {{Action::Play, &addSound(bank.root, "Beep")}};
    startOpenAl();
    post("beep");
    // The event is still carried out as far as asking for a voice, which is where the second error
    // comes from.
    EXPECT_FALSE(SoundEngine::initialized());
    EXPECT_EQ(log.texts(ovs::MSG_ERROR),
              Names({"Can't create OpenAL device", "Can't create sound instance: out of free instances."}));
}

TEST_F(Output, LosingTheDeviceEndsAllSoundUntilItIsBack) {
    std::string const file = data.path("output.wav");
    // Writing to /dev/full fails for lack of space, which ends up as a lost device. Removing the
    // link later lets the driver create an ordinary file under the same name.
    std::filesystem::create_symlink("/dev/full", file);
    setenv("ALSOFT_CONF", data.write("openal.conf", "[wave]\nfile=" + file + "\n").c_str(), true);
    setenv("ALSOFT_DRIVERS", "wave", true);
    bank.events["hum"] = {
        {Action::Play, &bank.root.addSound("Hum", addOggTone(440, 0.5), SoundNode::forever)}};
    startOpenAl();
    post("hum");
    EXPECT_TRUE(updateUntil([] { return !SoundEngine::initialized() && voices().empty(); }));
    post("hum");
    EXPECT_EQ(voices(), Names());
    EXPECT_EQ(log.count("The sound device is gone"), 1u) << log.text();

    std::filesystem::remove(file);
    // The engine opens the device again during its updates. The earlier voices have ended, so it
    // takes a new event to hear something.
    EXPECT_TRUE(updateUntil([] { return SoundEngine::initialized(); }));
    post("hum");
    EXPECT_TRUE(updateUntil([] { return firstSourceOffset() > 0; }));
}

TEST_F(Output, StandsStillWhileSuspended) {
    bank.events["long"] = {{Action::Play, &bank.root.addSound("Long", bank.addPcm(builder::tone(440, 0.5, 5)),
                                                              SoundNode::forever)}};
    startOpenAl();
    post("long");
    ASSERT_TRUE(updateUntil([] { return firstSourceOffset() > 0; }));
    SoundEngine::suspend();
    ALint const offset = firstSourceOffset();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    EXPECT_EQ(firstSourceOffset(), offset);
    SoundEngine::resume();
    // There are no updates here, so the resumed mixer alone has to move on through the queued
    // buffers.
    EXPECT_TRUE(support::waitUntil([&] { return firstSourceOffset() > offset; }));
}

TEST_F(Output, ClosesThoughTheSystemsClockWasSetBack) {
    bank.events["hum"] = {{Action::Play, &bank.root.addSound("Hum", addOggTone(440, 5), SoundNode::forever)}};
    startOpenAl();
    post("hum");
    ASSERT_TRUE(updateUntil([] { return firstSourceOffset() > 0; }));
    secondsSetForward = -3600;
    ALint const offset = firstSourceOffset();
    // Makes sure that the mixer has run under the changed clock before it is told to stop. The
    // offset may also fall, as it counts from the start of the queue, which played buffers leave.
    ASSERT_TRUE(updateUntil([&] { return firstSourceOffset() != offset; }));
    SoundEngine::term();
}

/// The gapless stretches of a recording. A busy machine may starve the voices, which only adds silence.
std::vector<support::Recording> stretchesOf(support::Recording const& recording) {
    return recording.sounds(/*minGap=*/0.005);
}

// Leaves out the silence between stretches, so a starved voice still adds up to its full length.
double playingTimeOf(support::Recording const& recording) {
    double seconds = 0;
    for (support::Recording const& stretch : stretchesOf(recording)) {
        seconds += stretch.duration();
    }
    return seconds;
}

// Pitch and level are best measured where no gap interferes. A silent recording comes back whole,
// as there is no stretch to choose.
support::Recording longestStretchOf(support::Recording const& recording) {
    std::vector<support::Recording> const stretches = stretchesOf(recording);
    return stretches.empty() ? recording
                             : *std::ranges::max_element(stretches, {}, &support::Recording::duration);
}

/// Writes down what is heard. Nothing here depends on how far the mixer keeps up with the clock.
class RecordedOutput : public Output {
protected:
    RecordedOutput() {
        setenv("OSP_AUDIO_OUT", _path.c_str(), true);
        platform::setUpOpenAl();
    }

    /// The first voice has the first source.
    static ALint querySource(ALenum what) {
        ALint value = 0;
        alGetSourcei(1, what, &value);
        return value;
    }

    // Measures time by what has been written, 176400 bytes a second, so half a second is 88200
    // bytes more, however slowly the mixer gets there.
    bool updateWhileRecording(double seconds) {
        constexpr double bytesPerSecond = 44100 * 2 * sizeof(int16_t);
        double const end = std::filesystem::file_size(_path) + seconds * bytesPerSecond;
        return updateUntil([&] { return std::filesystem::file_size(_path) >= end; });
    }

    /// All that was heard since the start, up to the end of the last voice.
    support::Recording finish(uint64_t millisecondsEach = 1) {
        EXPECT_TRUE(updateUntil([] { return voices().empty(); }, millisecondsEach));
        // Closes the device first, so that the file is complete when it is read.
        SoundEngine::term();
        return support::Recording::load(_path);
    }

private:
    // Created empty, since file_size() throws for a missing file.
    std::string const _path = data.write("out.wav", "");
};

TEST_F(RecordedOutput, LastsAndSoundsAsDescribedAndAPauseLosesNothing) {
    SoundNode& shifted = bank.root.addSound("Shifted", bank.addPcm(builder::tone(440, 0.5, 0.15)));
    shifted.defaults = {{0, -1200, -6}};
    bank.events["counted"] = {{Action::Play, &bank.root.addSound("Counted", addOggTone(440, 0.5), 3)}};
    bank.events["shifted"] = {{Action::Play, &shifted}};
    bank.events["held"] = {{Action::Play, &bank.root.addSound("Held", addOggTone(660, 2))}};
    bank.events["pause"] = {{Action::PauseAll}};
    bank.events["resume"] = {{Action::ResumeAll}};

    startOpenAl();
    post("counted");
    support::Recording const plain = finish();
    EXPECT_NEAR(support::cents(longestStretchOf(plain).pitch(), 440), 0, 5);
    EXPECT_NEAR(playingTimeOf(plain), 3 * 0.5, 0.05);

    startOpenAl();
    post("shifted");
    support::Recording const changed = longestStretchOf(finish());
    // -1200 cents halve 440 Hz to 220, and -6 dB is a factor of about 0.5.
    EXPECT_NEAR(support::cents(changed.pitch(), 220), 0, 5);
    EXPECT_NEAR(changed.level() / longestStretchOf(plain).level(), 0.5, 0.05);

    startOpenAl();
    post("held");
    ASSERT_TRUE(updateUntil([] { return querySource(AL_SOURCE_STATE) == AL_PLAYING; }));
    ASSERT_TRUE(updateWhileRecording(0.5));
    post("pause");
    ASSERT_TRUE(updateWhileRecording(0.5));
    post("resume");
    support::Recording const interrupted = finish();
    // The pause of 0.5 s has to show as a gap, yet the parts together still last 2 s.
    EXPECT_GE(interrupted.sounds(/*minGap=*/0.3).size(), 2u);
    EXPECT_NEAR(support::cents(longestStretchOf(interrupted).pitch(), 660), 0, 5);
    EXPECT_NEAR(playingTimeOf(interrupted), 2, 0.05);
}

TEST_F(RecordedOutput, IsAsFarInAFadeAsTheClock) {
    // The voice's two buffers hold all of it, so it can't run dry.
    auto const wave = [](double time) { return 0.5 * builder::sine(440, time); };
    SoundNode& brief = bank.root.addSound("Brief", bank.addPcm(builder::synthesise(0.6, wave, 11025)));
    // Plays, starts to fade out and pauses at once, so that the voice can fill its buffers unheard
    // while the clock stands still.
    bank.events["prepare"] = {
        {Action::Play, &brief}, {.kind = Action::Stop, .target = &brief, .fadeMs = 1500}, {Action::PauseAll}};
    bank.events["resume"] = {{Action::ResumeAll}};
    double fullLevel = 0;
    for (auto const& [elapsed, gain] : {std::pair(0, 1.0), {750, 0.5}, {1350, 0.1}}) {
        startOpenAl();
        post("prepare");
        ASSERT_TRUE(updateUntil([] { return querySource(AL_BUFFERS_QUEUED) == 2; }, 0));
        // The fade follows the clock even though the voice is paused: after 750 of 1500 ms half is
        // left, after 1350 a tenth.
        pass(elapsed);
        post("resume");
        // A starved mixer can be late with a new voice's gain, but only at its very start.
        double const level = longestStretchOf(finish(0)).part(0.1, 0.5).level();
        // The step of 0 in finish() has held the gain while the sound played out. The first round,
        // with nothing elapsed, sets the full level that the later ones are compared with.
        fullLevel = std::max(fullLevel, level);
        EXPECT_NEAR(level / fullLevel, gain, 0.01);
    }
}

TEST_F(Output, AScriptsEventsSoundAsDescribed) {
    bank.parameters["Level"] = {0.25f, 0, 1};
    bank.events["hum"] = {
        {Action::Play, &bank.root.addSound("Hum", addOggTone(440, 0.5), SoundNode::forever)}};
    support::GameRun game;
    for (auto const& [path, bytes] : bank.files()) {
        game.writeData(path, bytes);
    }
    ASSERT_TRUE(game.runScript("tests/sound2/Listen.lua"));
    EXPECT_NEAR(support::cents(longestStretchOf(game.audio()).pitch(), 440), 0, 5) << game.output();
}

#ifndef __arm__ // The emulated programs have no window.
TEST_F(Output, OfTheGameStandsStillInTheBackground) {
    // The voice's two buffers hold two seconds of it.
    auto const wave = [](double time) { return 0.5 * builder::sine(440, time); };
    SoundNode& hum =
        bank.root.addSound("Hum", bank.addPcm(builder::synthesise(5, wave, 4000)), SoundNode::forever);
    bank.events["hum"] = {{Action::Play, &hum}};
    support::GameRun game;
    for (auto const& [path, bytes] : bank.files()) {
        game.writeData(path, bytes);
    }
    // Ten frames let the voice get under way before the test hides the window.
    game.writeData("scripts/startup.lua", R"(
        gm.MusicController.get():fireEvent("hum")
        startThread(function()
            for frame = 1, 10 do
                Wait()
            end
            print("it hums")
        end))");
    support::VirtualDesktop desktop(640, 360);
    desktop.host(game);
    game.setVariable("OSP_AUDIO_OUT", std::nullopt);
    support::Process& process = game.start("");
    ASSERT_TRUE(game.waitForOutput("it hums")) << game.output();
    desktop.focusWindow("velmora");
    desktop.xdotool("windowunmap --sync WINDOW");
    // Longer than the two seconds that are queued, so a source that played on would run dry and
    // the lag would be logged.
    std::this_thread::sleep_for(std::chrono::seconds(3));
    desktop.xdotool("windowmap --sync WINDOW");
    desktop.closeWindow();
    EXPECT_EQ(process.wait(), 0);
    EXPECT_THAT(game.output(), Not(HasSubstr("Small sound lag appeared")));
}
#endif

TEST(SilentGame, RunsOnAndSaysWhy) {
    using builder::SoundBank;
    std::pair<char const*, std::function<void(support::GameRun&)>> const cases[] = {
        {"Can't open sound chunks file", [](auto& game) { game.removeData("sound2"); }},
        {"too short for its sounds", [](auto& game) { game.writeData(SoundBank::chunksPath, "x"); }},
        {"The sound banks can't be used", [](auto& game) { game.writeData(SoundBank::projectPath, "x"); }},
    };
    // Each case spoils a new game's files before it runs. The script then has to get through an
    // event and three frames without sound, and the output must name the reason.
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
