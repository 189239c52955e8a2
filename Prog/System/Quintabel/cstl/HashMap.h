#pragma once

#include "cstl/StringF.h"

#include <unordered_map>

namespace cstl {

/// A name as a key: its first 63 characters, compared exactly.
using StrKey = StringF<64>;

template <class Key>
struct Hasher : std::hash<Key> {
    DECLARE_TYPE_ID(Hasher, rtti::templateId("cstl::Hasher", rtti::typeId<Key>));
};

template <>
struct Hasher<StrKey> {
    DECLARE_TYPE_ID(Hasher, rtti::templateId("cstl::Hasher", typeIdOfName("cstl::StrKey")));

    constexpr uint32_t operator()(StrKey const& key) const {
        uint32_t hash = 0;
        for (unsigned char const character : key.view()) {
            hash = 2 * hash + 4 * character;
        }
        return hash;
    }
};

/// Its nodes come from the default pool, like everything that the standard containers allocate.
template <class Key, class Value>
using HashMap = std::unordered_map<Key, Value, Hasher<Key>>;

} // namespace cstl
