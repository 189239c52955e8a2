#pragma once

#include "fs/async/Driver.h"

#include <span>

namespace fs::async {

/// A driver without a thread that serves its requests one at a time by reading from another driver's file.
///
/// Its work is done by whichever thread has news for it: one that starts a request, one that pumps, or the
/// one that finishes an inner read. Only one of them is let in at a time, so the two hooks need no lock. The
/// most derived class calls `awaitInnerReads` first in its destructor.
class RelayDriver : public Driver, private Handler {
public:
    void pump() final { _drain(); }

protected:
    /// `innerBuffer`s start at a multiple of this.
    static constexpr size_t bufferAlignment = 256;

    using Driver::Driver;

    /// Both hooks must end with one of `readInner`, `completeCurrent` and `failCurrent`.
    virtual void onRequestTaken(Request& request) = 0;
    virtual void onInnerDataArrived(Request& request) = 0;

    /// Makes the buffer that inner reads go to.
    bool allocateInnerBuffer(uint32_t size);
    std::span<uint8_t> innerBuffer() const { return _buffer; }

    /// Starts a read into `innerBuffer`. When that is refused or fails, so does the request being served.
    void readInner(File& file, uint32_t offset, uint32_t size);
    void completeCurrent();
    void failCurrent();

    /// The reader may see its request end and drop this driver while the inner driver's thread is still on
    /// its way out of here.
    void awaitInnerReads() const;

private:
    enum class ReadState { Idle, InFlight, Arrived, Failed };

    void wake() final { _drain(); }
    void onComplete(File* file, Request* innerRequest, uintptr_t user) final;
    void onError(File* file, Request* innerRequest, uintptr_t user) final;
    void _endInnerRead(Request& innerRequest, ReadState outcome);

    void _drain();
    /// Takes one step; false when there is nothing to do but wait.
    bool _processNext();

    std::unique_ptr<uint8_t[]> _rawBuffer;
    std::span<uint8_t> _buffer;
    Request* _current = nullptr;
    Driver* _innerDriver = nullptr;
    std::atomic<ReadState> _readState = ReadState::Idle;
    /// Inner reads whose handler call has not yet returned.
    std::atomic<uint32_t> _innerReads = 0;
    /// Calls of `_drain` that are not yet answered; the caller that raises it from 0 does the work.
    std::atomic<uint32_t> _drainCount = 0;
};

} // namespace fs::async
