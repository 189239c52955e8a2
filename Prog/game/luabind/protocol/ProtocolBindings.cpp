/*
 * Builds the Lua side of the schema tables: each package becomes a namespace, and each message a
 * class in it with constructors, parsing, field accessors and constants. The closures carry the
 * address of their table, which functions such as `construct` read back when called.
 */
#include "game/luabind/protocol/FieldMethods.h"
#include "game/luabind/protocol/Self.h"
#include "game/net/proto/ParseMessage.h"

#include <google/protobuf/message.h>

namespace luabind::protocol {
namespace {

using namespace lua::bind;

template <bool owned>
int construct(lua_State* state) {
    auto const& type = tableOfCall<MessageClass>(state);
    // Both constructors allocate in the Lua heap, hence `destroyInLuaHeap`. They differ only in
    // the last flag, true for `new_local` and false for `new`.
    pushAdopted(state, makeInLuaHeap(type.create), *type.info, type.destroyInLuaHeap, owned);
    return 1;
}

// Uses the receiver's table and not its contents, so the default instance will do as well.
// Creation in the default pool has to stay paired with `destroyInDefaultPool`.
Adopted newOfSameClass(Self<MessageClass> self) {
    return {self.table.create(mem::defaultPool()), self.table.info, self.table.destroyInDefaultPool, false};
}

bool parse(WritableSelf<MessageClass> self, google::protobuf::io::ZeroCopyInputStream& stream) {
    return net::proto::parseMessage(self.table.asMessage(self.message), stream);
}

void addConstants(Scope& scope, std::span<EnumValue const> constants) {
    for (EnumValue const& constant : constants) {
        // A float holds whole numbers exactly up to 16777216; larger enum numbers may be rounded.
        scope.addConstant(constant.name, static_cast<float>(constant.number));
    }
}

void registerClass(NamespaceScope const& package, MessageClass const& type) {
    type.info->addBase(lua::bind::classOf<google::protobuf::Message>(), type.upcast);
    ClassScope scope(package, type.name, *type.info);
    scope.addClosure("new_local", &construct<true>, &type);
    scope.addClosure("new", &construct<false>, &type);
    addMethod<&parse>(scope, "ParseFromZeroCopyStream", type);
    addMethod<&newOfSameClass>(scope, "New", type);
    for (Field const* field : type.fields) {
        addFieldMethods(scope, *field);
    }
    scope.addDestructors();
    addConstants(scope, type.constants);
}

void registerLuaClasses(lua_State* state, Package const& package) {
    NamespaceScope scope(state, package.name);
    for (MessageClass const* type : package.classes) {
        registerClass(scope, *type);
    }
    addConstants(scope, package.constants);
}

} // namespace
} // namespace luabind::protocol

void registerProtocolLuaBindings(lua_State* state) {
    lua::bind::registerBoxClass(state, lua::bind::classOf<long long>());
    for (luabind::protocol::Package const& package : luabind::protocol::packages) {
        luabind::protocol::registerLuaClasses(state, package);
    }
}
