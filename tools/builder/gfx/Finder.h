#pragma once

#include "gfx/tools/Finder.h"
#include "tools/builder/Image.h"

#include <map>

namespace builder {

/// Objects of an image by name. Those of one name keep the order in which they were inserted.
template <class Item>
using NamedItems = std::multimap<std::string, Item*>;

/// Adds a finder with one entry for each name.
template <class Item>
gfx::tools::NameFinder<Item>& addFinder(Image& image, NamedItems<Item> const& items) {
    auto& finder = image.add<gfx::tools::NameFinder<Item>>();
    std::map<std::string, int32_t> counts;
    auto slot = image.makeArray(finder.items, items.size()).begin();
    for (auto const& [name, item] : items) {
        image.link(*slot++, item);
        ++counts[name];
    }

    auto entry = image.makeArray(finder.entries, counts.size()).begin();
    uint32_t first = 0;
    for (auto const& [name, count] : counts) {
        image.setText(entry->name, name);
        entry->first = first;
        entry->count = count;
        first += count;
        ++entry;
    }
    return finder;
}

} // namespace builder
