#pragma once

#include "cstl/Singleton.h"
#include "thread/CriticalSection.h"

#include <functional>
#include <utility>
#include <vector>

namespace social {

/// Holds back what services answer to scripts until the network manager's next update. A script may ask again
/// in its callback, and many answers come before that has returned: they must not be heard in the same
/// update, which might then never end.
class AnswerQueue : public cstl::Singleton<AnswerQueue> {
public:
    /// Any thread may post, and never waits. Without a network manager nobody can be told, and the answer is
    /// dropped.
    static void post(std::function<void()> answer) {
        if (AnswerQueue* const queue = instance()) {
            thread::ScopedLock const lock(queue->_lock);
            queue->_answers.push_back(std::move(answer));
        }
    }

    /// UI thread only.
    void deliver() {
        for (auto const& answer : _takeAll()) {
            answer();
        }
    }

private:
    std::vector<std::function<void()>> _takeAll() {
        thread::ScopedLock const lock(_lock);
        return std::exchange(_answers, {});
    }

    thread::CriticalSection _lock;
    std::vector<std::function<void()>> _answers;
};

} // namespace social
