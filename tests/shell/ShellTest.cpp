#include "game/gm/AppStatus.h"
#include "game/gm/GameTimer.h"
#include "os/tizen/LocalNotificationManager.h"
#include "os/tizen/Tackle.h"
#include "tests/shell/ShellFixture.h"
#include "thread/Thread.h"

#include <gmock/gmock.h>

using os::tizen::Tackle;
using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

std::string history;

// Each Mark yields a function of its own with a fixed address, so disconnect() can be given the
// same function as connect().
template <char Mark>
void note() {
    history += Mark;
}

class Shell : public ShellFixture {
protected:
    Shell() {
        history.clear();
        onInit = note<'I'>;
        onUpdate = [](float) { note<'u'>(); };
        onRender = note<'r'>;
        onTerm = note<'T'>;
        shell::becomeForegroundEvent.connect(note<'F'>);
        shell::becomeBackgroundEvent.connect(note<'B'>);
    }

    ~Shell() override {
        // The events outlive the fixture, and a connection left behind would go on writing to the
        // history of later tests.
        shell::becomeForegroundEvent.disconnect(note<'F'>);
        shell::becomeBackgroundEvent.disconnect(note<'B'>);
    }
};

} // namespace

TEST_F(Shell, RunsFramesOnlyInTheForeground) {
    onDisplay = [](crt::ext::DisplayDescription& display) {
        history += std::to_string(display.width) + "x" + std::to_string(display.height);
        EXPECT_EQ(display.aspect, 2.0f);
    };
    onRender = [] {
        note<'r'>();
        // Ends the run with the first frame after the return to the foreground; the pattern below
        // allows no u or r between B and F.
        if (history.find('B') != history.npos) {
            shell::requestTermination(0);
        }
    };
    EXPECT_EQ(run("5 background\n30 foreground"), 0);
    EXPECT_THAT(history, MatchesRegex("200x100IF(ur)*BFurT"));
    EXPECT_EQ(Tackle::instance(), nullptr);
}

TEST_F(Shell, AFailureDuringInitRunsNoFrameAndBecomesTheExitStatus) {
    onInit = [] {
        shell::requestTermination(3);
        // The first status stands: 3 followed by 0 ends as 3. This function replaces the one that
        // notes I, so only T remains in the history.
        shell::requestTermination(0);
    };
    EXPECT_EQ(run(), 3);
    EXPECT_EQ(history, "T");
}

TEST_F(Shell, WithoutAGraphicsDeviceTheProgramIsNeverStarted) {
    // Too wide, but flat: EGL may fill the surface before we find that it can't be drawn to.
    onDisplay = [](crt::ext::DisplayDescription& display) {
        display.width = 1'000'000;
        display.height = 1;
    };
    EXPECT_NE(run("0 quit"), 0);
    EXPECT_EQ(history, "");
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "some manager is not initialized!"));
}

TEST_F(Shell, FramesLastAtLeastTheMinimumPeriod) {
    std::vector<float> periods;
    onUpdate = [&](float elapsed) {
        periods.push_back(elapsed);
        if (periods.size() == 3) {
            shell::requestTermination(0);
        }
    };
    // The setting outlasts the run, so it goes back to 0 below. 1/32 is exact in float, and the
    // comparison needs no tolerance.
    shell::setMinimumFramePeriod(0.03125f);
    run();
    shell::setMinimumFramePeriod(0);
    EXPECT_THAT(periods, testing::Each(testing::Ge(0.03125f)));
}

