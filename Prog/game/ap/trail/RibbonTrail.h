#pragma once

#include "cstl/BidirectionalList.h"
#include "game/ap/trail/TrailDummy.h"
#include "game/input/Ribbon.h"

namespace ap::trail {

/// Base of the trails that draw a fading ribbon through the places where their point has been. Every update
/// adds a joint. Some of the joints become the ribbon's anchors. The ribbon may end at one that has expired,
/// so those go when they have been drawn, or a second later.
class RibbonTrail : public TrailDummy {
public:
    struct Joint {
        /// In pixels.
        math::Vector2 pos;
        /// The seconds that are left, and their share of the lifetime. Both go on falling below 0.
        float time;
        float alpha;
        /// Half the ribbon's width; for a `ZTrail`, the depth factor.
        float width;
    };

    /// Draws only while the point is active.
    void render() final;

    /// Adds a joint by hand, at the old end.
    void appendJoint(Joint const& joint) { _joints.push_back(joint); }
    uint32_t getJointCount() const { return _joints.size(); }
    /// Of the strip that was built last.
    uint32_t getVertexCount() const { return _ribbon.getVertexCount(); }

protected:
    /// How anchors are picked from the joints.
    struct Anchoring {
        /// The least distance, in pixels, of an anchor from the joint that it is measured from.
        float spacing;
        /// Otherwise the third anchor, like all later ones, is measured from the joint behind the second.
        bool measuresThirdFromSecond;
    };

    /// A texture that doesn't load is logged, and the ribbon is drawn without.
    RibbonTrail(float scale, char const* texture, gfx::Color const& color, float lifeTime);

    void _ageJoints(float dt);
    void _addNewestJoint(math::Vector2 const& position, float width);

    virtual Anchoring _anchoring() const = 0;
    virtual input::Ribbon::Joint _shape(Joint const& joint, bool isTail) const = 0;

    input::Ribbon _ribbon;
    float _scale;
    gfx::Argb _color;
    float _lifeTime;

private:
    using Iterator = cstl::BidirectionalList<Joint>::Iterator;

    /// The first joint behind `from` that is far enough from it. Gives the end for the end.
    Iterator _findAnchor(Iterator from, float spacing);
    /// Lays out the strip from its second anchor to its tail, and gives the first joint that can be dropped.
    Iterator _addBody(input::Ribbon::Strip& strip, Iterator anchor, Anchoring const& anchoring);

    /// The newest first.
    cstl::BidirectionalList<Joint> _joints;
};

} // namespace ap::trail
