/*
 * Checks the ocarina's parts one by one inside the test process: the helpers in `NLib`, the sample
 * player, the breath detector, a single hole, and the forms. The `Ocarina` fixture supplies a root
 * folder of its own, into which tests write settings, pictures and sounds before the code under
 * test reads them. Anything driven by timers or player events moves on only while `runUntil` or
 * `runFor` handles events. Small listener types record the callbacks, so that their order and
 * number can be compared.
 */
#include "apps/ocarina/BaseForm.h"
#include "apps/ocarina/FormSplash.h"
#include "apps/ocarina/MikeInputCheck.h"
#include "apps/ocarina/NHole.h"
#include "apps/ocarina/PitchPlayer.h"
#include "apps/ocarina/UserEvents.h"
#include "platform/app/App.h"
#include "platform/base/Numbers.h"
#include "platform/controls/Header.h"
#include "platform/host/InputEvent.h"
#include "tests/support/installation/Installation.h"
#include "tests/support/program/Process.h"
#include "tests/support/recording/Recording.h"

#include <cairo.h>

#include <csignal>
#include <sys/resource.h>

using namespace ocarina;
using testing::ElementsAre;
using Ocarina = support::Installation;

TEST_F(Ocarina, SettingsAreReadLenientlyAndFallBackOnTheirDefaults) {
    constexpr Color fallback{9, 8, 7, 6};
    Color color;
    // A missing key returns false but still fills in the fallback, so callers may use the colour
    // without looking at the result.
    EXPECT_FALSE(NLib::GetRegColor("Setup", "Color", color, fallback));
    EXPECT_EQ(color, fallback);

    // Each part is read by its position, and a missing, empty or unreadable one becomes 255, not
    // the fallback's part. 300 wraps to 300 - 256 = 44. In the last text the empty third field
    // keeps its place, so 4 becomes the alpha, and 5 is ignored.
    std::pair<char const*, Color> const cases[] = {{"1,2,3,4", {1, 2, 3, 4}},
                                                   {"10,20", {10, 20, 255, 255}},
                                                   {"300,0,0,0", {44, 0, 0, 0}},
                                                   {"1,x,,4,5", {1, 255, 255, 4}}};
    for (auto const& [text, expected] : cases) {
        EXPECT_TRUE(NLib::SetRegString("Setup", "Color", text));
        EXPECT_TRUE(NLib::GetRegColor("Setup", "Color", color, fallback));
        EXPECT_EQ(color, expected) << text;
    }
}

TEST_F(Ocarina, ASettingThatCannotBeWrittenIsReportedAndLeavesTheOldOne) {
    String const path = root.path("other.ini");
    ASSERT_TRUE(NLib::SetRegInt(path, "Setup", "Number", 1));
    EXPECT_FALSE(NLib::SetRegInt(path, "Setup", "", 2));
    EXPECT_FALSE(NLib::SetRegInt(path, "", "Number", 2));

    // As if the disk were full.
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    rlimit const full{4, usual.rlim_max};
    // A write beyond the file size limit raises this signal, which ends the process by default.
    // Ignored, it lets the write fail with an error that can be reported.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    bool const isWritten = NLib::SetRegInt(path, "Setup", "Number", 2);
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(isWritten);

    int number = 0;
    // The fallback 5 would show up if the failed write had emptied or cut the file.
    EXPECT_TRUE(NLib::GetRegInt(path, "Setup", "Number", number, 5));
    EXPECT_EQ(number, 1);
}

