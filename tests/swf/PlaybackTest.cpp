/*
 * Plays swf clips and checks which frames they show and which events their listeners hear, in
 * which order. The first test advances a bare Playback; the others use the fixture Timelines,
 * which builds a nested movie and holds an instance of it in ref. Tests move time themselves,
 * through movies->update for what is on the stage or through the update of a single instance.
 * Noting listeners append to one shared vector and may call the controller from inside an event,
 * so the order of the strings shows how nested calls are resolved. Taking the events empties the
 * vector, which keeps later checks independent of earlier ones.
 */
#include "swf/Playback.h"
#include "swf/ThreadSafeMovieControllerListener.h"
#include "tests/swf/StageTest.h"

#include <deque>
#include <thread>

namespace {

using swf::MovieController;
using testing::ElementsAre;

// A range counts both of its ends, and its last frame is shown for its full duration: 0 to 3 with
// frames of 1 second still plays at 3.5 seconds and has ended at 4.5. A moment exactly on a
// boundary belongs to the earlier frame, so after 1 second frame 0 is still shown.
TEST(Playback, StepsWholeFramesAndIsBoundedForAnyNumbers) {
    struct Case {
        uint32_t from, to;
        bool isCycled;
        float frameDuration, seconds;
        uint32_t frame;
        bool isPlaying;
    };
    // Cycles wrap by the number of frames. From 2 to 8 there are 7, so 7005.5 seconds make 1000
    // rounds and 5 whole frames, which gives 2 + 5 = 7; backwards from 8 the same 5 frames give 3.
    // Infinite, NaN and negative seconds leave a cycle at its first frame, and a frame duration of
    // zero or less still lets it move.
    Case const cases[] = {
        {0, 3, false, 0.1f, 0.25f, 2, true},    {0, 3, false, 1, 1, 0, true},
        {0, 3, false, 1, 3.5f, 3, true},        {0, 3, false, 1, 4.5f, 3, false},
        {5, 2, true, 1, 3.5f, 2, true},         {5, 2, true, 1, 4.5f, 5, true},
        {3, 0, false, 1, 9, 0, false},          {2, 8, true, 1, 7005.5f, 7, true},
        {8, 2, true, 1, 7005.5f, 3, true},      {0, 5000, false, 1, 3000.5f, 3000, true},
        {0, 5000, false, 1, 6000, 5000, false}, {0, 0, true, 0.03f, 1e30f, 0, true},
        {1, 3, true, 1, INFINITY, 1, true},     {0, 3, true, 1, NAN, 0, true},
        {0, 3, true, 0, 0.01f, 1, true},        {0, 3, true, -1, 0.01f, 1, true},
        {0, 3, false, 0, 0.01f, 3, false},      {0, 3, true, 1, -5, 0, true},
    };
    // This has to be a reference: its distance from the start of the array is the index printed on
    // failure.
    for (Case const& each : cases) {
        swf::Playback playback{each.from, each.from,     each.to, each.frameDuration,
                               0,         each.isCycled, true,    true};
        playback.advance(each.seconds);
        EXPECT_EQ(std::pair(playback.frame, playback.isPlaying), std::pair(each.frame, each.isPlaying))
            << &each - cases;
        // The time is carried into the next advance, so even infinite or NaN input must leave a
        // finite value behind.
        EXPECT_TRUE(std::isfinite(playback.time));
    }
}

/// Notes its events as "<name><code>", and then does what a test has asked for.
template <class Base>
class Noting final : public Base {
public:
    // Only a reference to the vector is kept, so it must outlive the listener. The fixture's
    // vector does, because the locals of a test body are destroyed before the fixture.
    Noting(std::string name, std::vector<std::string>& events) : _name(std::move(name)), _events(events) {}
    // The link is cut here, while the members and the override of hear still exist; in a base
    // destructor they would already be gone.
    ~Noting() override { this->breakListenerLink(); }

