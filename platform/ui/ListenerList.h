#pragma once

#include <algorithm>
#include <vector>

namespace platform {

/// Listeners that may be added and removed while they are being called. Calling them allocates nothing.
template <typename Listener>
class ListenerList {
public:
    /// Adding one twice changes nothing.
    void add(Listener& listener) {
        if (std::ranges::find(_listeners, &listener) == _listeners.end()) {
            _listeners.push_back(&listener);
        }
    }

    /// Leaves a gap, so that a running `notify` keeps its place.
    void remove(Listener& listener) { std::replace(_listeners.begin(), _listeners.end(), &listener, _gap); }

    bool isEmpty() const {
        return std::ranges::all_of(_listeners, [](Listener* listener) { return listener == _gap; });
    }

    template <typename Method, typename... Arguments>
    void notify(Method method, Arguments&&... arguments) const {
        for (size_t i = 0; i < _listeners.size(); ++i) {
            if (Listener* listener = _listeners[i]) {
                (listener->*method)(arguments...);
            }
        }
    }

private:
    static constexpr Listener* _gap = nullptr;

    std::vector<Listener*> _listeners;
};

} // namespace platform