TEST_F(Ocarina, ArithmeticHelpers) {
    EXPECT_EQ(NLib::Random(4, 4), 4);
    for (int i = 0; i < 100; ++i) {
        // The bounds may come in either order; the lower one is included and the upper one is not,
        // so 1 never appears.
        EXPECT_THAT(NLib::Random(1, -2), testing::AnyOf(-2, -1, 0));
    }
    // The seeds 0 and 1 give the same numbers.
    long long ticks = 0;
    // Repeats until the clock shows the same tick before and after the seeding, because only then
    // is `ticks` surely the seed that was used.
    do {
        ticks = NLib::GetTicks();
        NLib::InitRandom();
    } while (ticks < 2 || NLib::GetTicks() != ticks);
    int const drawn = NLib::Random(1'000'000, 0);
    Utility::Math::Srand(static_cast<unsigned>(ticks));
    EXPECT_EQ(NLib::Random(1'000'000, 0), drawn) << "the time is the seed";

    NLib::SetBasePitchHertz(440);
    // Semitones count from C, and A4 is octave 4, semitone 9. C5 lies 3 semitones above it: 440 *
    // 2^(3/12) = 523.251. B3 lies 10 below: 440 * 2^(-10/12) = 246.942.
    EXPECT_NEAR(NLib::NoteFrequency(5, 0), 523.251, 0.001);
    EXPECT_NEAR(NLib::NoteFrequency(3, 11), 246.942, 0.001);
    EXPECT_EQ(NLib::GetNoteName(10), "A#");
    EXPECT_EQ(NLib::GetNoteName(12), "");

    // The size is taken in by `InitScreenMetrics`, so the variable can go again right after it.
    setenv("OSP_SCREEN", "720x1280", true);
    NLib::InitScreenMetrics();
    unsetenv("OSP_SCREEN");
    EXPECT_EQ(NLib::GetFontSizeNormal(), 24);
    // Widths grow by 720 / 480 = 1.5 and heights by 1280 / 800 = 1.6. Fractions are cut, not
    // rounded: 239 * 1.5 = 358.5 gives 358, and 3 * 1.6 = 4.8 gives 4.
    EXPECT_EQ(NLib::ScaleRect480x800({240, 400, 48, 80}), (Rectangle{360, 640, 72, 128}));
    EXPECT_EQ(NLib::ScalePoint480x800({1, 399}), (Point{1, 638}));
    EXPECT_EQ(NLib::ScaleDimension480x800({239, 3}), (Dimension{358, 4}));

    // The ringtone volume runs to 15 and the player's to 99, with fractions cut: 1 * 99 / 15 = 6.6
    // gives 6.
    for (auto const& [ringtone, volume] : {std::pair{15, 99}, {10, 66}, {1, 6}}) {
        root.write("data/phone-settings.ini",
                   "[Settings]\nsound.ringtone.volume=" + std::to_string(ringtone));
        EXPECT_EQ(NLib::GetPlayerVolume(), volume);
    }
}

TEST_F(Ocarina, ThePhonesSettingsAreReadEachByItsOwnKey) {
    // The volumes all differ, so a getter that reads a neighbour's key is caught. A value that is
    // no number counts as 0.
    root.write("data/phone-settings.ini", "[Settings]\nlocation.gps=0\nsound.silentmode=1\n"
                                          "sound.media.volume=1\nsound.system.volume=2\n"
                                          "sound.notification.volume=3\nsound.ringtone.volume=loud");
    EXPECT_FALSE(NLib::IsGpsEnabled());
    EXPECT_TRUE(NLib::IsSilentMode());
    EXPECT_EQ(NLib::GetMediaVolume(), 1);
    EXPECT_EQ(NLib::GetSystemVolume(), 2);
    EXPECT_EQ(NLib::GetNotificationVolume(), 3);
    EXPECT_EQ(NLib::GetRingtoneVolume(), 0);
    EXPECT_FALSE(NLib::GetSettingBool("no.such.key"));
}

TEST_F(Ocarina, ResizingTakesTheNearestPixels) {
    Bitmap source;
    source.Construct({2, 2});
    std::ranges::copy(std::array{1, 2, 3, 4}, source.Lock().begin());
    auto const resized = NLib::ResizeBitmap(source, {3, 3});
    // Target column x takes source column x * 2 / 3, cut to a whole number: 0, 0, 1. Rows work the
    // same way, so the first source row appears twice.
    EXPECT_THAT(std::vector(resized->Lock().begin(), resized->Lock().end()),
                ElementsAre(1, 1, 2, 1, 1, 2, 3, 3, 4));
    // An empty target size gives no bitmap at all, so callers must expect null.
    EXPECT_EQ(NLib::ResizeBitmap(source, {0, 3}), nullptr);
}

TEST_F(Ocarina, OnlyPngFilesKeepTheirAlpha) {
    Bitmap white;
    white.Construct({1, 1});
    // White at half opacity, with the colour already multiplied by the alpha, as cairo stores it.
    white.Lock()[0] = 0x80808080;
    white.Unlock();
    cairo_surface_write_to_png(white.GetSurface(), root.path("half.png").c_str());
    for (char const* name : {"res/half.png", "res/half.jpg"}) {
        // Both files hold the same PNG bytes, so only the extension in the name can make the
        // difference below.
        root.write(name, root.read("half.png"));
    }
    EXPECT_EQ(NLib::DecodeBitmap("half.png")->Lock()[0], 0x80808080);
    EXPECT_EQ(FormSplash::DecodeResourceImage("half.png")->Lock()[0], 0x80808080);
    // The alpha is dropped and 0x80 passes through 5, 6 and 5 bits: red and blue keep 16, which
    // widens to 0x84, and green keeps 32, which widens to 0x82.
    EXPECT_EQ(FormSplash::DecodeResourceImage("half.jpg")->Lock()[0], 0xFF848284) << "in 16 bits";
}

