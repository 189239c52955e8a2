#pragma once

#include "lua/bind/ClassInfo.h"

#include <cstdint>
#include <span>
#include <string>

namespace google::protobuf {
class Message;
}
namespace mem {
class PoolPtr;
}

/// The tables that tools/protocol_bindings generates from the schemas. Their accessors call the generated
/// message classes directly, so that a call from Lua needs no reflection. A `void*` points to a message of
/// exactly the class that the table is about.
namespace luabind::protocol {

struct MessageClass;

struct EnumValue {
    char const* name;
    int32_t number;
};

enum class FieldKind { Int32, Int64, Float, Bool, Enum, String, Bytes, Message, RepeatedMessage };

struct Field {
    MessageClass const* owner;
    char const* name; ///< in lower case
    FieldKind kind;
    bool (*has)(void const* message); ///< null for a repeated field
    void (*clear)(void* message);
};

template <class Value>
struct ValueField : Field {
    Value (*get)(void const* message);
    void (*set)(void* message, Value value);
};

struct EnumField : ValueField<int32_t> {
    std::span<EnumValue const> values;
};

struct TextField : Field {
    std::string const& (*get)(void const* message);
    std::string* (*getMutable)(void* message);
};

struct MessageField : Field {
    MessageClass const* type;
    /// The type's default instance while the field holds no object.
    void const* (*get)(void const* message);
    void* (*getMutable)(void* message);
    void* (*release)(void* message);
};

struct RepeatedField : Field {
    MessageClass const* type;
    int (*size)(void const* message);
    void* (*at)(void* message, int index);
    void* (*add)(void* message);
    /// How many cleared elements are kept for `add` to use again.
    int (*spareCount)(void* message);
};

struct MessageClass {
    char const* name;
    lua::bind::ClassInfo* info;
    size_t size;
    void* (*create)(mem::PoolPtr const& pool);
    void const* (*defaultInstance)();
    /// To `google::protobuf::Message`.
    lua::bind::ClassInfo::Upcast upcast;
    /// These call `destroyMessage` for the Lua heap and for the default pool.
    void (*destroyInLuaHeap)(void* message);
    void (*destroyInDefaultPool)(void* message);
    std::span<Field const* const> fields;
    /// The values of the enums that the message declares.
    std::span<EnumValue const> constants;

    google::protobuf::Message& asMessage(void* message) const {
        return *static_cast<google::protobuf::Message*>(upcast(message));
    }
};

struct Package {
    char const* name;
    std::span<MessageClass const* const> classes;
    std::span<EnumValue const> constants;
};

/// In the alphabetical order of their names.
extern std::span<Package const> const packages;

/// Frees the message, and kills the handles of it and of every message inside it.
void destroyMessage(MessageClass const& type, void* message, mem::PoolPtr const& pool);

} // namespace luabind::protocol