    // Runs after the event has been noted, so events it causes come later in the list. It may be
    // empty, and a test may replace it between steps.
    std::function<void(MovieController&, swf::MovieEvent)> then;

private:
    void hear(MovieController* controller, swf::MovieEvent event) override {
        _events.push_back(_name + std::to_string(event));
        // The copy keeps the function alive while it runs, since the action may destroy this very
        // listener. For the same reason no member is touched after the call.
        if (auto const action = then) {
            action(*controller, event);
        }
    }

    std::string _name;
    std::vector<std::string>& _events;
};

// Passes events straight on to hear, in the call that raises them.
struct Plain : swf::MovieControllerListener {
    void handleEvent(MovieController* controller, swf::MovieEvent event) override { hear(controller, event); }
    virtual void hear(MovieController*, swf::MovieEvent) = 0;
};

// Goes through the thread-safe listener instead: an event raised on the UI thread is heard at
// once, one raised on another thread waits for the next movies->update. Both bases end in the same
// hear, so Noting works on top of either.
struct Queued : swf::ThreadSafeMovieControllerListener {
    void threadSafeHandleEvent(MovieController* controller, swf::MovieEvent event) override {
        hear(controller, event);
    }
    virtual void hear(MovieController*, swf::MovieEvent) = 0;
};

class Timelines : public StageTest {
protected:
    /// Every clip has ten frames of one second. "late" is only in the second frame of the root.
    Timelines() {
        builder::MovieBuilder movie("movie", width, height, 2);
        auto const add = [&](builder::Clip& parent, char const* name) -> builder::Clip& {
            builder::Clip& clip = movie.clip(name, 10).framesPerSecond(1).label(2, "two").label(7, "seven");
            // The comparison goes through std::string because == on two char pointers would
            // compare addresses. As "late" begins at frame 1 while the root stays at frame 0, it
            // is not on the stage and does not advance.
            parent.place(clip).frames(name == std::string("late") ? 1 : 0, 9);
            return clip;
        };
        builder::Clip& menu = add(movie.root(), "menu");
        // add returns the new clip, so the nested calls build /menu/a/b. The other "b" below
        // "menuitem" makes that bare name ambiguous, and "menuitem" begins with "menu" to catch
        // matches that stop in the middle of a name.
        add(add(menu, "a"), "b").place(movie.rectangle({10, 5, 100, 50}), {.scale = 3});
        add(add(movie.root(), "menuitem"), "b");
        add(movie.root(), "late");
        ref = show(movie);
    }

    swf::FlashInstance& instance() const { return *ref->getFlashInstance(); }
    // The path must lead to a clip: getMovieController returns null for an unknown one, and the
    // result is dereferenced.
    MovieController& at(char const* path) const { return *instance().getMovieController(path); }
    std::vector<std::string> takeEvents() { return std::exchange(events, {}); }

    std::vector<std::string> events;
    std::unique_ptr<swf::FlashRef> ref;
};

// Backslashes count as slashes, and a missing leading slash or one trailing slash is forgiven, but
// two trailing ones are not. Case matters. A bare name finds a clip at any depth, whereas "/a" is
// a full path from the root and finds nothing.
TEST_F(Timelines, AreFoundByPathOrName) {
    std::pair<char const*, char const*> const cases[] = {
        {nullptr, ""},
        {"", ""},
        {"\\", ""},
        {"menu/a", "/menu/a"},
        {"\\menu\\a", "/menu/a"},
        {"/menu/a/", "/menu/a"},
        {"menu/a//", nullptr},
        {"Menu/a", nullptr},
        {"a", "/menu/a"},
        {"/a", nullptr},
        {"b", "/menu/a/b"},
    };
    for (auto const& [path, found] : cases) {
        MovieController const* const controller = instance().getMovieController(path);
        EXPECT_STREQ(controller ? controller->path() : nullptr, found);
    }
    // This is the only warning of all the lookups above: "a" is unique, while "b" has two
    // candidates and yields the first.
    EXPECT_THAT(
        log.texts(ovs::MSG_WARNING),
        ElementsAre("several movie controllers are found for movie path: 'b' (first: '/menu/a/b', second: "
                    "'/menuitem/b'), try to specifying more concrete path (proto: movie)"));
    EXPECT_STREQ(instance().tryToFindFullPathByPostfix("b"), "/menu/a/b");
    // A postfix has to begin at a whole name, so "item" does not find "menuitem".
    EXPECT_STREQ(instance().tryToFindFullPathByPostfix("item"), nullptr);
    EXPECT_EQ(instance().getMovieFrame("none"), -1);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "sub-movie none isn't found in swf movie"));
    // The size is that of the rectangle before placement: 100, not the 300 that a scale of 3 would
    // give.
    EXPECT_EQ(at("menu/a/b").getMovieSize().x, 100);
    // "menu" holds only another clip and no shape of its own, which leaves its size at minus
    // infinity.
    EXPECT_EQ(at("menu").getMovieSize().y, -INFINITY);
}

