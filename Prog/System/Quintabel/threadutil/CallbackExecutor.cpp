#include "threadutil/CallbackExecutor.h"

#include "mem/CreatePool.h"

namespace threadutil {

CallbackExecutor::CallbackExecutor(unsigned poolSize) {
    mem::createBufferPool(_pool, "CallbackExecutor-pool", poolSize, mem::defaultPool(), true);
    _group.bindToCurrentThread();
    attach(&_group);
}

CallbackExecutor::~CallbackExecutor() {
    _isBeingDestroyed = true;
    close();
}

void CallbackExecutor::executeCallback(Callback* callback) {
    // Counted before the flag is read, so that close() can wait for every worker that finds it still open.
    unsigned const workers = _group.isOwningThread() ? 0 : 1;
    _postingWorkers += workers;
    if (_isClosed) {
        callback->discard();
    } else {
        rpc_doExecuteCallback(callback);
    }
    _postingWorkers -= workers;
}

void CallbackExecutor::close() {
    _isClosed = true;
    while (_postingWorkers > 0) {
        process();
        thread::sleep(1);
    }
    process();
}

void CallbackExecutor::doExecuteCallback(net::rpc::RawPointer<Callback> callback) {
    if (_isBeingDestroyed) {
        callback->discard();
    } else {
        callback->execute();
    }
}

} // namespace threadutil
