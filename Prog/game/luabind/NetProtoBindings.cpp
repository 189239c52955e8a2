/*
 * Lets Lua make remote calls with protobuf messages and move message bytes through memory buffers.
 * A Service takes a message and a method name, and rpcFuncCallAsync takes a Lua callback as well.
 * Streams are made by the two NewBuffer functions, which give null on failure, and are freed with
 * deleteFromLua.
 */
#include "cstl/ByteReader.h"
#include "game/net/proto/BufferInputZeroStream.h"
#include "game/net/proto/BufferOutputZeroStream.h"
#include "game/net/proto/Service.h"
#include "lua/bind/Memory.h"
#include "lua/bind/Namespace.h"
#include "luax/Object.h"

#include <google/protobuf/message.h>

using namespace lua::bind;
using google::protobuf::Message;
using net::proto::BufferInputZeroStream;
using net::proto::BufferOutputZeroStream;
using net::proto::Service;

namespace {

/// Scripts take the address of its buffer, so they are kept within it.
class ScriptOutputStream final : public BufferOutputZeroStream {
public:
    using BufferOutputZeroStream::BufferOutputZeroStream;

private:
    // As a member of the derived class it is built after the base has its buffer and destroyed
    // before the base goes, so the block is never known without its buffer.
    KnownBlock _knownBlock{buffer()};
};

/// Scripts may send messages that lack required fields.
Adopted newOutputBuffer(Message const& message) {
    size_t const size = message.ByteSizeLong();
    BufferOutputZeroStream* stream = new (std::nothrow) ScriptOutputStream(size);
    // A buffer of another size than asked for could not take the whole message, so the stream is
    // dropped and the script gets null.
    if (stream && stream->buffer().size() != size) {
        // The stream is a ScriptOutputStream behind a base pointer. Protobuf's
        // ZeroCopyOutputStream has a virtual destructor, so this ends the known block too.
        delete std::exchange(stream, nullptr);
    }
    if (stream) {
        message.SerializePartialToZeroCopyStream(stream);
    }
    return toScript(stream);
}

Adopted newInputBuffer(Memory source, int length) {
    BufferInputZeroStream* stream = nullptr;
    // The length comes from the script, so it is checked against the source before any byte is
    // read; otherwise no stream is made.
    if (source.holds(length)) {
        stream = new (std::nothrow) BufferInputZeroStream(source.readable(length));
    }
    if (stream && stream->bytes().size() != static_cast<size_t>(length)) {
        delete std::exchange(stream, nullptr);
    }
    return toScript(stream);
}

std::string_view textOf(BufferInputZeroStream const& self) {
    std::string_view const text = cstl::asText(self.bytes());
    // The bytes 'a', 'b', 0, 'c' give "ab". Without a zero byte find returns npos, and substr
    // keeps the whole text.
    return text.substr(0, text.find('\0'));
}

// Handles convert to Message, not to the base that the service takes.

bool rpcProcCall(Service& self, Message const* argument, char const* method) {
    return self.rpcProcCall(argument, method);
}

Adopted rpcFuncCall(Service& self, Message const* argument, char const* method) {
    // release gives up the ownership of the reply, and toScript passes it on to the script.
    return toScript(self.rpcFuncCall(argument, method).release());
}

void rpcFuncCallAsync(Service& self, Message const* argument, char const* method, luax::Object callback) {
    self.rpcFuncCallAsync(argument, method, callback);
}

void rpcProcCallAsync(Service& self, Message const* argument, char const* method) {
    self.rpcProcCallAsync(argument, method);
}

} // namespace

void registerNetProtoBindings(lua_State* state) {
    Namespace(state, "google.protobuf").emptyClass<Message>("Message");

    Namespace proto(state, "net.proto");
    proto.beginClass<Service>("Service")
        .constructor<NilAllowed, char const*, int, char const*>()
        .method<&Service::checkOnline>("checkOnline")
        .method<&rpcProcCall, NilAllowed>("rpcProcCall")
        .method<&rpcFuncCall, NilAllowed>("rpcFuncCall")
        .method<&rpcFuncCallAsync, NilAllowed>("rpcFuncCallAsync")
        .method<&rpcProcCallAsync, NilAllowed>("rpcProcCallAsync");

    // Bound as the base class although NewBuffer makes a ScriptOutputStream, a type that scripts
    // never see.
    proto.beginClass<BufferOutputZeroStream>("BufferOutputZeroStream")
        .function<&newOutputBuffer>("NewBuffer")
        .destroyFunction("deleteFromLua")
        .method<&BufferOutputZeroStream::ByteCount>("curSize")
        .method("getBufferVoid", [](BufferOutputZeroStream& self) -> void* { return self.buffer().data(); });

    proto.beginClass<BufferInputZeroStream>("BufferInputZeroStream")
        .base<google::protobuf::io::ZeroCopyInputStream>()
        .function<&newInputBuffer>("NewBuffer")
        .destroyFunction("deleteFromLua")
        .method<&textOf>("cstr");
}