TEST_F(Timelines, PlayRangesAndIgnoreFramesThatDoNotExist) {
    MovieController& menu = at("menu");
    auto const state = [&] { return std::pair<int, int>(menu.currentFrame(), menu.playingDirection()); };
    // From label "seven" back to "two": after 2.5 seconds the frames 7 and 6 have passed and 5 is
    // shown, with direction -1.
    menu.playLabels("seven", "two", false);
    movies->update(2.5f);
    EXPECT_EQ(state(), std::pair(5, -1));
    menu.continuePlay(0, 99, true);
    movies->update(1.5f);
    EXPECT_EQ(state(), std::pair(6, 1));
    // Frame -2 does not exist, so the clip keeps its frame, but the play that was running ends.
    menu.play(-2, -2, false);
    EXPECT_EQ(state(), std::pair(6, 0));
    // The clip has frames 0 to 9, so 10 is just past the end. Neither this nor the next two calls
    // move it.
    menu.setCurrentFrame(10);
    menu.setCurrentFrame(-2);
    menu.gotoFrameByLabel(nullptr);
    EXPECT_EQ(state(), std::pair(6, 0));
    // Unlike a null label, an unknown one leads to the last frame.
    menu.gotoFrameByLabel("unknown");
    EXPECT_EQ(state(), std::pair(9, 0));
    EXPECT_STREQ(menu.getFrameName(7), "seven");
    EXPECT_FALSE(menu.getFrameName(10) || menu.getFrameName(-1));

    // The end of -1 stands for the last frame. Only the clips below "menu" start; "menu" itself
    // stays at 9.
    instance().subMoviePlayChildren("menu", 0, -1, false, nullptr);
    at("late").play(0, -1, false);
    ref->setPlaySpeed(0.5f);
    movies->update(5);
    ref->setPaused(true);
    movies->update(5);
    std::vector<uint32_t> frames;
    for (MovieController const& controller : instance().getMovieControllers()) {
        frames.push_back(controller.currentFrame());
    }
    // In tree order: root, menu, a, b, menuitem, its b, late. At half speed 5 seconds count as
    // 2.5, which puts a and b in frame 2, and the paused update adds nothing. "late" was told to
    // play but is not on the stage.
    EXPECT_THAT(frames, ElementsAre(0, 9, 2, 2, 0, 0, 0));

    // Each row gives the range and the lowest and highest start expected from it. Both ends can be
    // drawn, also when the range runs backwards.
    for (auto const& [from, to, low, high] :
         {std::array{0, -1, 0, 9}, {6, 4, 4, 6}, {5, 4, 4, 5}, {-1, 50, 9, 9}}) {
        std::set<int> starts;
        // With ten frames, the chance that 100 rounds miss a given end is 0.9 to the power of 100,
        // about 1 in 38000.
        for (int round = 0; round < 100; ++round) {
            instance().subMoviePlayChildrenRandomly("menu", from, to, true, nullptr);
            starts.insert(instance().getMovieFrame("menu/a"));
        }
        EXPECT_EQ((std::array{*starts.begin(), *starts.rbegin()}), (std::array{low, high}));
    }
}

