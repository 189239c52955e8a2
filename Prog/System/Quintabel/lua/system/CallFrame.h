#pragma once

#include "lua/bind/Push.h"
#include "lua/system/Instance.h"

namespace lua::system {

/// One protected call of a referenced Lua function on the main thread. The results stay on the stack for as
/// long as the frame lives; after that the stack is as it was, whatever happened.
///
/// The frame keeps nothing of `function` but the pushed value, so the call may destroy the reference's
/// holder.
class CallFrame {
public:
    CallFrame(Instance const& instance, Ref const& function);
    CallFrame(CallFrame const&) = delete;
    CallFrame& operator=(CallFrame const&) = delete;
    ~CallFrame();

    /// Converts as for the result of a bound function.
    template <class T>
    void pushArgument(T&& value) {
        bind::push(_instance.state(), std::forward<T>(value));
    }

    /// False after an error, which has gone to the error handler.
    bool call(int resultCount);

    /// The first result; 0 when there is none or it is no number.
    float numberResult() const;

private:
    Instance const& _instance;
    int _base;
};

} // namespace lua::system
