#pragma once

#include "fs/async/FileHandle.h"
#include "net/rpc/Group.h"

#include <vector>

namespace net::rpc::groups {

/// Runs the calls of a record file on its one object. Calls made into it are dropped. One thread uses it.
class LoadGroup final : public Group {
public:
    explicit LoadGroup(fs::async::FileHandle file) : Group(/*capacity=*/1), _file(std::move(file)) {}

    /// Stops, with an error in the log, at the first record that is malformed or can't be read.
    void replay();

    void endCall(Method const&, StreamBoth&) override {}

private:
    /// Moves `offset` past the record if it is sound.
    bool _replayRecord(uint32_t& offset);

    fs::async::FileHandle _file;
    std::vector<std::byte> _arguments;
};

} // namespace net::rpc::groups
