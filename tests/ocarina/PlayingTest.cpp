/*
 * Plays the whole application and judges it by its sound and its pictures. Calls on `Player` or
 * `Events` only collect a script; `play` runs the application with it, and afterwards `app` gives
 * access to the recorded audio, the screenshots, the output and the files. Several runs in one
 * test share the same root folder, so settings carry over from one to the next. Two tests work
 * differently: one builds the application inside the test process to reach callbacks that no
 * script triggers, and one operates a real window on a virtual desktop.
 */
#include "apps/ocarina/SorvintaApp.h"
#include "platform/controls/Frame.h"
#include "platform/host/InputEvent.h"
#include "platform/host/Session.h"
#include "platform/media/Wav.h"
#include "tests/ocarina/Sorvinta.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/program/VirtualDesktop.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <numbers>
#include <random>

using support::isNear;
using support::Recording;
using testing::HasSubstr;

namespace {

/// By the covered holes, in semitones from A4.
constexpr int notes[16] = {3, -8, 2, -6, 0, -4, -1, -5, 1, -12, -14, -10, -2, -7, -3, -9};

// The parameter is the first of four neighbouring fingerings. The instances 0, 4, 8 and 12
// together go through all 16 entries of `notes`.
struct Fingerings : Sorvinta, testing::WithParamInterface<unsigned> {};

} // namespace

TEST_P(Fingerings, BlownNotesAreInTune) {
    Player player;
    // Each note is blown separately, with a stop in between, so that the recording falls apart
    // into exactly four sounds.
    for (unsigned i = 0; i < 4; ++i) {
        player.cover(GetParam() + i).blow().stopBlowing();
    }
    play(player);
    auto const sounds = app.audio().sounds();
    ASSERT_EQ(sounds.size(), 4u);
    for (unsigned i = 0; i < 4; ++i) {
        SCOPED_TRACE(GetParam() + i);
        expectNote(sounds[i], notes[GetParam() + i]);
        EXPECT_GT(sounds[i].level(), 0.2);
    }
}

INSTANTIATE_TEST_SUITE_P(Sorvinta, Fingerings, testing::Values(0, 4, 8, 12));

TEST_F(Sorvinta, AWeakBreathMovesTheMeterButSoundsNothing) {
    play(Player().shot("rest.png").cover(1).blow("weak.wav").shot("weak.png"));
    EXPECT_EQ(app.audio().peak(), 0);
    // The hint to blow must stay for a player whose breath has not yet made a sound.
    EXPECT_THAT(settings(), Not(HasSubstr("FirstBlow")));

    auto const rest = app.shot("rest.png");
    auto const weak = app.shot("weak.png");
    support::Picture::Area const meter{190, 1120, 420, 64};
    EXPECT_EQ(rest.count({255, 255, 255}, meter), 0);
    EXPECT_GT(weak.count({255, 255, 255}, meter), 300);
    // The point lies 92 pixels to the right of the hole's centre: outside the hole at rest, inside
    // it once it has swollen.
    EXPECT_THAT(rest.at(230 + 92, 402), isNear(defaultBack));
    EXPECT_THAT(weak.at(230 + 92, 402), isNear(defaultHole)) << "a covered hole swells";
}

TEST_F(Sorvinta, OneBreathIsOneNoteHoweverGentleOrGusty) {
    constexpr int sampleRate = 8000;
    // Breath is a low noise.
    constexpr int samplesPerValue = 4;
    constexpr double seconds = 1.5;
    constexpr double pause = 0.5;
    constexpr double hum = 0.12;
    // On a busy machine, the recording runs behind.
    constexpr int reserveMilliseconds = 2500;
    struct Breath {
        double strength;
        double gusts;
    };
    // The gusts vary the strength three times a second: the last breath swings between 0.3 * 0.5 =
    // 0.15 and 0.3 * 1.5 = 0.45. None of these dips may split a note.
    Breath const breaths[] = {{0.09, 0}, {0.12, 0}, {0.12, 0.3}, {0.3, 0.5}};

    // A fixed seed gives the same noise on every run.
    std::minstd_rand random(1);
    std::normal_distribution<double> noise;
    std::vector<float> heard;
    for (auto const& [strength, gusts] : breaths) {
        for (double time = 0; time < seconds; time += static_cast<double>(samplesPerValue) / sampleRate) {
            double const gust = 1 + gusts * std::sin(2 * std::numbers::pi * 3 * time);
            // Normally distributed values have no bounds, so peaks beyond full scale are cut off.
            double const value = std::clamp(strength * gust * noise(random), -1.0, 1.0);
            heard.insert(heard.end(), samplesPerValue, static_cast<float>(value));
        }
        // A room is never silent, and the ocarina itself is heard in it.
        for (int i = 0; i < pause * sampleRate; ++i) {
            // The hum's peak of 0.12 is as high as the typical strength of the gentler breaths, so
            // loudness alone cannot tell a pause from a breath.
            heard.push_back(static_cast<float>(hum * std::sin(2 * std::numbers::pi * 50 * i / sampleRate)));
        }
    }
    Recording(sampleRate, heard).save(app.root().path("breaths.wav"));

    // Four breaths of 1.5 s with pauses of 0.5 s make 8000 ms; the reserve comes on top.
    int const duration = static_cast<int>(1000 * std::size(breaths) * (seconds + pause));
    play(Player().blow("breaths.wav").idle(duration + reserveMilliseconds));
    // This local list hides the table of the same name, which is not needed here.
    auto const notes = app.audio().sounds(0.02);
    EXPECT_EQ(notes.size(), std::size(breaths));
    for (Recording const& note : notes) {
        EXPECT_NEAR(note.duration(), seconds, 0.5);
    }
}

