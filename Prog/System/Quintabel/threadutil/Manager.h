#pragma once

#include "cstl/Singleton.h"
#include "cstl/VectorFixArray.h"
#include "gmp/Handlers.h"

namespace threadutil {

/// Runs plain function calls from any thread at the kernel's next timer tick, in the order of their posting.
/// The main thread creates and destroys it.
class Manager final : public cstl::Singleton<Manager>, public gmp::HDL_TIMER {
public:
    using Function = void (*)(void volatile* argument);

    static constexpr size_t capacity = 128;

    Manager();

    /// Runs the calls that are still pending.
    ~Manager() override;

    /// The call is dropped silently when there is no manager, or when this tick already has `capacity` calls.
    static void post(Function function, void volatile* argument);

    /// Withdraws the pending calls of `function` with this argument.
    static void cancel(Function function, void volatile* argument);

    void OnTimer(float elapsed) override;

private:
    struct Call {
        Function function = nullptr; ///< null once cancelled
        void volatile* argument = nullptr;
    };

    /// The caller holds the lock, which is let go around each call.
    void _runPending();

    cstl::VectorFixArray<Call, capacity> _calls;
    size_t _nextCall = 0;
};

} // namespace threadutil