// The codes in the strings are 0 for started, 1 for stopped, meaning that the range has run out,
// and 2 for interrupted.
TEST_F(Timelines, TellListenersOfStartsEndsAndInterruptions) {
    Noting<Plain> l("l", events), m("m", events);
    MovieController& menu = at("menu");
    menu.play(0, 1, false, &l);
    // Starting again with the same listener still interrupts the earlier play, and the old play's
    // 2 comes before the new play's 0.
    menu.play(0, 1, false, &l);
    menu.play(0, 1, false, &m);
    EXPECT_TRUE(menu.isPlayedBy(&m));
    movies->update(1.5f);
    EXPECT_THAT(takeEvents(), ElementsAre("l0", "l2", "l0", "l2", "m0"));
    movies->update(1);
    movies->update(1);
    menu.play(0, 5, true, &l);
    menu.stop();
    // Nothing plays any more, so the second stop sends no event.
    menu.stop();
    EXPECT_THAT(takeEvents(), ElementsAre("m1", "l0", "l2"));

    // Plays that end at once, restarted from their own ends.
    l.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event == swf::MovieEvent_AnimationStopped) {
            controller.play(5, 5, false, &l);
        }
    };
    // Starts a and b, hence two events of each kind. A range of a single frame ends even in an
    // update of 0 seconds, yet the restarted plays wait for the next update instead of ending
    // again in this one.
    instance().subMoviePlayChildren("menu", 5, 5, false, &l);
    movies->update(0);
    EXPECT_THAT(takeEvents(), ElementsAre("l0", "l0", "l1", "l0", "l1", "l0"));

    // From here on the plays of a and b have no listener, so destroying the instance below adds no
    // "l2".
    l.breakListenerLink();
    // The temporary listener dies at the end of this statement: it hears the start, and its play
    // goes on without it.
    instance().subMoviePlayChildren("menuitem", 0, 1, false,
                                    std::make_unique<Noting<Plain>>("gone", events).get());
    m.then = [&](MovieController& controller, swf::MovieEvent event) {
        // The limit on the size keeps a regression from restarting without end.
        if (event == swf::MovieEvent_AnimationInterrupted && events.size() < 20) {
            controller.play(0, 9, true, &m);
        }
    };
    menu.play(0, 9, true, &m);
    movies->update(5);
    // The interruption is heard during destruction, but the restart asked for inside it does not
    // take place, so no second "m0" follows.
    ref.reset();
    EXPECT_THAT(takeEvents(), ElementsAre("gone0", "m0", "m2"));
}