TEST_F(Sorvinta, TheFirstBlowHidesTheHintForGood) {
    play(Player().shot("before.png").blow().shot("after.png"));
    EXPECT_THAT(app.shot("before.png").at(120, 1072), Not(isNear(defaultBack)));
    EXPECT_THAT(app.shot("after.png").at(120, 1072), isNear(defaultBack));
    // A second run on the same root folder: the hint stays hidden only if the first blow was
    // saved.
    play(Player().shot("restarted.png"));
    EXPECT_THAT(app.shot("restarted.png").at(120, 1072), isNear(defaultBack));
}

TEST_F(Sorvinta, AutoPlaySoundsCoveredHolesAndIgnoresBreath) {
    app.root().write("data/info.ini", "[Setup]\nAutoPlay=1\n");
    Player player;
    // The breath comes before any hole is covered, so a sound caused by it would come before or
    // replace the expected note.
    player.blow().cover(2).idle(320);
    play(player.cover(0).idle(200).then("shot auto.png"));
    auto const sounds = app.audio().sounds();
    ASSERT_EQ(sounds.size(), 1u);
    // Fingering 2 is held for 320 ms, so the first 0.3 s contain nothing of what follows when the
    // hole is opened.
    expectNote(sounds[0].part(0, 0.3), notes[2]);
    EXPECT_THAT(app.shot("auto.png").at(400, 1152), isNear(defaultBack)) << "no meter";
}

TEST_F(Sorvinta, SwitchingAutoPlayCountsForFingersThatAreAlreadyDown) {
    Player player;
    // The touch at (600, 230) switches auto-play, here on and in the next line off, while the
    // finger from `cover(2)` stays down throughout.
    player.cover(2).openSettings().press(600, 230).back().shot("auto.png").idle(320);
    play(player.openSettings().press(600, 230).back().shot("blown.png").idle(1500));
    Recording const audio = app.audio();
    auto const sounds = audio.sounds();
    ASSERT_EQ(sounds.size(), 1u);
    expectNote(sounds[0], notes[2]);
    EXPECT_EQ(audio.part(audio.duration() - 0.2, audio.duration()).peak(), 0) << "it ends with auto-play";
    EXPECT_THAT(app.shot("auto.png").at(120, 1072), isNear(defaultBack)) << "no hint to blow";
    // Nobody has blown yet, so the hint returns as soon as auto-play is off.
    EXPECT_THAT(app.shot("blown.png").at(120, 1072), Not(isNear(defaultBack)));
}

TEST_F(Sorvinta, AHeldNoteRepeatsWithoutAClick) {
    play(Player().cover(10).blow().wait(4500));
    Recording const audio = app.audio();
    auto const sounds = audio.sounds(2);
    ASSERT_EQ(sounds.size(), 1u);
    ASSERT_GT(sounds[0].duration(), 4.2) << "a sample lasts four seconds";
    // The end, 100 s, lies far beyond the recording, so this is its last 0.2 s: the pitch must
    // still be right after the sample has started over.
    expectNote(sounds[0].part(sounds[0].duration() - 0.2, 100), notes[10]);
    // A badly joined repetition would show as a jump between neighbouring samples.
    EXPECT_LT(audio.largestStep(), 0.06);
}

TEST_F(Sorvinta, WhateverStopsTheMicrophoneEndsABlownNote) {
    struct Case {
        void (*leave)(Player&);
        char const* comeBack;
    };
    // Each entry names a way to leave the ocarina and the one event that returns to it. In the
    // second, the application is in the foreground again but help still covers the ocarina, so the
    // note may return only with the back key.
    Case const cases[] = {
        {[](Player& player) { player.then("background"); }, "foreground"},
        {[](Player& player) { player.openHelp().then("background").then("foreground"); }, "key back"},
        {[](Player& player) { player.openSettings(); }, "key back"},
    };
    for (auto const& [leave, comeBack] : cases) {
        Player player;
        leave(player.blow());
        // The 200 ms in between must be silent for the recording to show two sounds instead of one
        // long one.
        play(player.idle(200).then(comeBack).idle(240));
        EXPECT_EQ(app.audio().sounds(0.15).size(), 2u) << "the breath goes on, and is heard again afterwards";
    }
}

