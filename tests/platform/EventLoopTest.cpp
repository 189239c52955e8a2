/*
 * Checks what the event loop promises to those who wait for it: timers, user events, alarms and
 * answers of other applications. Each test sets something going and then runs the loop until a
 * condition holds or time is up, since callbacks come only while the loop runs. Several tests
 * destroy a receiver while something is still on its way to it, which must then be dropped without
 * touching the dead object.
 */
#include "platform/app/AppControl.h"
#include "platform/base/Timer.h"
#include "platform/system/Alarm.h"
#include "platform/system/SystemTime.h"
#include "platform/ui/Container.h"
#include "tests/support/installation/Installation.h"

using namespace Tizen;
using Base::Collection::HashMap;
using testing::ElementsAre;
using EventLoop = support::Installation;

namespace {

// A timer that is its own listener and starts on construction. It fires once unless the action
// starts it again.
struct CallingTimer : Base::Runtime::Timer, Base::Runtime::ITimerEventListener {
    CallingTimer(int milliseconds, std::function<void()> onExpiry) : action(std::move(onExpiry)) {
        Construct(*this);
        Start(milliseconds);
    }

    void OnTimerExpired(Timer&) override {
        // A copy, since the action may destroy this timer.
        auto const copy = action;
        copy();
    }

    std::function<void()> action;
};

// Notes each answer as operation and echoed value, such as "buy gem". It relies on the provider to
// put "echo" into its reply.
struct Answers : App::IAppControlResponseListener {
    void OnAppControlCompleteResponseReceived(Base::String const&, Base::String const& operation,
                                              App::AppControlResult,
                                              Base::Collection::IMap const* data) override {
        received.push_back((operation + " " + *data->GetValue("echo")).ToUtf8());
    }

    std::vector<std::string> received;
};

} // namespace

TEST_F(EventLoop, TimersFireOnceInOrderUnlessCancelledOrDestroyed) {
    std::string order;
    std::unique_ptr<CallingTimer> doomed;
    // The action destroys its own timer, and before that another one that is due at the same time
    // but was created later. Both variables are captured by reference and are filled before the
    // loop first runs.
    std::unique_ptr<CallingTimer> first = std::make_unique<CallingTimer>(0, [&] {
        order += "first ";
        doomed.reset();
        first.reset();
    });
    doomed = std::make_unique<CallingTimer>(0, [&] { order += "doomed "; });
    CallingTimer cancelled(1, [&] { order += "cancelled "; });
    CallingTimer restarted(1, [&] { order += "restarted"; });
    CallingTimer second(5, [&] { order += "second "; });
    cancelled.Cancel();
    // Starting again replaces the first expiry: it now fires after the timer of 5 instead of
    // before it, and only once.
    restarted.Start(20);
    ASSERT_TRUE(runUntil([&] { return order.ends_with("restarted"); }));
    EXPECT_EQ(order, "first second restarted");
}

TEST_F(EventLoop, AZeroTimerStarvesNobodyAndIsNotReenteredByANestedLoop) {
    int frames = 0;
    bool otherHasFired = false;
    CallingTimer frameTimer(0, [&] {
        // It is started before the nested loop, so that an expiry is already pending there.
        // Otherwise the check for reentry could not fail.
        frameTimer.Start(0);
        if (++frames == 3) {
            runFor(20);
            EXPECT_EQ(frames, 3);
        }
    });
    CallingTimer const other(40, [&] { otherHasFired = true; });
    // Needs both: the other timer gets its turn although this one is due all the time, and frames
    // go on after the nested loop.
    EXPECT_TRUE(runUntil([&] { return otherHasFired && frames > 3; }));
}

TEST_F(EventLoop, UserEventsWakeItFromAnotherThreadAndDieWithTheirControl) {
    // Static, because the methods of a local class cannot use the ordinary variables of the
    // function around it.
    static std::vector<int> received;
    struct Receiver : Ui::Container {
        void OnUserEventReceivedN(int id, std::unique_ptr<Base::Collection::ArrayList>) override {
            received.push_back(id);
        }
    };
    received.clear();
    // This receiver is gone at the end of the statement, with its event still queued, so a 1 must
    // not turn up.
    Receiver().SendUserEvent(1, nullptr);
    Receiver receiver;
    // Declared after the receiver, so the thread is joined before the receiver is destroyed.
    std::jthread const sender([&] { receiver.SendUserEvent(2, nullptr); });
    ASSERT_TRUE(runUntil([] { return !received.empty(); }));
    EXPECT_THAT(received, ElementsAre(2));
}

TEST_F(EventLoop, AlarmGoesOffAtItsMomentAndNotBefore) {
    struct Listener : System::IAlarmEventListener {
        void OnAlarmExpired(System::Alarm&) override { time = System::SystemTime::GetCurrentTime(); }
        std::optional<Base::DateTime> time;
    } listener;
    Base::DateTime const moment(System::SystemTime::GetCurrentTime().GetTimePoint() +
                                std::chrono::milliseconds(50));
    System::Alarm alarm;
    alarm.Construct(listener);
    // A moment long past, replaced at once. If it still went off, the time noted would be earlier
    // than the moment checked below.
    alarm.Set(Base::DateTime());
    alarm.Set(moment);
    ASSERT_TRUE(runUntil([&] { return listener.time.has_value(); }));
    EXPECT_GE(*listener.time, moment);
}

TEST_F(EventLoop, AppControlsNeedAProviderAndAnswerLater) {
    using App::AppManager;
    EXPECT_EQ(AppManager::FindAppControlN("store", "buy"), nullptr);
    AppManager::InstallProvider("store", [](auto const&, HashMap const& request, auto const& reply) {
        reply({{"echo", *request.GetValue("item")}});
    });

    Answers answers;
    auto gone = std::make_unique<Answers>();
    // Both listeners get a request, but the first is destroyed before the loop runs, so its answer
    // has to be dropped. The request, too, lives only for one round, while the answers arrive
    // later.
    for (Answers* listener : {gone.get(), &answers}) {
        HashMap const request{{"item", "gem"}};
        EXPECT_EQ(AppManager::FindAppControlN("store", "buy")->Start(nullptr, nullptr, &request, listener),
                  Result::Success);
    }
    gone.reset();
    // The provider replies at once, but the listener must not be called from within Start.
    EXPECT_TRUE(answers.received.empty());
    ASSERT_TRUE(runUntil([&] { return !answers.received.empty(); }));
    EXPECT_THAT(answers.received, ElementsAre("buy gem"));
    // Providers are kept by the class and not by the fixture, so this one is removed for the sake
    // of later tests.
    AppManager::InstallProvider("store", nullptr);
}
