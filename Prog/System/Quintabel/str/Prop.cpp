/*
 * Keeps one counted record for each distinct text, in an ordered set that is created with the
 * first record and deleted with the last. Copying a handle raises the record's count, and
 * destroying one lowers it. At zero the record is erased.
 */
#include "str/Prop.h"

#include "cstl/Crc32.h"

#include <set>
#include <utility>

namespace str {
namespace {

using Key = std::pair<uint32_t, std::string_view>;

struct EntryOrder {
    using is_transparent = void;

    static Key keyOf(Key const& key) { return key; }
    static Key keyOf(detail::Entry const& entry) { return {entry.key, entry.text}; }

    // The CRC decides first; the texts matter only when two CRCs agree.
    bool operator()(auto const& left, auto const& right) const { return keyOf(left) < keyOf(right); }
};

using Table = std::set<detail::Entry, EntryOrder>;

/// Exists while it has entries, so that static handles may be made and destroyed in any order.
constinit Table* table = nullptr;

} // namespace

detail::Entry const* PropManager::add(std::string_view text) {
    if (!table) {
        table = new Table;
    }
    // Only views the caller's text, so a text already present is found without building a string.
    Key const key(typeIdOfName(text), text);
    auto entry = table->find(key);
    if (entry == table->end()) {
        entry = table->insert({key.first, std::string(text)}).first;
    }
    ++entry->references;
    return &*entry;
}

void PropManager::erase(detail::Entry const* entry) {
    table->erase(table->find(*entry));
    if (table->empty()) {
        delete std::exchange(table, nullptr);
    }
}

size_t PropManager::size() {
    return table ? table->size() : 0;
}

constinit Prop const Prop::nullString;
Prop const Prop::emptyString("");

Prop::Prop(Prop const& other) : _entry(other._entry) {
    if (_entry) {
        ++_entry->references;
    }
}

Prop::Prop(Prop&& other) noexcept : _entry(std::exchange(other._entry, nullptr)) {}

// After the swap the parameter holds the old entry, and its destructor releases it.
Prop& Prop::operator=(Prop other) noexcept {
    std::swap(_entry, other._entry);
    return *this;
}

Prop::~Prop() {
    if (_entry && --_entry->references == 0) {
        PropManager::erase(_entry);
    }
}

} // namespace str