TEST_F(Ocarina, AMoveShowsItsControlAndEndsWhereItShould) {
    Container control;
    control.SetShowState(false);
    NLib::AnimateMove(control, {0, 50}, {100, 50}, 40);
    EXPECT_TRUE(control.GetShowState());
    // Checked before any event is handled, so the hidden control must be visible at once. Start
    // and end share y = 50; x is still on its way.
    EXPECT_EQ(control.GetPosition().y, 50);
    EXPECT_TRUE(runUntil([&] { return control.GetPosition() == Point{100, 50}; }));
}

TEST_F(Ocarina, NotesWithoutASamplePlayMiddleC) {
    PitchPlayer player;
    player.Construct();
    // Octave 8 lies above the samples and semitone 12 outside an octave, so both fall back to
    // octave 4, semitone 0.
    for (auto const& [octave, semitone, file] :
         {std::tuple{7, 9, "ocarina_7_09.ogg"}, {8, 0, "ocarina_4_00.ogg"}, {3, 12, "ocarina_4_00.ogg"}}) {
        player.SetPitch(octave, semitone);
        EXPECT_EQ(player.GetFileName().ToUtf8(), file);
    }
}

TEST_F(Ocarina, BreathDetectorMeasuresTheFirstChannelAcrossTheQuietBand) {
    struct Listener : MikeEventListener {
        // The factor turns the reported rate back into the number of swings that the cases below
        // state.
        void OnMikeLevel(int peak, float rate) override { heard = {peak, std::lround(rate * 0.12727273f)}; }
        std::pair<int, long> heard;
    } listener;
    MikeInputCheck detector;
    detector.SetListener(&listener);

    // Samples are unsigned with silence at 128, and 125 to 130 count as quiet. A swing is counted
    // when the sound passes from one side of that band to the other: {200, 128, 127, 50} has one,
    // {125, 130, 125} none, {124, 131} one. The peak is simply the largest sample.
    std::pair<std::vector<std::uint8_t>, std::pair<int, long>> const cases[] = {
        {{200, 50, 200, 50, 200}, {200, 4}}, {{128, 200, 50}, {200, 1}}, {{200, 128, 127, 50}, {200, 1}},
        {{125, 130, 125}, {130, 0}},         {{124, 131}, {131, 1}},     {{}, {0, 0}},
    };
    for (auto const& [samples, expected] : cases) {
        ByteBuffer buffer;
        buffer.Construct(static_cast<int>(2 * samples.size()));
        for (size_t i = 0; i < samples.size(); ++i) {
            buffer.GetBytes()[2 * i] = samples[i];
            // The second channel holds the loudest value, so mixing it in would push every peak to
            // 255.
            buffer.GetBytes()[2 * i + 1] = 255;
        }
        detector.OnAudioInBufferIsFilled(buffer);
        EXPECT_EQ(listener.heard, expected);
    }
}

TEST_F(Ocarina, AHoleAnswersToTheFirstFingerDownAndTheFirstUp) {
    struct Listener : NHoleListener {
        void OnHolePressed(int index) override { calls.push_back(index); }
        void OnHoleReleased(int index) override { calls.push_back(-index); }
        std::vector<int> calls;
    } listener;
    NHole hole;
    // The index must not be 0, or a release, recorded as a negative index, would look like a
    // press.
    hole.SetIndex(3);
    hole.SetListener(&listener);
    hole.SetHoleRect({0, 0, 101, 50});

    hole.OnTouchPressed(hole, {}, {1, 0});
    hole.OnTouchPressed(hole, {}, {2, 0});
    // A pressed hole is drawn 1.3 times as large around the same centre: 101 becomes 131 and 50
    // becomes 65, which moves the corner by 15 and 7 with fractions cut.
    EXPECT_EQ(hole.GetDrawRect(), (Rectangle{-15, -7, 131, 65}));
    // The centre is (50, 25), so the point is 3 and 4 pixels away, and the distance is 5.
    EXPECT_EQ(hole.GetDistanceToCenter({47, 29}), 5);
    // The second finger's release already ends the press although the first one is still down; the
    // later release reports nothing more.
    hole.OnTouchReleased(hole, {}, {2, 0});
    EXPECT_FALSE(hole.IsPressed());
    hole.OnTouchReleased(hole, {}, {1, 0});
    EXPECT_THAT(listener.calls, ElementsAre(3, -3));
}