TEST_F(Shell, ForwardsTouchesAsFractionsAndTheBackKey) {
    using Touch = Tackle::Touch;
    // Static, because the connected function captures nothing. On the 200x100 screen the point 50
    // 50 becomes 50/200 = 0.25 and 50/100 = 0.5.
    static std::vector<std::tuple<uint32_t, Touch::Action, float, float>> touches;
    touches.clear();
    onInit = [] {
        Tackle::instance()->touchEvent.connect(
            [](Touch const& touch) { touches.emplace_back(touch.pointId, touch.action, touch.x, touch.y); });
    };
    os::tizen::hardwareKeyDownEvent.connect(note<'K'>);
    run("1 touch down 0 50 50\n2 touch down 1 100 25\n3 touch move 0 150 75\n4 touch up 1 100 25\n"
        "5 key menu\n6 key back\n7 quit");
    os::tizen::hardwareKeyDownEvent.disconnect(note<'K'>);

    EXPECT_THAT(touches, ElementsAre(std::tuple(0, Touch::Pressed, 0.25f, 0.5f),
                                     std::tuple(1, Touch::Pressed, 0.5f, 0.25f),
                                     std::tuple(0, Touch::Moved, 0.75f, 0.75f),
                                     std::tuple(1, Touch::Released, 0.5f, 0.25f)));
    EXPECT_EQ(std::ranges::count(history, 'K'), 1);
}

TEST_F(Shell, TellsHowLongTheApplicationWasAway) {
    static std::vector<int> absences;
    absences.clear();
    cstl::ScopedSingleton<appStatus::AppStatus> status;
    status->awakeEvent.connect([](int seconds) { absences.push_back(seconds); });
    // Sleeping inside the background handler makes a whole second pass before the foreground
    // event. The upper bound of 100 would expose a result in milliseconds, such as 1000.
    auto const stayAway = [] { thread::sleep(1000); };
    shell::becomeBackgroundEvent.connect(stayAway);
    run("1 background\n2 foreground\n3 quit");
    shell::becomeBackgroundEvent.disconnect(stayAway);
    EXPECT_THAT(absences, ElementsAre(testing::AllOf(testing::Ge(1), testing::Lt(100))));
}

TEST_F(Shell, PostsLocalNotificationsWhenTheyAreDue) {
    using os::tizen::LocalNotificationManager;
    // One byte short of the limit, so the two-byte letter appended below would be cut in half; it
    // is left out whole and only x's are posted.
    std::string const almostFull(LocalNotificationManager::maxTextBytes - 1, 'x');
    onInit = [&] {
        LocalNotificationManager& notifications = *LocalNotificationManager::createInstance();
        notifications.add(0, "cancelled");
        notifications.clear();
        notifications.add(3600, "much later");
        notifications.add(1, "second");
        notifications.add(0, (almostFull + "ü").c_str());
    };
    onUpdate = [](float) {
        // One pending entry means that both due ones were posted and the one an hour away is left.
        if (LocalNotificationManager::instance()->pendingCount() == 1) {
            shell::requestTermination(0);
        }
    };
    onTerm = LocalNotificationManager::destroyInstance;

    testing::internal::CaptureStderr();
    run();
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                MatchesRegex("[^\n]*notification: x+\n[^\n]*notification: second\n"));
    EXPECT_EQ(log.count("Notification alarm removed at "), 1u);
}

TEST(GameTimer, KeepsTimeHoweverLongTheGameRuns) {
    constexpr float frame = 1.0f / 60;
    constexpr int framesInTwelveHours = 12 * 3600 * 60;
    gm_time::Timer timer;
    // The sum reaches 43200 seconds. A plain float would fall behind: up there its steps are
    // 1/256, so 1/60 would be added as 4/256, about 6 percent too little.
    for (int count = 0; count < framesInTwelveHours; ++count) {
        timer.update(frame);
    }
    EXPECT_NEAR(timer.getTime(), 12 * 3600, 1);
}

TEST(Tackle, RefusesTextWithoutAUtf8Form) {
    support::LogCapture log;
    EXPECT_STREQ(Tackle::unsafe_utf8String(L"Grüße").c_str(), "Grüße");
    // 0xD800 is half of a surrogate pair and has no UTF-8 form, so the result is null and one
    // failure is logged.
    EXPECT_TRUE(Tackle::unsafe_utf8String(Tizen::Base::String(std::u16string{0xD800})).isNull());
    EXPECT_THAT(log.texts(), ElementsAre("unsafe_utf8String() failed"));
}
