#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

namespace anim {

/// Base of whatever an event carries for its listeners.
class UserData {
public:
    UserData() = default;
    explicit UserData(datacompile::Input& in);
    virtual ~UserData() = default;

    virtual rtti::TypeId typeId() const = 0;
};

IMAGE_LAYOUT(UserData, 4);

} // namespace anim
