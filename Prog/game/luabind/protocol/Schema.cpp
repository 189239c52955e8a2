/*
 * Ends a message in two steps: it walks the message and the parts inside it to invalidate their
 * handles, and then frees the whole. The walk reads the parts through the field tables, so it has
 * to come first.
 */
#include "game/luabind/protocol/Schema.h"

#include "cstl/WeakHandle.h"
#include "mem/New.h"

#include <google/protobuf/message.h>

namespace luabind::protocol {
namespace {

void reportDestroyed(MessageClass const& type, void* message);

void reportDestroyed(MessageField const& field, void* message) {
    // An unset field yields the default instance, which is shared and outlives this message, so it
    // must not be reported.
    if (void const* const part = field.get(message); part != field.type->defaultInstance()) {
        reportDestroyed(*field.type, const_cast<void*>(part));
    }
}

void reportDestroyed(RepeatedField const& field, void* message) {
    // Scripts may still hold the cleared elements, and adding is the only way to reach those.
    while (field.spareCount(message) > 0) {
        field.add(message);
    }
    for (int index = 0; index < field.size(message); ++index) {
        reportDestroyed(*field.type, field.at(message, index));
    }
}

void reportDestroyed(MessageClass const& type, void* message) {
    cstl::notifyDestroyed(message, type.size);
    for (Field const* field : type.fields) {
        if (field->kind == FieldKind::Message) {
            reportDestroyed(static_cast<MessageField const&>(*field), message);
        } else if (field->kind == FieldKind::RepeatedMessage) {
            reportDestroyed(static_cast<RepeatedField const&>(*field), message);
        }
    }
}

} // namespace

void destroyMessage(MessageClass const& type, void* message, mem::PoolPtr const& pool) {
    reportDestroyed(type, message);
    mem::destroy(pool, &type.asMessage(message));
}

} // namespace luabind::protocol
