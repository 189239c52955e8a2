#include "net/core/detail/NameQuery.h"

#include "str/CString.h"
#include "thread/CountedCondition.h"

#include <cstdlib>
#include <cstring>
#include <memory>
#include <new>

#include <netdb.h>
#include <netinet/in.h>

namespace net::core::detail {
namespace {

/// What the asker shares with the thread that asks. Nothing can call the resolver off, so that thread may
/// outlast the asker, and even the pools: this is plain memory, and the last of the two frees it.
struct Query {
    char host[NI_MAXHOST];
    std::optional<uint32_t> address;
    thread::CountedCondition isDone;
    std::atomic<int> userCount = 2;
};

struct Release {
    void operator()(Query* query) const {
        if (--query->userCount == 0) {
            std::destroy_at(query);
            std::free(query);
        }
    }
};

using QueryPtr = std::unique_ptr<Query, Release>;

std::optional<uint32_t> ask(char const* host) {
    addrinfo hints{};
    hints.ai_family = AF_INET;
    addrinfo* results = nullptr;
    if (getaddrinfo(host, nullptr, &hints, &results) != 0) {
        return std::nullopt;
    }
    sockaddr_in first;
    std::memcpy(&first, results->ai_addr, sizeof(first));
    freeaddrinfo(results);
    return ntohl(first.sin_addr.s_addr);
}

void* run(void* argument) {
    QueryPtr const query(static_cast<Query*>(argument));
    query->address = ask(query->host);
    query->isDone.post();
    return nullptr;
}

/// Null when there can be no thread.
QueryPtr start(char const* host) {
    QueryPtr query(::new (std::malloc(sizeof(Query))) Query);
    str::copy(query->host, host);
    pthread_t thread;
    if (pthread_create(&thread, nullptr, run, query.get()) != 0) {
        query->userCount = 1;
        return nullptr;
    }
    pthread_detach(thread);
    return query;
}

} // namespace

std::optional<uint32_t> queryName(char const* host, std::atomic<bool> const* isCancelled) {
    constexpr uint32_t stepMs = 100;
    // The resolver repeats a lost question after five seconds.
    constexpr uint32_t limitMs = 7000;
    QueryPtr const query = start(host);
    for (uint32_t waitedMs = 0; query && waitedMs < limitMs && !(isCancelled && *isCancelled);
         waitedMs += stepMs) {
        if (query->isDone.timedWait(uint64_t{stepMs} * 1000)) {
            return query->address;
        }
    }
    return std::nullopt;
}

} // namespace net::core::detail
