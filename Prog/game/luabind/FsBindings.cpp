/*
 * Gives scripts the namespace `fs`: streams, drives with background transfers, and the functions
 * of `System` that open and manage files. Scripts hand over raw memory with a count, so the
 * wrappers first cut each count to a span and work only on that. Streams that scripts open are
 * adopted by the Lua state, and those that they construct live in its heap, which is why closing
 * tells the two apart. Background transfers work on copies in `transfers`, and a finished load
 * reaches the script's buffer when the script asks whether it is complete.
 */
#include "fs/FileBinReader.h"
#include "fs/FileStreamMem.h"
#include "fs/System.h"
#include "game/luabind/StringBuffer.h"
#include "lua/bind/Namespace.h"

#include <algorithm>
#include <list>

using namespace lua::bind;
using namespace fs;

namespace {

// Counts come as `int`, so that a negative one stays negative, and `Memory` cuts them to the block addressed.

/// The memory stream that scripts construct. Nothing keeps alive the buffer that they have it read, so it
/// turns empty when that is destroyed.
class ScriptMemoryStream final : public FILE_STREAM_MEM {
public:
    // Starts reading from the script's block, with the size cut to what the block holds. A
    // userdata counts as size 0, since its end could not be noticed later. `_hasSource` is set
    // only when there is something to read and thus something to lose.
    bool initRead(Memory source, int size) {
        // Lua frees a full userdata without telling anybody.
        size_t const usableSize = source.isUserdata ? 0 : source.readable(size).size();
        _source.watch(source.data);
        _hasSource = usableSize > 0;
        return InitRead(source.data, usableSize);
    }

    // The source is checked before every read, because the base class keeps the plain address and
    // would read from it after the block had gone.
    uint64_t Read(void* buffer, uint64_t size) override {
        _forgetDeadSource();
        return FILE_STREAM_MEM::Read(buffer, size);
    }

    uint64_t ReadString(char* buffer, unsigned size, int terminator) override {
        _forgetDeadSource();
        return FILE_STREAM_MEM::ReadString(buffer, size, terminator);
    }

private:
    void _forgetDeadSource() {
        // An empty handle alone does not mean that a source has died, as it is also empty before
        // the first `InitRead`. Once the stream has been reset, `_hasSource` is false and later
        // reads skip this.
        if (_hasSource && !_source.get()) {
            initRead({}, 0);
        }
    }

