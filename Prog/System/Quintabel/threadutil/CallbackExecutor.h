#pragma once

#include "cstl/Singleton.h"
#include "net/rpc/Addressable.h"
#include "net/rpc/groups/DeferredMainThreadCall.h"
#include "threadutil/Callback.h"

#include <functional>

namespace threadutil {

/// Hands work from any thread to the main thread, which is the one that constructs it.
///
/// A worker's callbacks run in the order of their posting at the next process(); a worker that finds the
/// queue full waits for that. The main thread's own run at once.
class CallbackExecutor final : public cstl::Singleton<CallbackExecutor>,
                               public net::rpc::Addressable<CallbackExecutor> {
public:
    static constexpr size_t callBufferSize = 16384;

    /// `poolSize` bytes are set aside for the callbacks of executeMemberInMainThread.
    explicit CallbackExecutor(unsigned poolSize);

    /// Discards what is still queued.
    ~CallbackExecutor() override;

    /// Takes over `callback`. After close() it is discarded.
    void executeCallback(Callback* callback);

    /// Calls `member` of `object`, which must live that long, with copies of `arguments`.
    template <class T, class Member, class... Args>
    void executeMemberInMainThread(T* object, Member member, Args const&... arguments) {
        _executeFunction([=] { std::invoke(member, object, arguments...); });
    }

    /// Runs the queued callbacks. Main thread only, once a frame.
    void process() { _group.processCalls(); }

    /// Refuses further callbacks and runs those that were accepted. Main thread only.
    void close();

private:
    template <class Function>
    class PooledCallback final : public Callback {
    public:
        PooledCallback(mem::PoolPtr pool, Function const& function)
            : _pool(std::move(pool)), _function(function) {}

        void execute() override {
            _function();
            discard();
        }

        void discard() override { mem::destroy(_pool, this); }

    private:
        mem::PoolPtr _pool;
        Function _function;
    };

    template <class Function>
    void _executeFunction(Function const& function) {
        // A burst can exhaust our pool before it fills the queue, which is no reason to lose work.
        for (mem::PoolPtr const* pool : {&std::as_const(_pool), &mem::defaultPool()}) {
            if (auto* const callback = mem::create<PooledCallback<Function>>(*pool, *pool, function)) {
                executeCallback(callback);
                return;
            }
        }
    }

    void doExecuteCallback(net::rpc::RawPointer<Callback> callback);

    std::byte _callBuffer[callBufferSize];
    net::rpc::groups::DeferredMainThreadCall _group{1, _callBuffer};
    mem::PoolPtr _pool;
    std::atomic<bool> _isClosed = false;
    std::atomic<unsigned> _postingWorkers = 0;
    bool _isBeingDestroyed = false;

    RPC_METHOD(doExecuteCallback);
};

} // namespace threadutil
