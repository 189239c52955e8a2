#include "swf/PlayerLock.h"

#include "thread/CriticalSection.h"

#include <utility>

namespace swf {
namespace {

constinit thread::CriticalSection mutex;
/// How many locks the calling thread holds. The mutex itself is taken only once.
constinit thread_local unsigned depth = 0;

} // namespace

PlayerLock::PlayerLock() {
    if (depth++ == 0) {
        mutex.lock();
    }
}

PlayerLock::~PlayerLock() {
    if (--depth == 0) {
        mutex.unlock();
    }
}

PlayerLock::Pause::Pause() : _depth(std::exchange(depth, 0)) {
    if (_depth > 0) {
        mutex.unlock();
    }
}

PlayerLock::Pause::~Pause() {
    if (_depth > 0) {
        mutex.lock();
    }
    depth = _depth;
}

} // namespace swf
