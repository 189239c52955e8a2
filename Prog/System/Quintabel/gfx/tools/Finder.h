#pragma once

#include "cstl/Pointer.h"
#include "datacompile/ExportArray.h"
#include "datacompile/Input.h"
#include "datainstance/Instancing.h"
#include "gfx/tools/FinderEntry.h"

#include <algorithm>

namespace gfx::tools {

/// A table in a data image that maps names to lists of items. Look-ups are binary searches and allocate
/// nothing. Use it as a `NameFinder`.
template <class Slot, bool isSorted>
class Finder {
public:
    DECLARE_TYPE_ID(Finder, rtti::templateId("gfx::tools::Finder", rtti::typeId<Slot>, isSorted));

    /// Walks the items of some entries, in the order of their names; by its own members or in a range-for.
    class Iterator {
    public:
        Iterator() = default;
        Iterator(Slot const* items, std::span<FinderEntry const> entries) : _items(items), _entries(entries) {
            _skipFinishedEntries();
        }

        bool atEnd() const { return _entries.empty(); }
        char const* name() const { return _entries.front().name; }
        /// Null at the end.
        auto* item() const { return atEnd() ? nullptr : _items[_entries.front().first + _position].get(); }

        void next() {
            ++_position;
            _skipFinishedEntries();
        }

        Iterator begin() const { return *this; }
        std::default_sentinel_t end() const { return {}; }
        auto* operator*() const { return item(); }
        void operator++() { next(); }
        bool operator==(std::default_sentinel_t) const { return atEnd(); }

    private:
        void _skipFinishedEntries() {
            while (!atEnd() && _position >= _entries.front().count) {
                _entries = _entries.subspan(1);
                _position = 0;
            }
        }

        Slot const* _items = nullptr;
        std::span<FinderEntry const> _entries;
        int32_t _position = 0;
    };

    using Range = Iterator;

    explicit Finder(datacompile::Input& in) : items(in), entries(in) { in.record(this); }

    /// Copies the items, and shares the entries with `source`.
    Finder(Finder const& source, datainstance::PointerTranslator& translator)
        : items(new Slot[source.items.size()], source.items.size()), entries(source.entries) {
        for (uint32_t i = 0; i < items.size(); ++i) {
            items[i] = datainstance::cloneRef(source.items[i].get(), translator);
        }
    }

    void destroyMembers(datainstance::PointerTranslator& translator) {
        for (Slot const& slot : items) {
            auto* item = slot.get();
            datainstance::destroyRef(item, translator);
        }
        delete[] items.data();
    }

    /// The items of this name. Names compare byte by byte, and null finds nothing.
    Iterator find(char const* name) const { return {items.data(), FinderEntry::named(entries, name)}; }
    Range findRange(char const* name) const { return find(name); }
    /// The items of every name that starts with `prefix`.
    Iterator findPrefixRange(char const* prefix) const {
        return {items.data(), FinderEntry::startingWith(entries, prefix)};
    }

    /// Image hooks.
    bool _Validator() const {
        return std::ranges::all_of(entries,
                                   [this](FinderEntry const& entry) { return entry.fits(items.size()); });
    }

    bool isValidIn(datacompile::ImageDirectory const& directory) const {
        return std::ranges::all_of(items, [&](Slot const& slot) { return directory.holds(slot.get()); });
    }

    datacompile::ExportArray<Slot> items;
    datacompile::ExportArray<FinderEntry> entries;
};

/// All of these are stored as one type, whatever their items are.
template <class Item>
using NameFinder = Finder<cstl::Pointer<Item>, true>;

IMAGE_LAYOUT(NameFinder<char>, 24, (items, 0), (entries, 12));

} // namespace gfx::tools
