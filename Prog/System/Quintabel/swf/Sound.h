#pragma once

#include "swf/Charaster.h"

namespace swf {

/// A sound that a movie's author has placed. The player loads it and leaves it silent.
class Sound final : public Charaster {
public:
    explicit Sound(datacompile::Input& in);

    void render(StateBlock, RenderContext const&) const override {}
    Sound* asSound() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<Sound>; }

    char const* source;
};
IMAGE_LAYOUT(Sound, 12, (source, 8));

} // namespace swf
