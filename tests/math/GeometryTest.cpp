/*
 * Checks rays, segments, circles and view frustums against shapes placed so that the results can
 * be worked out by hand. Most tests walk a table of cases and name the failing one in the message.
 */
#include "math/Frustum.h"
#include "math/Intersection.h"
#include "tests/support/vectors/VectorMatchers.h"

#include <optional>

namespace math {
namespace {

// Spans x from 3 to 7 on the X axis.
constexpr Sphere ball{{5, 0, 0}, 2};

TEST(Intersection, RaysHitWhereTheyEnterOrLeaveASphere) {
    struct Case {
        char const* name;
        Vector3 origin;
        float maxDistance;
        std::optional<float> hit;
    };
    // Rays run along +X. From the origin the sphere begins at 3, beyond a reach of 2.5. From x = 4
    // the ray leaves at 7, also a distance of 3. Starting on the surface counts as a hit at 0 when
    // heading inward, and as a miss when heading outward.
    for (Case const& c : {Case{"from outside", vZero, 10, 3},
                          {"too short", vZero, 2.5f, {}},
                          {"passing by", {0, 2.5f, 0}, 10, {}},
                          {"from inside", {4, 0, 0}, 10, 3},
                          {"from the surface inward", {3, 0, 0}, 10, 0},
                          {"from the surface outward", {7, 0, 0}, 10, {}}}) {
        // The -1 must survive a miss, which shows that the output is left untouched.
        float hit = -1;
        EXPECT_EQ(intersectRaySphere(c.origin, vUnitX, c.maxDistance, ball, &hit), c.hit.has_value())
            << c.name;
        EXPECT_EQ(hit, c.hit.value_or(-1)) << c.name;
    }
}

TEST(Intersection, SegmentsReportFractionAndNormal) {
    float fraction = 0;
    Vector3 normal{};
    // The segment is 16 long and meets the top of the sphere, y = 2, after 8, so the fraction is 8
    // / 16 = 0.5.
    ASSERT_TRUE(intersectSegment({5, 10, 0}, {5, -6, 0}, ball, &fraction, &normal));
    EXPECT_FLOAT_EQ(fraction, 0.5f);
    EXPECT_THAT(normal, support::IsNear(vUnitY));
    // A segment without length reports no hit, even at the centre.
    EXPECT_FALSE(intersectSegment(ball.centre, ball.centre, ball));
}

TEST(Intersection, SegmentsAndRaysTouchCircles) {
    struct Case {
        Vector2 centre;
        bool segment, ray;
    };
    // With radius 1, a centre at height 1 just touches and counts. At x = 12 the circle lies past
    // the segment's end, 10, but still on the ray.
    for (Case const& c : {Case{{5, 1}, true, true},
                          {{5, 1.1f}, false, false},
                          {{-0.5f, 0}, true, true},
                          {{-2, 0}, false, false},
                          {{10.5f, 0}, true, true},
                          {{12, 0}, false, true}}) {
        SCOPED_TRACE(testing::PrintToString(c.centre));
        EXPECT_EQ(segmentTouchesCircle2D(v2Zero, {10, 0}, c.centre, 1), c.segment);
        EXPECT_EQ(rayTouchesCircle2D(v2Zero, v2UnitX, c.centre, 1), c.ray);
    }
}

TEST(Frustum, CullsOnlyBoxesWhollyBeyondAPlane) {
    Matrix44 projection;
    // With a right angle of view, the visible half-width equals the depth.
    perspectiveFov(projection, pi / 2, 1, 1, 100);
    Frustum frustum;
    frustum.set(projection);
    // The near plane: -z - 1 is zero at z = -1 and positive further into the view.
    EXPECT_THAT(frustum.planes[0], support::IsNear(Vector4{0, 0, -1, -1}));

    // The boxes reach 1 to each side. At z = -10 the far face lies at depth 11, so a box from x =
    // 10 to 12 still overlaps the view, while one from 12 to 14 is outside.
    std::pair<Vector3, bool> const cases[] = {
        {{0, 0, -10}, true},    {{11, 0, -10}, true},  {{0, 0, -0.5f}, true},
        {{0, 0, 1}, false},     {{0, 0, -102}, false}, {{13, 0, -10}, false},
        {{-13, 0, -10}, false}, {{0, 13, -10}, false}, {{0, -13, -10}, false},
    };
    constexpr AABB cube{{-1, -1, -1}, {1, 1, 1}};
    for (auto const& [centre, visible] : cases) {
        SCOPED_TRACE(testing::PrintToString(centre));
        EXPECT_EQ(frustum.testBox({centre + cube.min, centre + cube.max}), visible);
        EXPECT_EQ(frustum.testTransformedBox(cube, translationMatrix(centre)), visible);
    }
}

} // namespace
} // namespace math