TEST_F(Timelines, AnIdleLoopGivesWayToWhateverEndsIt) {
    Noting<Plain> idle("idle", events), attack("attack", events);
    MovieController& menu = at("menu");
    auto const state = [&] { return std::pair<int, bool>(menu.currentFrame(), menu.isPlaying()); };
    auto const startIdling = [&] {
        menu.play(0, 1, false, &idle);
        takeEvents();
    };
    // Restarts after an end as well as after an interruption, so it competes with whatever has
    // interrupted it.
    idle.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event != swf::MovieEvent_AnimationStarted) {
            controller.play(0, 1, false, &idle);
        }
    };
    startIdling();
    movies->update(2.5f);
    EXPECT_THAT(takeEvents(), ElementsAre("idle1", "idle0"));

    // The restart from inside "idle2" is dropped in favour of the attack: there is no "idle0" in
    // between.
    menu.play(5, 8, false, &attack);
    EXPECT_THAT(takeEvents(), ElementsAre("idle2", "attack0"));
    movies->update(2.5f);
    EXPECT_EQ(state(), std::pair(7, true));
    movies->update(2.5f);
    EXPECT_THAT(takeEvents(), ElementsAre("attack1"));

    startIdling();
    menu.continuePlay(0, 9, false, nullptr);
    EXPECT_EQ(state(), std::pair(0, true));
    startIdling();
    // Going to a frame ends the loop, even when it is the frame already shown.
    menu.gotoFrame(menu.currentFrame());
    movies->update(1);
    EXPECT_THAT(takeEvents(), ElementsAre("idle2"));
    EXPECT_EQ(state(), std::pair(0, false));
    startIdling();
    menu.stop();
    EXPECT_EQ(state(), std::pair(0, false));
    movies->update(1);
    // The restart made during the stop is announced with "idle0" although the clip stands still.
    // The next update reports its end, and that sets the loop going again.
    EXPECT_THAT(takeEvents(), ElementsAre("idle2", "idle0", "idle1", "idle0")) << "a stop doesn't end it";
    EXPECT_EQ(state(), std::pair(0, true));

    // One that stops again what it starts.
    idle.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event != swf::MovieEvent_AnimationStarted && events.size() < 20) {
            controller.play(0, 1, false, &idle);
            controller.stop();
        }
    };
    startIdling();
    menu.stop();
    // The stop inside the listener sends no second "idle2", which would otherwise lead to yet
    // another restart.
    EXPECT_THAT(takeEvents(), ElementsAre("idle2", "idle0"));

    // One that only wants to leave a frame of its own behind.
    idle.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event == swf::MovieEvent_AnimationInterrupted) {
            controller.gotoFrame(9);
        }
    };
    startIdling();
    menu.stop();
    EXPECT_EQ(state(), std::pair(9, false));

    idle.then = [&](MovieController&, swf::MovieEvent event) {
        if (event == swf::MovieEvent_AnimationInterrupted) {
            // Destroys the instance in the middle of the play call below, after which the
            // reference menu must not be used.
            ref.reset();
        }
    };
    startIdling();
    menu.play(5, 8, false, &attack);
    EXPECT_THAT(takeEvents(), ElementsAre("idle2")) << "what has not started doesn't end";
}

TEST_F(Timelines, WhatAStartLeadsToReplacesThePlayThatStarts) {
    Noting<Plain> l("l", events), m("m", events);
    MovieController& menu = at("menu");
    l.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event == swf::MovieEvent_AnimationStarted) {
            controller.play(5, 8, false, &m);
        }
    };
    // The listener's own play wins over the one being announced: "l0" leads to "l2" and "m0", and
    // 1.5 seconds after frame 5 the clip shows 6.
    menu.play(0, 1, false, &l);
    movies->update(1.5f);
    EXPECT_EQ(menu.currentFrame(), 6u);
    l.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event == swf::MovieEvent_AnimationStarted) {
            controller.stop();
        }
    };
    menu.continuePlay(0, 9, false, &l);
    EXPECT_FALSE(menu.isPlaying());
    EXPECT_THAT(takeEvents(), ElementsAre("l0", "l2", "m0", "m2", "l0", "l2"));
}

TEST_F(Timelines, ContinueInEveryFrameAndStillAdvance) {
    MovieController& menu = at("menu");
    for (int frame = 0; frame < 10; ++frame) {
        // Continuing must keep the part of the frame already played. Ten steps of 0.25 add up to
        // 2.5 seconds and reach frame 2; if each call began the frame anew, the clip would never
        // leave 0.
        menu.continuePlay(0, 9, true);
        movies->update(0.25f);
    }
    EXPECT_EQ(menu.currentFrame(), 2u);

    menu.play(0, 1, false);
    // The range of 2 seconds ends long before 7.5. If the rest were kept, the play continued from
    // frame 1 would jump ahead.
    movies->update(7.5f);
    menu.continuePlay(0, 9, false);
    movies->update(0.1f);
    EXPECT_EQ(menu.currentFrame(), 1u) << "the time after the end belongs to no frame";
}

