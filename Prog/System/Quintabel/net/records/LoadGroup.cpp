/*
 * Replays a record file by walking it from offset 0. Each record is a 12-byte header and then its
 * arguments, which are checked, read and dispatched before the next one is looked at.
 */
#include "net/records/LoadGroup.h"

#include "fs/async/File.h"
#include "net/records/RecordHeader.h"
#include "net/rpc/LogChannel.h"
#include "net/rpc/Method.h"
#include "ovs/Log.h"

namespace net::rpc::groups {

void LoadGroup::replay() {
    for (uint32_t offset = 0; offset < _file->getSize();) {
        if (!_replayRecord(offset)) {
            // The offset still names the start of the bad record, as it moves only on success.
            OVS_LOG_ERROR(logChannel) << "malformed record at offset " << offset << ", replay stopped";
            return;
        }
    }
}

bool LoadGroup::_replayRecord(uint32_t& offset) {
    uint32_t const remaining = _file->getSize() - offset;
    RecordHeader header;
    // The first test proves that the header fits, so the subtraction in the last one can't wrap,
    // as adding to argumentsSize could. With 20 bytes left, at most 8 of arguments pass.
    if (remaining < sizeof(header) || !_file->readSync(offset, sizeof(header), &header) ||
        header.argumentsSize > remaining - sizeof(header)) {
        return false;
    }
    _arguments.resize(header.argumentsSize);
    if (!_arguments.empty() &&
        !_file->readSync(offset + sizeof(header), header.argumentsSize, _arguments.data())) {
        return false;
    }

    thread::ScopedLock const lock(dispatchLock());
    Method const* const method = findCallee(header.objectId, header.methodIndex);
    StreamBoth arguments = StreamBoth::reader(_arguments);
    if (!method || !method->invoke(arguments)) {
        return false;
    }
    offset += sizeof(header) + header.argumentsSize;
    return true;
}

} // namespace net::rpc::groups
