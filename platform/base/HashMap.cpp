/*
 * Stores texts under the UTF-16 units of their keys. Both filling constructors go through Add, so
 * the first of several entries with the same key stays.
 */
#include "platform/base/HashMap.h"

namespace Tizen::Base::Collection {

HashMap::HashMap(std::initializer_list<std::pair<String, String>> entries) {
    for (auto const& [key, value] : entries) {
        Add(key, value);
    }
}

HashMap::HashMap(IMap const& other) {
    for (String const& key : other.GetKeys()) {
        // Relies on the other map having a value for each key it lists.
        Add(key, *other.GetValue(key));
    }
}

result HashMap::Add(String const& key, String const& value) {
    return _entries.emplace(key.GetUnits(), value).second ? Result::Success : Result::KeyAlreadyExists;
}

String const* HashMap::GetValue(String const& key) const {
    auto const entry = _entries.find(key.GetUnits());
    // The pointer survives later additions, because an unordered_map doesn't move its elements
    // when it grows.
    return entry == _entries.end() ? nullptr : &entry->second;
}

ArrayListT<String> HashMap::GetKeys() const {
    ArrayListT<String> keys;
    for (auto const& entry : _entries) {
        keys.Add(String(entry.first));
    }
    return keys;
}

} // namespace Tizen::Base::Collection
