#pragma once

#include "gmp/Handler.h"

namespace ovs {
class TOKEN_LIST;
}

/// What a module derives from in order to be called by the kernel; see `Handler` for the rules.
namespace gmp {

class HDL_APP_INIT;
class HDL_NEW_FRAME;
class HDL_TIMER;
class HDL_WAITABLE_TIMER;
class HDL_BEGIN_FRAME;
class HDL_END_FRAME;
class HDL_CMD_MANAGER;
class HDL_WND_MESSAGE;

// The kernel's collections; null while no `HandlerCollections` object exists.
extern cstl::SafeExclusiveBDList<HDL_APP_INIT>* pHdlAppInitCollection;
extern cstl::SafeExclusiveBDList<HDL_NEW_FRAME>* pHdlNewFrameCollection;
extern cstl::SafeExclusiveBDList<HDL_TIMER>* pHdlTimerCollection;
extern cstl::SafeExclusiveBDList<HDL_WAITABLE_TIMER>* pHdlWaitableTimerCollection;
extern cstl::SafeExclusiveBDList<HDL_BEGIN_FRAME>* pHdlBeginFrameCollection;
extern cstl::SafeExclusiveBDList<HDL_END_FRAME>* pHdlEndFrameCollection;
extern cstl::SafeExclusiveBDList<HDL_CMD_MANAGER>* pHdlCmdManagerCollection;
extern cstl::SafeExclusiveBDList<HDL_WND_MESSAGE>* pHdlWindowMsgCollection;

/// Takes part in the kernel's start-up, just before "/autoexec.gm".
class HDL_APP_INIT : public Handler<HDL_APP_INIT> {
public:
    explicit HDL_APP_INIT(int priority = defaultPriority, Collection* collection = pHdlAppInitCollection);

    /// False fails the kernel's start-up.
    virtual bool OnInitApp() = 0;
};

/// Called first in the kernel's part of every frame.
class HDL_NEW_FRAME : public Handler<HDL_NEW_FRAME> {
public:
    explicit HDL_NEW_FRAME(int priority = defaultPriority, Collection* collection = pHdlNewFrameCollection);

    virtual void OnNewFrame() = 0;
};

/// Called in every frame with its length in seconds, also while the game is idle.
class HDL_TIMER : public Handler<HDL_TIMER> {
public:
    explicit HDL_TIMER(int priority = defaultPriority, Collection* collection = pHdlTimerCollection);

    virtual void OnTimer(float elapsed) = 0;
};

/// Called once when a wait has run out, after the frame's timers.
class HDL_WAITABLE_TIMER : public Handler<HDL_WAITABLE_TIMER> {
public:
    explicit HDL_WAITABLE_TIMER(int priority = defaultPriority,
                                Collection* collection = pHdlWaitableTimerCollection);

    /// Replaces a wait that is under way.
    void Wait(float seconds);
    void Cancel() { _waiting = false; }
    void Advance(float elapsed);

    virtual void OnWaitOver() = 0;

private:
    bool _waiting = false;
    float _remaining = 0;
};

/// Called last in the kernel's part of every frame, before anything is drawn.
class HDL_BEGIN_FRAME : public Handler<HDL_BEGIN_FRAME> {
public:
    explicit HDL_BEGIN_FRAME(int priority = defaultPriority,
                             Collection* collection = pHdlBeginFrameCollection);

    virtual void OnBeginFrame() = 0;
};

/// Called only by the kernel's own run loop; the game's frame has no such pass.
class HDL_END_FRAME : public Handler<HDL_END_FRAME> {
public:
    explicit HDL_END_FRAME(int priority = defaultPriority, Collection* collection = pHdlEndFrameCollection);

    virtual void OnEndFrame() = 0;
};

enum CommandResult : int {
    CMD_DONE,
    CMD_FAILED,
    CMD_NOT_MINE,
};

constexpr CommandResult commandResult(bool succeeded) {
    return succeeded ? CMD_DONE : CMD_FAILED;
}

/// Is offered the commands of the command scripts and the console; see `dispatchCommand`.
class HDL_CMD_MANAGER : public Handler<HDL_CMD_MANAGER> {
public:
    explicit HDL_CMD_MANAGER(int priority = defaultPriority,
                             Collection* collection = pHdlCmdManagerCollection);

    /// Every handler sees every line before it is dispatched, and hears when that is over.
    virtual void onCommandLine(char const* /*line*/) {}
    virtual void onCommandDispatched() {}

    /// The command word is token 0.
    virtual CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) = 0;
};

/// Sees the messages of a desktop window system. This platform sends none.
class HDL_WND_MESSAGE : public Handler<HDL_WND_MESSAGE> {
public:
    explicit HDL_WND_MESSAGE(Collection* collection = pHdlWindowMsgCollection);

    /// Answers whether the message is dealt with.
    virtual bool OnWindowMessage(unsigned /*message*/, uintptr_t /*first*/, intptr_t /*second*/) {
        return false;
    }
};

/// Owns the kernel's collections and sets the pointers above. The kernel has one; a test may make its own.
class HandlerCollections {
public:
    HandlerCollections();
    ~HandlerCollections();

private:
    HDL_APP_INIT::Collection _appInit;
    HDL_NEW_FRAME::Collection _newFrame;
    HDL_TIMER::Collection _timer;
    HDL_WAITABLE_TIMER::Collection _waitableTimer;
    HDL_BEGIN_FRAME::Collection _beginFrame;
    HDL_END_FRAME::Collection _endFrame;
    HDL_CMD_MANAGER::Collection _command;
    HDL_WND_MESSAGE::Collection _windowMessage;
};

// These do nothing while there are no collections.

/// Stops at the first handler that fails.
bool callOnInitApp();

/// The kernel's part of a frame: new-frame handlers, timers, waitable timers, begin-frame handlers.
void callFrameHandlers(float elapsed);
void callOnEndFrame();

/// Splits the line at blanks and offers it to the command handlers until one takes it. An empty line is done.
CommandResult dispatchCommand(char const* line);

} // namespace gmp
