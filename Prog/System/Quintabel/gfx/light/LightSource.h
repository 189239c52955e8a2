#pragma once

#include "gfx/Color.h"
#include "gfx/SceneNode.h"

namespace gfx::light {

/// A light that an asset carries. Its node's world matrix places it.
struct LightSource {
    enum Kind : uint32_t {
        Ambient,
        /// Shines along its node's -Z axis.
        Directional,
        /// Fades to nothing at `range`, unless that is 0.
        Point
    };

    LightSource(Kind kind, SceneNode& node, Color const& color, float range = 0);
    explicit LightSource(datacompile::Input& in);
    LightSource(LightSource const& source, datainstance::PointerTranslator& translator);

    void destroyMembers(datainstance::PointerTranslator& translator);

    /// Image hook.
    bool _Validator() const { return node && kind <= Point; }

    SceneNode* node;
    uint32_t kind;
    /// Its alpha is not used.
    Color color;
    float range;
};

} // namespace gfx::light
