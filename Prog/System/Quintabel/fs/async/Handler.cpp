/*
 * Defines the two shared handler objects, and the handler that removes a request once it completes
 * but leaves a failed one in place.
 */
#include "fs/async/Handler.h"

#include "fs/async/File.h"
#include "fs/async/LogChannel.h"

namespace fs::async {

// Constant initialisation makes both objects usable even while other static objects are still
// being constructed.
constinit Handler Handler::nullHandler;
constinit HandlerAutoRemove HandlerAutoRemove::autoRemoveHandler;

void HandlerAutoRemove::onError(File* file, Request*, uintptr_t) {
    OVS_LOG_FATAL(logChannel) << "Error reading file " << file->getPath();
}

void HandlerAutoRemove::onComplete(File*, Request* request, uintptr_t) {
    request->remove();
}

} // namespace fs::async
