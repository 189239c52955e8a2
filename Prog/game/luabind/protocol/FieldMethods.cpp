/*
 * Turns one field table into Lua methods: `addFieldMethods` chooses functions by the field's kind,
 * and `FieldScope` registers each under a name built around the field's name. At call time `Self`
 * gets the table back from the closure, and the function reaches the message through the table's
 * pointers. Setters, clearing and releasing take `WritableSelf`, which refuses the shared default
 * instance. `getBytes` keeps state between calls, a static list of copies.
 */
#include "game/luabind/protocol/FieldMethods.h"

#include "cstl/ByteReader.h"
#include "game/luabind/protocol/Self.h"
#include "lua/bind/Memory.h"

#include <algorithm>
#include <list>

namespace luabind::protocol {
namespace {

using namespace lua::bind;
using Box = long long;

bool has(Self<Field> self) {
    return self.table.has(self.message);
}

void clear(WritableSelf<Field> self) {
    self.table.clear(self.message);
}

// Numbers.

template <class Value>
Value getValue(Self<ValueField<Value>> self) {
    return self.table.get(self.message);
}

template <class Value>
void setValue(WritableSelf<ValueField<Value>> self, Value value) {
    self.table.set(self.message, value);
}

/// A float could not hold the value, so scripts pass it around in a box.
Adopted getInt64(Self<ValueField<int64_t>> self) {
    // The box is made in the Lua heap, so the collector must free it with the matching
    // `destroyInLuaHeap`. As a float, 16777217 would turn into 16777216.
    return toCollector<&destroyInLuaHeap<Box>>(createInLuaHeap<Box>(getValue(self)));
}

void setInt64(WritableSelf<ValueField<int64_t>> self, HandleOf<Box> box) {
    self.table.set(self.message, *box);
}

uint32_t getEnum(Self<ValueField<int32_t>> self) {
    return static_cast<uint32_t>(getValue(self));
}

/// Of two names for one number, the first.
char const* getEnumName(Self<EnumField> self) {
    auto const value = std::ranges::find(self.table.values, self.table.get(self.message), &EnumValue::number);
    return value == self.table.values.end() ? "" : value->name;
}

void setEnumName(WritableSelf<EnumField> self, char const* name) {
    // The `string_view` makes the search compare characters, not addresses. A name that is not
    // listed leaves the field as it was.
    auto const value = std::ranges::find(self.table.values, std::string_view(name), &EnumValue::name);
    if (value != self.table.values.end()) {
        self.table.set(self.message, value->number);
    }
}

// Texts and bytes.

char const* getText(Self<TextField> self) {
    return self.table.get(self.message).c_str();
}

void setText(WritableSelf<TextField> self, char const* text) {
    self.table.getMutable(self.message)->assign(text);
}

/// A copy of a field's bytes, for a script that has asked for their address: the field's own may move
/// whenever the message changes.
struct AddressedBytes {
    AddressedBytes(Self<TextField> const& self, std::string const& bytes)
        : message(self.message), field(&self.table), bytes(bytes) {}

    bool isOf(Self<TextField> const& self) const {
        return message.get() == self.message && field == &self.table;
    }

    // Turns null when the message dies, so that a new message at the same address is not taken for
    // the old one.
    cstl::WeakHandle message;
    TextField const* field;
    std::string bytes;
    // Must stay declared after `bytes`, from which it is initialised. It refers to this object's
    // own string, so the object has to stay where it was built.
    KnownBlock block{std::as_bytes(std::span(bytes))};
};

// The address stays the same while the bytes do: two calls with "ab" share one copy, and after a
// change to "abc" the next call drops that copy and makes another. Copies for dead messages go in
// the same sweep.
void const* getBytes(Self<TextField> self) {
    // A list, because its elements keep their addresses when others come and go.
    static std::list<AddressedBytes> copies;
    std::string const& bytes = self.table.get(self.message);
    copies.remove_if([&](AddressedBytes const& copy) {
        return !copy.message.get() || (copy.isOf(self) && copy.bytes != bytes);
    });
    auto const copy = std::ranges::find_if(copies, [&](auto const& copy) { return copy.isOf(self); });
    return copy == copies.end() ? copies.emplace_back(self, bytes).bytes.data() : copy->bytes.data();
}

uint32_t getByteCount(Self<TextField> self) {
    return static_cast<uint32_t>(self.table.get(self.message).size());
}

void setBytes(WritableSelf<TextField> self, Memory source, int length) {
    std::span<std::byte const> const bytes = source.readable(length);
    // An empty span for a nonzero length counts as a refusal, and the field stays as it is. A
    // length of zero with a non-null source empties the field.
    if (source.data && (length == 0 || !bytes.empty())) {
        self.table.getMutable(self.message)->assign(cstl::asText(bytes));
    }
}

// Messages. Asking a default instance for a part to change gives another default instance, so that a chain of
// calls goes on harmlessly instead of failing on nil.

struct Part {
    int pushTo(lua_State* state) const {
        pushBorrowed(state, message, *type->info);
        if (message && message != type->defaultInstance()) {
            // The part belongs to the receiver, which is at stack index 1, so holding the part
            // must keep the receiver from being collected. The part itself is on top, having just
            // been pushed.
            keepAlive(state, 1, lua_gettop(state));
        }
        return 1;
    }

