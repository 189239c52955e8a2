#pragma once

#include "gmd/Primitive.h"

namespace gmd {

/// The primitives on the screen, in the order of their adding. It owns none of them.
class DrawList {
public:
    /// Lets go of the primitives that are still listed.
    ~DrawList();

    /// Ignores null, dummies, and what is in a list already.
    void add(Primitive* primitive);
    /// Ignores what is not in this list.
    void remove(Primitive* primitive);
    bool has(Primitive const* primitive) const;

    void draw(cam::Camera& camera);

private:
    cstl::ExclusiveBidirectionalList<Primitive> _primitives;
};

} // namespace gmd
