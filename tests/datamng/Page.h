#pragma once

#include "cstl/ArrayRuntime.h"
#include "cstl/VectorFixArray.h"
#include "tools/builder/Image.h"

namespace sample {

/// The root of the files in these tests: a number, and references to other pages.
struct Page {
    /// The numbers of the pages built so far, in order; and how many of them are alive.
    static inline cstl::VectorFixArray<uint32_t, 64> built;
    static inline int alive = 0;

    explicit Page(datacompile::Input& in) : links(in), isAlive(0) { in.record(this); }

    bool _Validator() const { return number != invalidNumber; }

    void _PostCreator() {
        built.push_back(number);
        isAlive = 1;
        ++alive;
    }

    void _Destructor() { alive -= isAlive; }

    static constexpr uint32_t invalidNumber = 666;

    cstl::ArrayRuntime<datamng::ExtPtr<Page>> links;
    uint32_t number;
    int isAlive;
};

inline builder::Image page(uint32_t number, std::vector<std::string> const& links = {}) {
    builder::Image image;
    auto& root = image.add<Page>();
    root.number = number;
    auto const slots = image.makeArray(root.links, links.size());
    for (size_t index = 0; index < links.size(); ++index) {
        image.linkFile(slots[index], links[index]);
    }
    return image;
}

} // namespace sample

DATACOMPILE_REGISTER(sample::Page);
