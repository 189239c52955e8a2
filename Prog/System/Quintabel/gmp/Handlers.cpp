/*
 * Keeps the kernel's handler collections and calls the hooks of the handlers in them. A
 * `HandlerCollections` object publishes its lists through the global pointers, each handler's
 * constructor joins the list it is given, and the call functions walk the lists in order of
 * priority. Plain hooks go through `callAll`, which reaches every handler that existed when the
 * pass began and still does at its turn; start-up and commands have walks of their own, because a
 * handler's answer can end them.
 */
#include "gmp/Handlers.h"

#include "ovs/TokenList.h"

namespace gmp {
namespace {

template <class Kind, class... Arguments>
void callAll(cstl::SafeExclusiveBDList<Kind>* collection, void (Kind::*hook)(Arguments...),
             Arguments... arguments) {
    if (!collection) {
        return;
    }
    // A handler may replace itself by a new one in each of its turns.
    uint64_t const newestNumber = Kind::getNewestNumber();
    // If the newest number is 3 and handler 3 makes number 4, the walk may still come to 4 but
    // passes over it. Without the check, a handler that replaces itself each time could keep the
    // pass from ending.
    for (Kind& handler : *collection) {
        if (handler.getNumber() <= newestNumber) {
            (handler.*hook)(arguments...);
        }
    }
}

CommandResult offerCommand(ovs::TOKEN_LIST& tokens) {
    if (pHdlCmdManagerCollection) {
        for (HDL_CMD_MANAGER& handler : *pHdlCmdManagerCollection) {
            // All handlers share one token list, so a change made by one is seen by the next. A
            // failure also ends the search, as the command then had its owner.
            CommandResult const result = handler.processCommand(tokens.getToken(0), tokens);
            if (result != CMD_NOT_MINE) {
                return result;
            }
        }
    }
    return CMD_NOT_MINE;
}

} // namespace

// The constructors' default arguments read these pointers when a handler is made. One made while
// they are null joins nothing, and isn't added later.
HDL_APP_INIT::Collection* pHdlAppInitCollection = nullptr;
HDL_NEW_FRAME::Collection* pHdlNewFrameCollection = nullptr;
HDL_TIMER::Collection* pHdlTimerCollection = nullptr;
HDL_WAITABLE_TIMER::Collection* pHdlWaitableTimerCollection = nullptr;
HDL_BEGIN_FRAME::Collection* pHdlBeginFrameCollection = nullptr;
HDL_END_FRAME::Collection* pHdlEndFrameCollection = nullptr;
HDL_CMD_MANAGER::Collection* pHdlCmdManagerCollection = nullptr;
HDL_WND_MESSAGE::Collection* pHdlWindowMsgCollection = nullptr;

HDL_APP_INIT::HDL_APP_INIT(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_NEW_FRAME::HDL_NEW_FRAME(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_TIMER::HDL_TIMER(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_WAITABLE_TIMER::HDL_WAITABLE_TIMER(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_BEGIN_FRAME::HDL_BEGIN_FRAME(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_END_FRAME::HDL_END_FRAME(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_CMD_MANAGER::HDL_CMD_MANAGER(int priority, Collection* collection) : Handler(priority) {
    join(collection);
}

HDL_WND_MESSAGE::HDL_WND_MESSAGE(Collection* collection) : Handler(defaultPriority) {
    join(collection);
}

void HDL_WAITABLE_TIMER::Wait(float seconds) {
    _waiting = true;
    _remaining = seconds;
}

void HDL_WAITABLE_TIMER::Advance(float elapsed) {
    // Counting down without a wait does no harm, since `Wait` sets the time anew. A wait of 0.5
    // with frames of 0.2 ends in the third, at about -0.1; the excess is dropped.
    _remaining -= elapsed;
    if (_waiting && _remaining <= 0) {
        // Cleared before the call, so that `OnWaitOver` can start the next wait.
        _waiting = false;
        OnWaitOver();
    }
}

HandlerCollections::HandlerCollections() {
    pHdlAppInitCollection = &_appInit;
    pHdlNewFrameCollection = &_newFrame;
    pHdlTimerCollection = &_timer;
    pHdlWaitableTimerCollection = &_waitableTimer;
    pHdlBeginFrameCollection = &_beginFrame;
    pHdlEndFrameCollection = &_endFrame;
    pHdlCmdManagerCollection = &_command;
    pHdlWindowMsgCollection = &_windowMessage;
}

HandlerCollections::~HandlerCollections() {
    // The lists are destroyed after this body, so the pointers are cleared while their targets
    // still exist.
    pHdlAppInitCollection = nullptr;
    pHdlNewFrameCollection = nullptr;
    pHdlTimerCollection = nullptr;
    pHdlWaitableTimerCollection = nullptr;
    pHdlBeginFrameCollection = nullptr;
    pHdlEndFrameCollection = nullptr;
    pHdlCmdManagerCollection = nullptr;
    pHdlWindowMsgCollection = nullptr;
}

bool callOnInitApp() {
    if (pHdlAppInitCollection) {
        for (HDL_APP_INIT& handler : *pHdlAppInitCollection) {
            if (!handler.OnInitApp()) {
                return false;
            }
        }
    }
    return true;
}

void callFrameHandlers(float elapsed) {
    callAll(pHdlNewFrameCollection, &HDL_NEW_FRAME::OnNewFrame);
    // Each pass looks up the newest number for itself: a timer made in `OnNewFrame` is called in
    // this same frame, with its full length.
    callAll(pHdlTimerCollection, &HDL_TIMER::OnTimer, elapsed);
    callAll(pHdlWaitableTimerCollection, &HDL_WAITABLE_TIMER::Advance, elapsed);
    callAll(pHdlBeginFrameCollection, &HDL_BEGIN_FRAME::OnBeginFrame);
}

void callOnEndFrame() {
    callAll(pHdlEndFrameCollection, &HDL_END_FRAME::OnEndFrame);
}

CommandResult dispatchCommand(char const* line) {
    ovs::TOKEN_LIST tokens(line);
    // A blank line ends here, before any handler hears of it; past this point token 0 exists.
    if (tokens.getCount() == 0) {
        return CMD_DONE;
    }
    callAll(pHdlCmdManagerCollection, &HDL_CMD_MANAGER::onCommandLine, line);
    CommandResult const result = offerCommand(tokens);
    // Also follows a command that failed or that nobody took, so each `onCommandLine` pass has its
    // counterpart.
    callAll(pHdlCmdManagerCollection, &HDL_CMD_MANAGER::onCommandDispatched);
    return result;
}

} // namespace gmp
