#pragma once

#include "cstl/Singleton.h"
#include "thread/Thread.h"

#include <functional>
#include <utility>
#include <vector>

namespace social {

/// Holds back what the UI thread answers to scripts until the network manager's next update. Many services
/// answer inside the request, and a script may ask again in its callback: that answer must not come in the
/// same update, which might then never end. UI thread only.
class AnswerQueue : public cstl::Singleton<AnswerQueue> {
public:
    /// Without a network manager nobody can be told, and the answer is dropped.
    static void post(std::function<void()> answer) {
        if (AnswerQueue* const queue = instance()) {
            queue->_answers.push_back(std::move(answer));
        }
    }

    /// Whether the calling thread may post. For any thread.
    static bool isOwnThread() { return instance() && instance()->_thread == thread::getCurrentThreadId(); }

    void deliver() {
        for (auto const& answer : std::exchange(_answers, {})) {
            answer();
        }
    }

private:
    thread::ThreadId const _thread = thread::getCurrentThreadId();
    std::vector<std::function<void()>> _answers;
};

} // namespace social