TEST_F(Ocarina, AFormRepeatsItsSoundUntilItPlaysAnother) {
    struct SoundingForm : BaseForm {
        void OnBackKey() override {}
        void OnPlayerEndOfClip() override {
            ++clipsEnded;
            BaseForm::OnPlayerEndOfClip();
        }
        int clipsEnded = 0;
    } form;
    support::Recording::sine(440, 0.5, 0.05).save(root.path("tone.wav"));
    support::Process({"oggenc", "-Q", "tone.wav"}, {}, root.path(), root.path("tool.log")).wait();
    form.PlaySound(root.path("tone.ogg"));
    // A second end of the clip can only come if the form has started the sound again by itself.
    EXPECT_TRUE(runUntil([&] { return form.clipsEnded == 2; }));
    form.PlaySound("");
    // Leaves time for another end of the clip, which would show that the empty name had not
    // stopped the repetition.
    runFor(200);
    EXPECT_EQ(form.clipsEnded, 2);
}

TEST_F(Ocarina, AFormShownOverACaptureHasATitleItsFingersAndItsDimmedCaller) {
    struct PlainForm : BaseForm {
        PlainForm() { _title = "Title"; }
        void OnBackKey() override {}
        void OnTouchPressed(Control const&, Point const&, TouchEventInfo const&) override { ++fingers; }
        int fingers = 0;
    };
    Tizen::App::UiApp app;
    Frame* const frame = app.AddFrame(std::make_unique<Frame>());
    frame->Construct();
    PlainForm* const caller = frame->AddControl(std::make_unique<PlainForm>());
    caller->Construct(BaseForm::Parts{});
    caller->SetBackgroundColor({200, 100, 0});

    auto form = std::make_unique<PlainForm>();
    // Taken before the form is moved away, because the frame owns it afterwards.
    PlainForm& shown = *form;
    form->Construct(BaseForm::Parts{.title = true});
    caller->ShowFormOverCapture(std::move(form), *caller, {0, 0, 0, 128});
    // Black with alpha 128 leaves 127 / 255 of the caller's colour: 200 becomes 100 (0x64) and 100
    // becomes 50 (0x32).
    EXPECT_EQ(frame->GetCapturedBitmapN()->Lock().back(), 0xFF643200);
    EXPECT_EQ(shown.GetHeader()->GetText(), "Title");

    platform::Session& session = platform::Session::instance();
    session.deliver(platform::event::Visibility{true});
    shown.EnableTouch(true);
    for (unsigned const finger : {1, 2}) {
        // Neither finger is lifted, so the second touch arrives while the first is still down and
        // must be reported as well.
        session.deliver(platform::event::Touch{platform::TouchPhase::Down, finger, {100, 300}});
    }
    EXPECT_EQ(shown.fingers, 2);

    caller->CloseCurrentForm();
    EXPECT_EQ(frame->GetCurrentForm(), caller);
    // The session is a single shared object, so it is closed here rather than left open for later
    // tests.
    session.close();
}

TEST_F(Ocarina, AnIntroPictureThatIsShownEarlyFadesInFromBlack) {
    struct Owner : Container {
        void OnUserEventReceivedN(int id, std::unique_ptr<ArrayList>) override { events.push_back(id); }
        std::vector<int> events;
    } owner;
    Tizen::App::UiApp const app;
    FormSplash splash;
    splash.Construct(&owner);
    splash.SetBackgroundColor(Colors::White);
    splash.ShowIntroImage(0);
    auto const shade = [&] { return splash.GetCapturedBitmapN()->Lock()[0]; };
    EXPECT_EQ(shade(), 0xFF000000);
    EXPECT_TRUE(runUntil([&] { return shade() == 0xFFFFFFFF; }));

    constexpr int skipAction = 101;
    // An action with another id must add no event of its own, as the owner expects exactly one.
    splash.OnActionPerformed(splash, skipAction + 1);
    splash.OnActionPerformed(splash, skipAction);
    runUntil([&] { return !owner.events.empty(); });
    EXPECT_THAT(owner.events, ElementsAre(UserEvent::SplashFinished));
}