    cstl::WeakHandle _source;
    bool _hasSource = false;
};

bool closeStream(HandleOf<FILE_STREAM> self) {
    // A stream that a script has constructed lies in the Lua heap, where its own Close cannot return it.
    if (toObject<ScriptMemoryStream>(self.state, self.index)) {
        return self.destroy();
    }
    // Only a handle that carries a `destroy` action lets the script close the stream. For others
    // `&&` stops before `Close`, and the script gets false.
    return toHandle(self.state, self.index)->destroy && self->Close();
}

// Turns the out-pointer of the stream's readers into a reference that the binding can deal with.
// The stream's own return value is passed on beside the value read.
template <class Value, uint64_t (FILE_STREAM::*read)(Value*)>
uint64_t readValue(FILE_STREAM& self, Value& value) {
    return (self.*read)(&value);
}

// If a script asks for 64 bytes but the block has room for 16, 16 are read. When nothing remains,
// as with a negative count, the stream is not called and the result is 0.
uint64_t readBytes(FILE_STREAM& self, Memory destination, int count) {
    std::span<std::byte> const bytes = destination.writable(count);
    return bytes.empty() ? 0 : self.Read(bytes.data(), bytes.size());
}

uint64_t writeBytes(FILE_STREAM& self, Memory source, int count) {
    std::span<std::byte const> const bytes = source.readable(count);
    return bytes.empty() ? 0 : self.Write(bytes.data(), bytes.size());
}

// The length began as an `int`, so the span's size fits `unsigned`. The result is 0 without a call
// when there is no room.
uint64_t readText(FILE_STREAM& self, Memory destination, int length, int terminator) {
    std::span<std::byte> const bytes = destination.writable(length);
    auto* const text = reinterpret_cast<char*>(bytes.data());
    return bytes.empty() ? 0 : self.ReadString(text, static_cast<unsigned>(bytes.size()), terminator);
}

// Describes the buffer's storage as a `Memory`, so that the length is cut to the buffer just as
// for a raw block.
uint64_t readTextIntoBuffer(FILE_STREAM& stream, StringBuffer const& buffer, int length, int terminator) {
    return readText(stream, {buffer.bytes().data(), buffer.bytes().size()}, length, terminator);
}

void* getCurrentPointer(FILE_STREAM& stream, uint32_t offset) {
    // The sum is formed in 32 bits before it is widened: at position 100 an offset of 28 gives the
    // pointer value 128. It is a number in the form of a pointer, not an address within the
    // stream's data.
    return reinterpret_cast<void*>(uintptr_t{static_cast<uint32_t>(stream.Tell()) + offset});
}

/// A count of 0 asks for everything written.
bool fillMemory(ScriptMemoryStream& self, Memory destination, int count) {
    // The size has 64 bits, so it is limited to the largest `int` before the cast; otherwise a
    // huge one could turn negative.
    auto const written = static_cast<int>(std::min<uint64_t>(self.GetFileSize(), INT32_MAX));
    std::span<std::byte> const bytes = destination.writable(count == 0 ? written : count);
    bool const isNothingWanted = count == 0 && written == 0;
    // An empty span normally means a bad count or a destination without room, and gives false. The
    // one exception is a stream with nothing written and a count of 0, where there is nothing to
    // copy. With 300 bytes written, a count of 0 asks for 300, or for as many as the destination
    // can take.
    return (!bytes.empty() || isNothingWanted) && self.FillMemoryPtr(bytes.data(), bytes.size());
}

// A template, so that each stream class gets the same methods on its own `Class` object. As that
// type depends on `Stream`, the calls need the keyword `template` to parse.
template <class Stream>
void describeStream(Class<Stream>& stream) {
    stream.template method<&closeStream>("Close")
        .template method<&FILE_STREAM::Tell>("Tell")
        .template method<&FILE_STREAM::Seek>("Seek")
        .template method<&FILE_STREAM::IsEOF>("IsEOF")
        .template method<&FILE_STREAM::GetFileSize>("GetFileSize")
        .template method<&FILE_STREAM::Flush>("Flush")
        .template method<&readValue<uint8_t, &FILE_STREAM::ReadByte>>("ReadByte")
        .template method<&readValue<uint16_t, &FILE_STREAM::ReadWord>>("ReadWord")
        .template method<&readValue<float, &FILE_STREAM::ReadFloat>>("ReadFloat")
        .template method<&readValue<uint32_t, &FILE_STREAM::ReadDWord>>("ReadDWord")
        .template method<&readBytes>("Read")
        .template method<&readText>("ReadString")
        .template method<&FILE_STREAM::WriteByte>("WriteByte")
        .template method<&FILE_STREAM::WriteWord>("WriteWord")
        .template method<&FILE_STREAM::WriteFloat>("WriteFloat")
        .template method<&FILE_STREAM::WriteDWord>("WriteDWord")
        .template method<&writeBytes>("Write");
}

void registerStreams(Namespace& space) {
    space.beginClass<FILE_STREAM>("FILE_STREAM").with(describeStream<FILE_STREAM>);
    // Scripts see the name of the base class but construct `ScriptMemoryStream`, and so get the
    // version that watches its source. `InitRead` leads to `initRead` for the same reason; binding
    // the base member would leave the source unwatched.
    space.beginClass<ScriptMemoryStream>("FILE_STREAM_MEM")
        .base<FILE_STREAM>()
        .constructor<>()
        .with(describeStream<ScriptMemoryStream>)
        .method<&fillMemory>("FillMemoryPtr")
        .method<&ScriptMemoryStream::initRead>("InitRead")
        .method("InitWrite", [](ScriptMemoryStream& self, uint32_t size) { return self.InitWrite(size); });
    space.beginClass<FILE_BIN_READER>("FILE_BIN_READER")
        .base<FILE_STREAM>()
        .with(describeStream<FILE_BIN_READER>);
    space.function<&readTextIntoBuffer>("readString")
        .function<&getCurrentPointer>("FILE_STREAM_getCurrentPointer");
}

/// What a background transfer works on instead of the script's buffer, which may go meanwhile.
struct Transfer {
    // Weak, so that an entry whose worker has gone can be recognised and dropped when the next
    // transfer begins.
    cstl::WeakPtr<NON_BLOCK> worker;
    std::vector<std::byte> bytes;
    cstl::WeakPtr<std::byte> destination; ///< of a load, until it is complete
};

/// A list, because the workers hold the addresses of the bytes.
std::list<Transfer> transfers;

// Closes the worker first, so that an earlier transfer is over before its bytes are freed. Entries
// of this worker and of those that have gone are then removed, which leaves at most one for each
// worker. The returned span points into the new entry and holds until that is erased.
std::span<std::byte> beginTransfer(NON_BLOCK& worker, std::span<std::byte const> bytes,
                                   std::byte* destination) {
    worker.Close();
    std::erase_if(transfers, [&](Transfer const& transfer) {
        return !transfer.worker || transfer.worker.get() == &worker;
    });
    return transfers.emplace_back(&worker, std::vector(bytes.begin(), bytes.end()), destination).bytes;
}

// The destination's present contents are copied too, but only their size matters, as it sets how
// much is loaded. The destination itself is merely remembered, and `isComplete` fills it.
ErrorCode loadFile(NON_BLOCK& self, char const* path, Memory destination, int size) {
    std::span<std::byte> const bytes = beginTransfer(self, destination.writable(size), destination.data);
    return self.LoadFileNonBlock(path, bytes.data(), static_cast<uint32_t>(bytes.size()));
}

// The bytes are copied now, so changes that the script makes to its buffer later do not reach the
// file. The destination is null because nothing comes back.
ErrorCode saveFile(NON_BLOCK& self, char const* path, Memory source, int size) {
    std::span<std::byte> const bytes = beginTransfer(self, source.readable(size), nullptr);
    return self.SaveFileNonBlock(path, bytes.data(), bytes.size());
}

ErrorCode isComplete(NON_BLOCK& self, uint32_t& done) {
    ErrorCode const outcome = self.IsNonBlockComplete(&done);
    for (Transfer& transfer : transfers) {
        if (outcome == FS_ERROR_NONE && transfer.worker.get() == &self) {
            std::byte* const target = transfer.destination.get();
            // Cleared before the copy, so that a script that keeps asking after success does not
            // have its buffer overwritten again.
            transfer.destination = nullptr;
            // The room is measured now and not when the load began, since the buffer may have
            // changed meanwhile. With 4096 bytes done and room for 1000, 1000 are copied.
            std::copy_n(transfer.bytes.begin(), std::min<size_t>(done, KnownBlock::roomAt(target)), target);
        }
    }
    return outcome;
}

// One wrapper for both queries, which have the same three out-pointers; the member to call is the
// template argument.
template <auto query>
ErrorCode queryDiskSpace(DRIVE& self, uint32_t& first, uint32_t& second, uint32_t& third) {
    return (self.*query)(&first, &second, &third);
}

void registerDrives(Namespace& space) {
    space.beginClass<NON_BLOCK>("NON_BLOCK")
        .method<&NON_BLOCK::Close>("Close")
        .method<&loadFile>("LoadFileNonBlock")
        .method<&saveFile>("SaveFileNonBlock")
        .method<&isComplete>("IsNonBlockComplete")
        .method<&NON_BLOCK::CancelNonBlock>("CancelNonBlock");

    space.beginClass<DRIVE>("DRIVE")
        .method<&DRIVE::GetMaxPathLength>("GetMaxPathLength")
        .method<&DRIVE::GetMaxFileNameLength>("GetMaxFileNameLength")
        .method<&DRIVE::GetMaxExtLength>("GetMaxExtLength")
        .method<&DRIVE::GetMaxDirLength>("GetMaxDirLength")
        .method<&DRIVE::GetAlignedSize>("GetAlignedSize")
        .method<&DRIVE::SendCommand>("SendCommand")
        .method<&DRIVE::IsFileExist>("IsFileExist")
        .method<&DRIVE::FormatDrive>("FormatDrive")
        .method<&DRIVE::unformat>("unformat")
        .method<&queryDiskSpace<&DRIVE::GetTotalDiskSpace>>("GetTotalDiskSpace")
        .method<&queryDiskSpace<&DRIVE::GetFreeDiskSpace>>("GetFreeDiskSpace")
        .method<&DRIVE::CheckConnected>("CheckConnected")
        .method<&DRIVE::IsFormated>("IsFormated")
        .method<&DRIVE::GetFreeFilesNum>("GetFreeFilesNum")
        .method("AllocNonBlock", [](DRIVE& self, uint32_t size) { return self.AllocNonBlock(size); });
}

// Gives `toScript` a plain function to call for a stream that is left over, so that it ends
// through its own `Close` and not through `delete`.
void closeAbandoned(FILE_STREAM* stream) {
    stream->Close();
}

/// A stream that the script leaves open is closed with the Lua state.
Adopted untilClosed(FILE_STREAM* stream) {
    return toScript<&closeAbandoned>(stream);
}

Adopted openFile(char const* path, int access, int share, unsigned disposition) {
    return untilClosed(System::OpenFile(path, access, share, disposition));
}

/// The initial size may be left out, which puts the path on top of the stack.
Pushed getFileSize(AnyValue beforeLast, AnyValue last) {
    lua_State* const state = last.state;
    // The type is compared exactly, because `lua_isstring` would also accept a number and could
    // take the size for the path.
    int const path = lua_type(state, last.index) == LUA_TSTRING ? last.index : beforeLast.index;
    // Neither argument is a string, so there is no file to ask about and one value is returned
    // instead of two.
    if (lua_type(state, path) != LUA_TSTRING) {
        return {push(state, nullptr)};
    }
    // A path in last place means that no size was given, so it starts at 0. Otherwise it is read
    // from the arguments.
    uint64_t size = path == last.index ? 0 : Arguments(state, 1, false).unsignedInteger(0);
    // This call has to come before the size is pushed, since it gets the address of `size` and may
    // change it. The script receives the outcome first and the size second.
    push(state, System::GetFileSize(lua_tostring(state, path), &size));
    push(state, size);
    return {2};
}

// Both ways of opening a file go through `untilClosed`, so their streams are adopted alike and can
// be closed by the script with `Close`.
void registerSystem(Namespace& space) {
    space.beginClass<System>("System")
        .function<&System::FindDrive>("FindDrive")
        .function<&System::IsFileExist>("IsFileExist")
        .function<&getFileSize>("GetFileSize")
        .function<&openFile>("OpenFile")
        .function("OpenFileReadMem",
                  [](char const* path) { return untilClosed(System::OpenFileReadMem(path)); })
        .function<&System::FormatDrive>("FormatDrive")
        .function<&System::DelFile>("DelFile")
        .function<&System::MakeDir>("MakeDir")
        .function<&System::DeleteDir>("DeleteDir");
}

} // namespace

// The three parts share one `Namespace`. The stream classes come first, and the functions of
// `System` that open files return objects of them.
void registerFsBindings(lua_State* state) {
    Namespace space(state, "fs");
    registerStreams(space);
    registerDrives(space);
    registerSystem(space);
}
