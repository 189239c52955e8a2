#pragma once

#include <cstdint>

namespace fs::async {

class File;
class Request;

/// Hears how a read goes. The base class ignores everything.
///
/// `onStart` runs on the thread that starts the request; the others run on whichever thread carries it out,
/// which may be the starting thread, before `start` returns. `onComplete` and `onError` may remove the
/// request and start new ones.
class Handler {
public:
    virtual ~Handler() = default;

    virtual void onStart(File* /*file*/, Request* /*request*/, uintptr_t /*user*/) {}
    virtual void onError(File* /*file*/, Request* /*request*/, uintptr_t /*user*/) {}
    virtual void onComplete(File* /*file*/, Request* /*request*/, uintptr_t /*user*/) {}
    virtual void onProgress(File* /*file*/, Request* /*request*/, uintptr_t /*user*/) {}

    /// Stands in when a read is made without a handler.
    static Handler nullHandler;
};

/// Removes a request when it completes. A failure is logged, and that request stays until its owner removes
/// it.
class HandlerAutoRemove : public Handler {
public:
    void onError(File* file, Request* request, uintptr_t user) override;
    void onComplete(File* file, Request* request, uintptr_t user) override;

    static HandlerAutoRemove autoRemoveHandler;
};

} // namespace fs::async
