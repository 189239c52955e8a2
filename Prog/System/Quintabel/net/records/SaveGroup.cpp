/*
 * Appends each call made through the group to a file, as a RecordHeader and then the argument
 * bytes; without an open file, calls are dropped.
 */
#include "net/records/SaveGroup.h"

#include "net/records/RecordHeader.h"
#include "net/rpc/AddressableBase.h"
#include "net/rpc/Method.h"

namespace net::rpc::groups {

SaveGroup::SaveGroup(char const* path)
    : Group(/*capacity=*/1), _file(path ? std::fopen(path, "wb") : nullptr) {}

bool SaveGroup::close() {
    if (!_file) {
        return false;
    }
    // Read before fclose(), which ends the stream and can itself fail while flushing. The null
    // left behind makes a second close(), such as the destructor's, return at once.
    bool const isWritten = !std::ferror(_file);
    return std::fclose(std::exchange(_file, nullptr)) == 0 && isWritten;
}

void SaveGroup::endCall(Method const& method, StreamBoth& stream) {
    if (!_file) {
        return;
    }
    cstl::Bytes const arguments = stream.written();
    RecordHeader const header{static_cast<uint32_t>(method.owner().id()), method.index(),
                              static_cast<uint32_t>(arguments.size())};
    std::fwrite(&header, sizeof(header), 1, _file);
    std::fwrite(arguments.data(), 1, arguments.size(), _file);
}

} // namespace net::rpc::groups
