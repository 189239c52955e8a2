/*
 * Gives RPC tests an object whose methods leave a trace in a list of strings, so that a test can
 * compare what arrived and in which order. The methods are ordinary members that RPC_METHOD then
 * registers; bump alone leaves its trace in the caller's integer instead of the list.
 */
#pragma once

#include "net/rpc/Addressable.h"

#include <functional>
#include <string>
#include <vector>

namespace net::test {

struct Token : cstl::RefObject {};

/// A callable object that writes down the calls it gets. peer.py knows its methods.
class Speaker : public rpc::Addressable<Speaker> {
public:
    using Calls = std::vector<std::string>;

    explicit Speaker(rpc::Group* group = nullptr) {
        if (group) {
            attach(group);
        }
    }

    // The body runs before the members are destroyed, so calls and beforeSaying still exist while
    // the object detaches.
    ~Speaker() override { detach(); }

    void say(char const* text) {
        if (beforeSaying) {
            beforeSaying(text);
        }
        calls.push_back(text ? text : "<null>");
    }

    void ping() { calls.push_back("ping"); }

    void mix(bool flag, uint8_t small, uint16_t medium, int large, uint32_t count) {
        std::string line;
        // int64_t holds each of the five types without loss, sign included: mix(true, 2, 3, -4, 5)
        // records "1;2;3;-4;5;".
        for (int64_t const value : std::initializer_list<int64_t>{flag, small, medium, large, count}) {
            line += std::to_string(value) + ";";
        }
        calls.push_back(line);
    }

    void keep(cstl::RefPtr<Token> const& token) { calls.push_back(token ? "token" : "no token"); }
    void bump(rpc::RawPointer<int> counter) { ++*counter; }
    void blob(rpc::StreamBoth& value, uint8_t tail) {
        calls.push_back(std::string(cstl::asText(value.unread())) + static_cast<char>(tail));
    }

    RPC_METHOD(say);
    RPC_METHOD(ping);
    RPC_METHOD(mix);
    RPC_METHOD(keep);
    RPC_METHOD(bump);
    RPC_METHOD(blob);

    Calls calls;
    std::function<void(char const*)> beforeSaying;
};

} // namespace net::test
