#pragma once

#include "gfx/RenderItem.h"

namespace mesh {

/// A named part of a mesh that can be hidden, with one render item for each of its materials.
struct SubMesh {
    enum Flags : uint32_t { Visible = 1 };

    explicit SubMesh(datacompile::Input& in);
    SubMesh(SubMesh const& source, datainstance::PointerTranslator& translator);

    void destroyMembers(datainstance::PointerTranslator& translator);

    std::span<gfx::RenderItem> renderItems() const { return {items, itemCount}; }

    bool isVisible() const { return (flags & Visible) != 0; }
    void setVisible(bool visible) { flags = visible ? flags | Visible : flags & ~Visible; }

    char const* name;
    uint32_t itemCount;
    gfx::RenderItem* items;
    uint32_t flags;
};

IMAGE_LAYOUT(SubMesh, 16, (items, 8), (flags, 12));

} // namespace mesh