TEST_F(Sorvinta, BreathCountsOnlyWhileTheScreenIsOn) {
    setenv("OSP_APP_ROOT", app.root().path().c_str(), true);
    setenv("OSP_HEADLESS", "1", true);
    platform::Session& session = platform::Session::instance();
    ocarina::SorvintaApp sorvinta;
    sorvinta.OnAppInitialized();
    session.deliver(platform::event::Visibility{true});
    auto const* const hint = sorvinta.GetAppFrame()->GetControl("IDC_LABEL_ICON_BLOW", true);
    // The hint disappears with the first blow, which makes it a sign of heard breath that needs no
    // audio.
    auto const isBlown = [&] { return !hint->GetShowState(); };

    // A desktop's screen never goes off, so nobody but this test calls these two.
    sorvinta.OnScreenOff();
    auto const breath = platform::readWav(app.root().path("strong.wav"));
    session.deliver(platform::event::MicrophoneSound{std::make_shared<platform::Sound const>(*breath)});
    // Waits in vain on purpose: the breath is delivered while the screen is off and must have no
    // effect.
    EXPECT_FALSE(session.runUntil(isBlown, std::chrono::milliseconds(300)));
    sorvinta.OnScreenOn();
    // The sound is not delivered again, so turning the screen on must be enough to hear it. The
    // minute is only an upper limit, as the wait ends once the hint is gone.
    EXPECT_TRUE(session.runUntil(isBlown, std::chrono::minutes(1)));
    session.close();
}

TEST_F(Sorvinta, ASplashThatEndsInTheBackgroundLeavesTheMicrophoneOff) {
    // The splash is left to run out by itself while breath is coming in. Its end must not start
    // the microphone, as nothing has brought the application back to the foreground.
    play(support::Events().then("background").then("mic strong.wav").idle(3600).then("shot main.png"));
    EXPECT_EQ(app.audio().peak(), 0);
    EXPECT_THAT(app.shot("main.png").at(10, 10), isNear(defaultBack)) << "the splash has ended";
}

TEST_F(Sorvinta, MissingOrDamagedSamplesLeaveOnlyTheirNotesSilent) {
    // Open holes give 3 semitones above A4, which is octave 5, semitone 0; fingering 1 gives 8
    // below, which is octave 4, semitone 1. One sample is gone and the other is cut to 200 bytes,
    // so both notes blown first are silent, and fingering 5 must make the only sound.
    std::filesystem::remove(app.root().path("data/ocarina_5_00.ogg"));
    app.root().write("data/ocarina_4_01.ogg", app.root().read("data/ocarina_4_01.ogg").substr(0, 200));
    Player player;
    player.blow().cover(1).idle(120);
    play(player.cover(5).idle(320));
    auto const sounds = app.audio().sounds();
    ASSERT_EQ(sounds.size(), 1u);
    expectNote(sounds[0], notes[5]);
    EXPECT_THAT(app.output(), HasSubstr("ocarina_5_00.ogg: file not found"));
}

TEST_F(Sorvinta, IsPlayedInAWindowWithMouseAndSpaceBarThoughThereIsNoMicrophone) {
    support::VirtualDesktop desktop(1000, 712);
    desktop.host(app);
    support::Process& process = app.start("");
    auto const window = desktop.focusWindow("sorvinta");
    // The hole's exact colour appears once the splash has given way; clicks sent earlier would
    // miss the holes.
    ASSERT_TRUE(support::waitUntil([&] {
        return desktop.picture().at(window.x + 115, window.y + 215).distanceTo(defaultHole) == 0;
    })) << "the splash ends by itself";

    // A right click keeps its hole covered after the pointer has moved on, and the left button
    // covers another while it is held. Together they make fingering 12 = 4 + 8.
    desktop.xdotool(
        "mousemove --window WINDOW 115 345 click 3 mousemove --window WINDOW 245 345 mousedown 1");
    desktop.xdotool("keydown space");
    // Escape ends the application, so enough sound for measuring the pitch has to be recorded
    // first.
    ASSERT_TRUE(support::waitUntil([&] {
        auto const sounds = app.audio().sounds();
        return !sounds.empty() && sounds[0].duration() > 0.3;
    }));
    desktop.xdotool("key Escape");
    EXPECT_EQ(process.wait(), 0) << app.output();
    expectNote(app.audio().sounds().at(0), notes[12]);
    EXPECT_THAT(app.output(), HasSubstr("there is no microphone"));
}
