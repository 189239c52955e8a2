// Saves a long value of "a" and one of "b" by turns, until it is killed.

#include "platform/app/App.h"
#include "platform/base/Log.h"

int OspMain(int, char**) {
    constexpr size_t length = 200'000;
    Tizen::App::AppRegistry registry;
    registry.Add("Value", "");
    for (int round = 0;; ++round) {
        registry.Set("Value", std::string(length, round % 2 ? 'a' : 'b'));
        if (!Tizen::IsFailed(registry.Save())) {
            platform::log("probe", "saved %d", round);
        }
    }
}
