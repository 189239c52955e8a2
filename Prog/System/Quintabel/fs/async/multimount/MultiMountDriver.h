#pragma once

#include "fs/async/Driver.h"
#include "trace/Tracer.h"

#include <algorithm>
#include <array>

namespace fs::async::multimount {

/// Stacks N drivers at one mount point: a file comes from the first member that has it.
template <size_t N>
class MultiMountDriver final : public Driver {
public:
    /// `members` holds N drivers in lookup order; empty ones are skipped.
    explicit MultiMountDriver(DriverPtr const* members) : Driver(1) {
        std::copy_n(members, N, _members.begin());
    }

    void pump() override {
        for (DriverPtr const& member : _members) {
            if (member) {
                member->pump();
            }
        }
    }

private:
    File* openFile(char const* path) override {
        for (DriverPtr const& member : _members) {
            if (File* const file = member ? member->openFileLocked(path) : nullptr) {
                return file;
            }
        }
        return nullptr;
    }

    std::array<DriverPtr, N> _members;
};

template <size_t N, typename... Members>
requires(N == sizeof...(Members)) void createMultiMountDriver(DriverPtr& out, Members const&... members) {
    tq::trace::Scope const scope;
    DriverPtr const inOrder[] = {members...};
    out = cstl::makeRef<MultiMountDriver<N>>(inOrder);
}

} // namespace fs::async::multimount