    MessageClass const* type;
    void const* message;
};

Part getPart(Self<MessageField> self) {
    return {self.table.type, self.table.get(self.message)};
}

Part getMutablePart(Self<MessageField> self) {
    // `getMutable` would write to an instance that all unset fields share, so a read-only receiver
    // gives what `getPart` reads.
    return self.isReadOnly() ? getPart(self) : Part{self.table.type, self.table.getMutable(self.message)};
}

Adopted releasePart(WritableSelf<MessageField> self) {
    MessageClass const& type = *self.table.type;
    return {self.table.release(self.message), type.info, type.destroyInDefaultPool, false};
}

int getCount(Self<RepeatedField> self) {
    return self.table.size(self.message);
}

Part getElement(Self<RepeatedField> self, int index) {
    // With three elements, 0 to 2 are valid, while -1 or 3 gives a null message and never reaches
    // `at`.
    bool const exists = index >= 0 && index < getCount(self);
    return {self.table.type, exists ? self.table.at(self.message, index) : nullptr};
}

Part addElement(Self<RepeatedField> self) {
    MessageClass const* const type = self.table.type;
    return {type, self.isReadOnly() ? type->defaultInstance() : self.table.add(self.message)};
}

/// Adds methods of one field, whose name stands between a prefix and a suffix.
struct FieldScope {
    template <auto Method>
    FieldScope& add(char const* prefix, char const* suffix = "") {
        // For a field `hp`, "set_" and "_cstr" give `set_hp_cstr`. The closure keeps the field's
        // address, so the table must outlive the closure.
        addMethod<Method>(scope, std::string(prefix) + field.name + suffix, field);
        return *this;
    }

    ClassScope& scope;
    Field const& field;
};

} // namespace

void addFieldMethods(ClassScope& scope, Field const& field) {
    FieldScope methods{scope, field};
    if (field.has) {
        methods.add<&has>("has_");
    }
    methods.add<&clear>("clear_");

    // Each method casts the stored address to the table type named in its `Self`, so kind and
    // table must agree: an `Enum` entry has to be an `EnumField`, whose base also serves
    // `setValue<int32_t>`.
    switch (field.kind) {
    case FieldKind::Int32:
        methods.add<&getValue<int32_t>>("").add<&setValue<int32_t>>("set_");
        break;
    case FieldKind::Int64:
        methods.add<&getInt64>("").add<&setInt64>("set_");
        break;
    case FieldKind::Float:
        methods.add<&getValue<float>>("").add<&setValue<float>>("set_");
        break;
    case FieldKind::Bool:
        methods.add<&getValue<bool>>("").add<&setValue<bool>>("set_");
        break;
    case FieldKind::Enum:
        methods.add<&getEnum>("").add<&setValue<int32_t>>("set_");
        methods.add<&getEnumName>("", "_cstr").add<&setEnumName>("set_", "_cstr");
        break;
    case FieldKind::Bytes:
        methods.add<&setBytes>("set_", "_void")
            .add<&getBytes>("get_", "_void")
            .add<&getByteCount>("get_", "_length");
        [[fallthrough]];
    case FieldKind::String:
        methods.add<&getText>("", "_cstr").add<&setText>("set_");
        break;
    case FieldKind::Message:
        methods.add<&getPart>("").add<&getMutablePart>("mutable_").add<&releasePart>("release_");
        break;
    case FieldKind::RepeatedMessage:
        methods.add<&getCount>("", "_size")
            .add<&getElement>("")
            .add<&getElement>("mutable_")
            .add<&addElement>("add_");
        break;
    }
}

} // namespace luabind::protocol
