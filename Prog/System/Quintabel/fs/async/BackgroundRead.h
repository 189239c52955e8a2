#pragma once

#include "fs/async/Handler.h"

#include <atomic>

namespace fs::async {

class Driver;

/// One read at a time for an owner that polls. It holds its driver's slot only while the read lasts, however
/// late the owner looks at the outcome: a driver has few slots, and they serve every reader of its files.
///
/// The file and the destination must outlive the read. One thread owns the object.
class BackgroundRead final : private Handler {
public:
    enum class State { Idle, InFlight, Done, Failed };

    BackgroundRead() = default;
    BackgroundRead(BackgroundRead const&) = delete;
    BackgroundRead& operator=(BackgroundRead const&) = delete;
    ~BackgroundRead() override { reset(); }

    /// Replaces the previous read. False, leaving the object idle, when `File::readAsync` refuses.
    bool start(File& file, uint32_t offset, uint32_t size, void* destination);

    /// Also pumps the driver, since some complete their requests only then.
    State poll();

    /// Back to `Idle`. A read that is still queued is cancelled, one that has begun is waited for.
    void reset();

private:
    void onComplete(File*, Request*, uintptr_t) override { _finish(State::Done); }
    void onError(File*, Request*, uintptr_t) override { _finish(State::Failed); }
    void _finish(State outcome);

    Driver* _driver = nullptr;
    /// Whoever takes it out of here, the owner or the driver's thread, removes it.
    std::atomic<Request*> _request = nullptr;
    std::atomic<State> _state = State::Idle;
};

} // namespace fs::async
