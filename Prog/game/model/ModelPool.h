#pragma once

#include "mem/New.h"

namespace model {

inline constexpr char const* logChannel = "model";

/// Where everything of the data model lives. Empty while there is no Manager.
mem::PoolPtr const& pool();

/// A node, filter or the like in the model's pool; null when that is exhausted.
template <class T, class... Args>
[[nodiscard]] T* create(Args&&... args) {
    return mem::create<T>(pool(), std::forward<Args>(args)...);
}

} // namespace model
