#pragma once

#include "cstl/Singleton.h"

#include <functional>
#include <utility>
#include <vector>

namespace social {

/// Holds back what the platform's services answer until the network manager's next update. Many of them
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

    void deliver() {
        for (auto const& answer : std::exchange(_answers, {})) {
            answer();
        }
    }

private:
    std::vector<std::function<void()>> _answers;
};

} // namespace social