TEST_F(Timelines, AdvanceOnceInAnUpdateHoweverTheirListenersRearrangeThem) {
    // The elements are pointers so that a FlashRef keeps its address when a listener adds another
    // movie and the vector grows.
    std::vector<std::unique_ptr<swf::FlashRef>> refs;
    // Shows a movie whose end does `then`, and which starts again with a range that ends at once.
    auto const show = [&](Noting<Plain>& listener, std::function<void(swf::FlashRef&)> const& then) {
        swf::FlashRef& shown = *refs.emplace_back(std::make_unique<swf::FlashRef>("movie"));
        // then is copied because the argument may be a temporary that is gone when the event
        // comes; shown and listener name objects that outlive this call.
        listener.then = [&, then](MovieController& controller, swf::MovieEvent event) {
            if (event == swf::MovieEvent_AnimationStopped && events.size() < 20) {
                controller.play(5, 5, false, &listener);
                then(shown);
            }
        };
        shown.getFlashInstance()->subMoviePlay("menu", 5, 5, false, &listener);
    };
    Noting<Plain> a("a", events), b("b", events);
    auto const stay = [](swf::FlashRef&) {};
    // Setting the level a movie already has puts it on top of that level, which changes the order
    // while the update is going through it. A movie met twice would show up as a second "a1".
    auto const goOnTop = [](swf::FlashRef& shown) { shown.setLevel(shown.level()); };

    show(a, goOnTop);
    show(b, goOnTop);
    takeEvents();
    movies->update(1);
    EXPECT_THAT(takeEvents(), ElementsAre("a1", "a0", "b1", "b0"));

    refs.clear();
    show(a, [&](swf::FlashRef&) { refs.back()->setLevel(1); });
    show(b, stay);
    takeEvents();
    movies->update(1);
    EXPECT_THAT(takeEvents(), ElementsAre("a1", "a0", "b1", "b0")) << "b went below a before its turn";

    refs.clear();
    show(a, [&](swf::FlashRef&) { show(b, stay); });
    takeEvents();
    movies->update(1);
    EXPECT_THAT(takeEvents(), ElementsAre("a1", "a0", "b0")) << "a new movie waits for the next update";
}

TEST_F(Timelines, SurviveTheEndOfTheInstanceOrTheListenerInsideAnyEvent) {
    using Listener = swf::MovieControllerListener;
    // Each row pairs an event with a call that raises it. Inside that event either the instance or
    // the listener is destroyed, and the call still has to return properly.
    std::pair<swf::MovieEvent, std::function<void(Listener*)>> const cases[] = {
        {swf::MovieEvent_AnimationStarted, [&](Listener* l) { at("menu").continuePlay(0, 1, false, l); }},
        {swf::MovieEvent_AnimationStarted,
         [&](Listener* l) { instance().subMoviePlayChildrenRandomly("", 0, 1, false, l); }},
        {swf::MovieEvent_AnimationInterrupted, [&](Listener* l) { at("menu/a").play(0, 1, false, l); }},
        {swf::MovieEvent_AnimationInterrupted, [&](Listener*) { instance().subMovieStopChildren(""); }},
        {swf::MovieEvent_AnimationInterrupted, [&](Listener*) { ref->destroyInstance(); }},
        {swf::MovieEvent_AnimationStopped, [&](Listener*) { movies->update(5); }},
    };
    for (auto const& [fatalEvent, action] : cases) {
        for (bool const endsInstance : {true, false}) {
            ref = std::make_unique<swf::FlashRef>("movie");
            // A second, independent instance shows that an update still reaches the other movies
            // after one of them has vanished.
            swf::FlashRef const later("movie");
            later.getFlashInstance()->subMoviePlay("menu", 0, 9, true, nullptr);
            auto listener = std::make_unique<Noting<Plain>>("l", events);
            instance().subMoviePlayChildren("menu", 0, 1, false, listener.get());
            // Set only after the children have started, so that those starts are not yet fatal.
            listener->then = [&](MovieController&, swf::MovieEvent event) {
                if (event == fatalEvent) {
                    // reset clears the pointer before it deletes the object, so an event raised by
                    // the destruction finds null and a second reset does nothing.
                    endsInstance ? ref.reset() : listener.reset();
                }
            };
            action(listener.get());
            EXPECT_TRUE(endsInstance ? !ref : !listener);
            // Exactly 5 seconds end on a frame boundary, which still belongs to frame 4. The other
            // rows move no time.
            EXPECT_EQ(later.getFlashInstance()->getMovieFrame("menu"),
                      fatalEvent == swf::MovieEvent_AnimationStopped ? 4 : 0);
            listener.reset();
        }
    }
}

