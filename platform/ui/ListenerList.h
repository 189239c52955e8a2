#pragma once

#include <algorithm>
#include <vector>

namespace platform {

/// Listeners, to which others may be added while they are being called. Calling them allocates nothing.
template <typename Listener>
class ListenerList {
public:
    /// Adding one twice changes nothing.
    void add(Listener& listener) {
        if (std::ranges::find(_listeners, &listener) == _listeners.end()) {
            _listeners.push_back(&listener);
        }
    }

    bool isEmpty() const { return _listeners.empty(); }

    template <typename Method, typename... Arguments>
    void notify(Method method, Arguments&&... arguments) const {
        for (size_t i = 0; i < _listeners.size(); ++i) {
            (_listeners[i]->*method)(arguments...);
        }
    }

private:
    std::vector<Listener*> _listeners;
};

} // namespace platform
