#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <span>

namespace datainstance {
class PointerTranslator;
}

namespace gfx {
class SceneNode;
}

namespace anim::ext {

/// The scene nodes that a pose's bones move, in the pose's order. Outside an image it owns its entries, but
/// not their names. An instance has the copies of the nodes, and releases them with itself.
struct SceneNodeSequence {
    struct Entry {
        Entry(char const* boneName = nullptr, gfx::SceneNode* target = nullptr)
            : name(boneName), node(target) {}
        explicit Entry(datacompile::Input& in);

        /// Image hook.
        bool _Validator() const { return node != nullptr; }

        char const* name;
        gfx::SceneNode* node;
    };

    explicit SceneNodeSequence(std::span<Entry const> targets);
    explicit SceneNodeSequence(datacompile::Input& in);
    SceneNodeSequence(SceneNodeSequence const& source, datainstance::PointerTranslator& translator);
    SceneNodeSequence(SceneNodeSequence const&) = delete;
    SceneNodeSequence& operator=(SceneNodeSequence const&) = delete;
    ~SceneNodeSequence() { delete[] entries; }

    void destroyMembers(datainstance::PointerTranslator& translator);

    std::span<Entry> targets() const { return {entries, count}; }

    Entry* entries;
    uint32_t count;
};

IMAGE_LAYOUT(SceneNodeSequence, 8, (entries, 0), (count, 4));
IMAGE_LAYOUT(SceneNodeSequence::Entry, 8, (name, 0), (node, 4));

} // namespace anim::ext
