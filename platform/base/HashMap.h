#pragma once

#include "platform/base/ArrayListT.h"
#include "platform/base/String.h"

#include <initializer_list>
#include <unordered_map>

namespace Tizen::Base::Collection {

/// Texts by key, for reading.
class IMap {
public:
    virtual ~IMap() = default;

    /// Null when the key is missing.
    virtual String const* GetValue(String const& key) const = 0;
    /// In no particular order.
    virtual ArrayListT<String> GetKeys() const = 0;
};

/// Texts by key. It holds its own copies, so nobody has to free keys or values.
class HashMap final : public IMap {
public:
    HashMap() = default;
    HashMap(std::initializer_list<std::pair<String, String>> entries);
    explicit HashMap(IMap const& other);

    /// `KeyAlreadyExists` leaves the old value.
    result Add(String const& key, String const& value);

    String const* GetValue(String const& key) const override;
    ArrayListT<String> GetKeys() const override;

private:
    std::unordered_map<std::u16string, String> _entries;
};

} // namespace Tizen::Base::Collection
