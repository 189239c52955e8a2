#pragma once

#include "net/rpc/Group.h"

#include <cstdio>

namespace net::rpc::groups {

/// Writes the calls made to its one object into a record file, for a LoadGroup to replay. One thread uses it.
class SaveGroup final : public Group {
public:
    /// A native path, not one of the mount table.
    explicit SaveGroup(char const* path);
    ~SaveGroup() override { close(); }

    /// Whether the file was created and every call has reached it.
    bool close();

    void endCall(Method const& method, StreamBoth& stream) override;

private:
    std::FILE* _file;
};

} // namespace net::rpc::groups