TEST_F(Timelines, EventsOfOtherThreadsWaitInOrderUnlessTheirPartiesAreGone) {
    Noting<Queued> kept("kept", events);
    auto doomed = std::make_unique<Noting<Queued>>("doomed", events);
    auto other = std::make_unique<swf::FlashRef>("movie");
    at("menu").play(0, 1, false, &kept);
    EXPECT_THAT(takeEvents(), ElementsAre("kept0"));

    std::vector<std::string> expected;
    // Joined at once, so the two threads never run side by side; what matters is only which thread
    // raises the events.
    std::thread([&] {
        at("late").play(0, 1, false, doomed.get());
        other->getFlashInstance()->subMoviePlay("menu", 0, 1, false, &kept);
        other->getFlashInstance()->update(5);
        for (int round = 0; round < 200; ++round) {
            instance().update(5);
            at("menu").play(0, 1, false, &kept);
            expected.insert(expected.end(), {"kept1", "kept0"});
        }
    }).join();
    EXPECT_THAT(events, testing::IsEmpty());

    // Drops the waiting events of a movie that is gone, although their listener "kept" still
    // lives; the next line does the same for a listener that is gone.
    other.reset();
    doomed.reset();
    // Must not inherit what was waiting for "doomed".
    Noting<Queued> const successor("successor", events);
    movies->update(0);
    EXPECT_EQ(events, expected);
}

TEST_F(Timelines, AnEndThatIsHeardLateUndoesNoNewerPlay) {
    Noting<Queued> idle("idle", events), attack("attack", events);
    MovieController& menu = at("menu");
    idle.then = [&](MovieController& controller, swf::MovieEvent event) {
        if (event == swf::MovieEvent_AnimationStopped) {
            controller.play(0, 1, false, &idle);
        }
    };
    menu.play(0, 1, false, &idle);
    std::thread([&] { instance().update(5); }).join();
    // The idle play has already ended on the other thread, so this start interrupts nothing, and
    // "idle1" is heard only in the next update. The restart it asks for must not displace the
    // attack.
    menu.play(5, 8, false, &attack);
    movies->update(1.5f);
    EXPECT_THAT(takeEvents(), ElementsAre("idle0", "attack0", "idle1"));
    EXPECT_EQ(menu.currentFrame(), 6u);
    movies->update(3);
    EXPECT_THAT(takeEvents(), ElementsAre("attack1"));

    menu.play(0, 1, false, &idle);
    // The same late end without a newer play: now the restart is accepted.
    std::thread([&] { instance().update(5); }).join();
    movies->update(0);
    EXPECT_THAT(takeEvents(), ElementsAre("idle0", "idle1", "idle0"));

    std::thread([&] { instance().update(5); }).join();
    menu.stop();
    movies->update(0);
    EXPECT_THAT(takeEvents(), ElementsAre("idle1", "idle0", "idle2")) << "the stop comes after the end";
    EXPECT_FALSE(menu.isPlaying());
}

TEST_F(Timelines, ListenersThatHearOnlyTheUiThreadTakeNoPlaceInTheQueue) {
    // A deque, because its elements stay where they are when others are added, and the controller
    // still knows the previous listener.
    std::deque<Noting<Queued>> local;
    while (local.size() <= Queued::maxQueuingListeners) {
        at("menu").play(0, 1, false, &local.emplace_back("local", events));
    }
    // Every listener hears its start, and all but the last are interrupted by the next one: n
    // starts and n - 1 interruptions.
    EXPECT_EQ(takeEvents().size(), 2 * local.size() - 1);

    Noting<Queued> remote("remote", events);
    // One listener more than the queue has places for has already been used, yet this one still
    // finds room.
    std::thread([&] { at("late").play(0, 1, false, &remote); }).join();
    movies->update(0);
    EXPECT_THAT(events, ElementsAre("remote0"));
}

} // namespace
