#pragma once

#include "cstl/ArrayCompile.h"
#include "cstl/ArrayRuntime.h"
#include "sound2/Fade.h"
#include "sound2/data/NodePathNode.h"

namespace sound2 {

/// A number that the game sets and that curves turn into volume, pitch or low-pass. UI thread only.
struct GameParameter : NodePathNode {
    explicit GameParameter(datacompile::Input& in) : NodePathNode(in) { in.record(this); }

    float value; ///< the global one, for objects that have none of their own
    float minValue;
    float maxValue;
};

IMAGE_LAYOUT(GameParameter, 20, (value, 8), (maxValue, 16));

/// By its exact name, in the installed project; null when there is none.
GameParameter* findGameParameter(char const* name);

/// Clamps the value, NaN to the maximum. An unknown name is ignored.
void setGameParameter(char const* name, float value);

/// A point of a curve, with the shape of the segment that ends at it.
struct CurveSegment {
    float inValue;
    float outValue;
    CurveShape shape;
};

IMAGE_LAYOUT(CurveSegment, 12);

struct RTPCCurve {
    explicit RTPCCurve(datacompile::Input& in) : points(in) {
        in.relocate(parameter);
        in.record(this);
    }

    bool _Validator() const;

    /// Level beyond both ends.
    float evaluateCurve(float value) const;
    float evaluateCurve() const { return evaluateCurve(parameter->value); }

    GameParameter* parameter;
    cstl::ArrayRuntime<CurveSegment> points; ///< by ascending `inValue`
};

IMAGE_LAYOUT(RTPCCurve, 12, (points, 4));

/// `N` / 2 ranges of indices that lie close together.
template <class Base, class Offset, uint32_t N>
struct MultiRange {
    DECLARE_TYPE_ID(MultiRange, rtti::templateId("sound2::MultiRange", rtti::typeId<Base>) + 36 * N);

    static constexpr uint32_t rangeCount = N / 2;

    uint32_t begin(uint32_t range) const { return base + bounds[2 * range]; }
    uint32_t end(uint32_t range) const { return base + bounds[2 * range + 1]; }

    Base base;
    cstl::ArrayCompile<Offset, N> bounds;
};

} // namespace sound2
