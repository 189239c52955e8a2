/*
 * Builds, loads and clones lights, relocating the node pointer after loading and translating it
 * when cloning.
 */
#include "gfx/light/LightSource.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

DATACOMPILE_REGISTER(gfx::light::LightSource);

namespace gfx::light {

LightSource::LightSource(Kind kind, SceneNode& node, Color const& color, float range)
    : node(&node), kind(kind), color(color), range(range) {}

LightSource::LightSource(datacompile::Input& in) {
    // The node takes 4 bytes and the colour 16; a change to the members must be repeated here.
    IMAGE_LAYOUT(LightSource, 28, (node, 0), (kind, 4), (color, 8), (range, 24));
    in.relocate(node);
    in.record(this);
}

LightSource::LightSource(LightSource const& source, datainstance::PointerTranslator& translator)
    : LightSource(source) {
    // The copy above still points to the source's node, so the clone's replaces it.
    node = datainstance::cloneRef(source.node, translator);
}

void LightSource::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(node, translator);
}

} // namespace gfx::light
