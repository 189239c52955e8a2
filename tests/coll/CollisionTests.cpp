/*
 * Compares ray casts, closest-point queries and the sweep over sphere intervals with slower
 * calculations written here, or with numbers worked out by hand. The fixture stores the same
 * random triangles as two kinds of shape, loads them back through a data image and prepares a
 * world. The random tests put those shapes under random transforms, move plain copies of the
 * triangles likewise, and expect the world to agree with the copies. One generator with a fixed
 * seed feeds every draw, so a changed order of draws changes the scenes.
 */
#include "coll/Agents.h"
#include "coll/TransformShape.h"
#include "coll/World.h"
#include "datamng/LoadFile.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/data/HandImage.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/vectors/VectorMatchers.h"
#include "tools/builder/coll/CollisionShapes.h"

#include <random>

namespace coll {
namespace {

using builder::Corners;
using math::Vector3;
using support::IsNear;
using support::IsWithin;

// The oracles below use other methods than the library does.

/// Solves start + t (end - start) = a + u (b - a) + v (c - a) by Cramer's rule; 1 for a miss.
float crossing(Corners const& corners, Vector3 const& start, Vector3 const& end) {
    // The determinant of the three vectors as columns, which Cramer's rule needs once for the
    // whole and once for each unknown.
    auto const volume = [](Vector3 const& x, Vector3 const& y, Vector3 const& z) {
        return dot(x, cross(y, z));
    };
    // Reversed so that the equation reads offset = t * back + u * first + v * second. Each unknown
    // is then found by putting offset in the place of its own vector.
    Vector3 const back = start - end;
    Vector3 const first = corners[1] - corners[0];
    Vector3 const second = corners[2] - corners[0];
    Vector3 const offset = start - corners[0];
    float const whole = volume(back, first, second);
    float const t = volume(offset, first, second) / whole;
    float const u = volume(back, offset, second) / whole;
    float const v = volume(back, first, offset) / whole;
    // For a segment parallel to the plane, whole is 0, so t is infinite or NaN, fails the
    // comparisons and counts as a miss.
    return t >= 0 && t < 1 && u >= 0 && v >= 0 && u + v <= 1 ? t : 1;
}

/// Marches along the segment until it passes the surface; 1 for a miss.
float crossing(Vector3 const& centre, float radius, Vector3 const& start, Vector3 const& end) {
    constexpr int steps = 1000;
    auto const isInside = [&](float t) { return distance(math::lerp(start, end, t), centre) < radius; };
    int step = 0;
    // Compares with the state at the start rather than with "inside", so a segment that starts
    // within the sphere finds its way out. The answer is the first step past the surface, hence up
    // to 0.001 too large.
    while (step < steps && isInside(static_cast<float>(step) / steps) == isInside(0)) {
        ++step;
    }
    return static_cast<float>(step) / steps;
}

/// The least distance to a fine lattice of the triangle's points.
float sampledDistance(Corners const& corners, Vector3 const& point) {
    // Edges are at most 4 * sqrt(3), about 6.9, long in the fixture, so neighbouring lattice
    // points lie less than 0.29 apart. Every sample is a point of the triangle, so the result can
    // exceed the true distance but, rounding aside, not fall below it.
    constexpr int steps = 24;
    float least = math::infinity;
    for (int u = 0; u <= steps; ++u) {
        for (int v = 0; u + v <= steps; ++v) {
            Vector3 const along = (corners[1] - corners[0]) * u + (corners[2] - corners[0]) * v;
            least = std::min(least, distance(corners[0] + along / steps, point));
        }
    }
    return least;
}

// A SphereShape takes a radius and no centre, so a transform has to carry it to its place.
ShapePtr sphereAt(Vector3 const& centre, float radius) {
    return new TransformShape(new SphereShape(radius), {.translation = centre});
}

// Members are destroyed in reverse order, so the world goes first, while the loaded shapes it may
// still refer to exist.
class Collision : public testing::Test {
protected:
    Collision() {
        for (int i = 0; i < 12; ++i) {
            Vector3 const place = randomPoint(3);
            triangles.push_back({place + randomPoint(2), place + randomPoint(2), place + randomPoint(2)});
        }
        // Both shapes are built from the same triangles, so one set of expected results serves for
        // either of them.
        builder::Image image;
        image.setRoot(builder::addListShape(image, {&builder::addSoupShape(image, triangles),
                                                    &builder::addGridShape(image, triangles, 1.5f)}));
        data.writeImage("/shapes", image);
        stored = datamng::loadFile<ListShape>("/shapes");
    }

    // A fatal assertion can't be used in a constructor. Failing here instead keeps the test body
    // from running on a null list.
    void SetUp() override {
        ASSERT_FALSE(stored.isNull());
        world->initAgents();
    }

    Vector3 randomPoint(float reach) {
        std::uniform_real_distribution<float> coordinate(-reach, reach);
        // A braced list is evaluated from left to right, which fixes the order of the draws.
        return {coordinate(random), coordinate(random), coordinate(random)};
    }

    Transform randomPlace() {
        return {math::rotationFromTo(math::vUnitX, normalized(randomPoint(1))), randomPoint(2)};
    }

    std::vector<Corners> placedTriangles(Transform const& place) const {
        std::vector<Corners> placed = triangles;
        for (Corners& corners : placed) {
            for (Vector3& corner : corners) {
                // Rotates first and translates afterwards; the other order would turn the
                // translation too.
                corner = transformPoint(corner, place.rotation) + place.translation;
            }
        }
        return placed;
    }

    ClosestPointCollector closestTo(ShapePtr const& shape, float maxDistance) {
        ClosestPointCollector collector;
        world->getClosestPoints(shape, {maxDistance, &world->getAgents()}, collector);
        return collector;
    }

    std::mt19937 random{1};
    std::vector<Corners> triangles;
    support::DataFolder data;
    datamng::ExtPtr<ListShape> stored;
    cstl::ScopedSingleton<World> world;
};

TEST_F(Collision, RaysFindTheNearestOfAllKindsOfShape) {
    for (ShapePtr const& geometry : stored->members) {
        Transform const outer = randomPlace();
        Transform const inner = randomPlace();
        // The geometry sits under two transforms with a list between them, so a ray has to be
        // carried through nested spaces and its normal carried back.
        ShapePtr const placed = new TransformShape(geometry, inner);
        cstl::RefPtr const list(new ListShape);
        list->addShape(placed);
        ShapePtr const tree = new TransformShape(list, outer);
        Vector3 const centre = randomPoint(2);
        ShapePtr const ball = sphereAt(centre, 1.5f);
        ShapePtr const core = new SphereShape(1);
        for (ShapePtr const& shape : {ball, tree, core}) {
            world->addShape(shape);
        }
        // A corner goes through inner first and outer second, as it does in the tree.
        std::vector<Corners> const faces = placedTriangles(inner.within(outer));

        std::map<Shape const*, int> hits;
        for (int i = 0; i < 300; ++i) {
            RayQuery const query = {nullptr, randomPoint(6), randomPoint(4)};
            RayResult expected;
            for (Corners const& face : faces) {
                Vector3 const normal = normalized(cross(face[1] - face[0], face[2] - face[0]));
                // The expected shape is the transform directly around the triangles, not the tree
                // that was added to the world. Misses are offered too, as the fraction 1, and must
                // not count as hits.
                expected.offer(crossing(face, query.start, query.end), normal, placed.get());
            }
            for (auto const& [shape, middle, radius] :
                 {std::tuple(ball, centre, 1.5f), {core, math::vZero, 1}}) {
                float const fraction = crossing(middle, radius, query.start, query.end);
                // The normal points away from the centre even when the ray starts inside. A ray is
                // at most 10 * sqrt(3), about 17.3, long, so one marching step shifts the point by
                // at most 0.0173, which is why 0.02 is allowed below.
                expected.offer(fraction, normalized(math::lerp(query.start, query.end, fraction) - middle),
                               shape.get());
            }
            RayResult found;
            EXPECT_EQ(world->raycast(query, found), expected.hasHit());
            EXPECT_NEAR(found.fraction, expected.fraction, 0.002f);
            EXPECT_THAT(found.normal, IsWithin(0.02f, expected.normal));
            EXPECT_EQ(found.shape.get(), expected.shape.get());
            ++hits[found.shape.get()];
        }
        // The four keys are placed, ball, core and the null pointer of the rays that missed.
        EXPECT_EQ(hits.size(), 4u) << "each shape was hit, and some rays missed";
        // The next geometry must not meet shapes left from this one.
        for (ShapePtr const& shape : {ball, tree, core}) {
            world->removeShape(shape);
        }
    }
}

TEST_F(Collision, ContactsWithTrianglesAreAtTheirNearestPoints) {
    constexpr float radius = 0.5f;
    constexpr float reach = 1;
    constexpr float latticeError = 0.15f;
    for (ShapePtr const& geometry : stored->members) {
        Transform const place = randomPlace();
        ShapePtr const placed = new TransformShape(geometry, place);
        world->addShape(placed);
        std::vector<Corners> const faces = placedTriangles(place);
        int contacts = 0;
        for (int i = 0; i < 60; ++i) {
            Vector3 const centre = randomPoint(5);
            float gap = math::infinity;
            for (Corners const& face : faces) {
                // The gap runs from surface to surface: a centre 0.8 from the nearest sample gives
                // 0.3.
                gap = std::min(gap, sampledDistance(face, centre) - radius);
            }
            ClosestPointCollector const collector = closestTo(sphereAt(centre, radius), reach);
            if (!collector.hasContact()) {
                // Without a contact no sample may lie nearer than the reach. The lattice only
                // overestimates, so a smaller gap would prove that a contact was overlooked.
                EXPECT_GE(gap, reach - 1e-4f);
                continue;
            }
            Contact const& contact = collector.getContact();
            // One-sided for the same reason: the sampled gap may be larger than the reported
            // distance by the lattice error, but smaller only by rounding.
            EXPECT_THAT(gap - contact.distance,
                        testing::AllOf(testing::Ge(-1e-4f), testing::Le(latticeError)));
            // The point lies on the triangle and the normal leads from there to the sphere. With a
            // distance of 0.3, the centre is 0.8 along the normal.
            EXPECT_THAT(contact.point + contact.normal * (contact.distance + radius), IsNear(centre));
            EXPECT_TRUE(contact.shape == placed);
            ++contacts;
        }
        // Guards against a scene in which nearly every sphere misses and the checks above hardly
        // run.
        EXPECT_GT(contacts, 10);
        world->removeShape(placed);
    }
}

TEST_F(Collision, TheSetOfSpheresFindsEachOnesDeepestOverlap) {
    std::vector<std::pair<ShapePtr, Vector3>> spheres;
    while (spheres.size() < 40) {
        // Distances are measured from a centre to a surface, so they say little about a centre inside
        // another.
        Vector3 const centre = randomPoint(5);
        // Rejects a place within 1 of an earlier centre, so spheres of radius 1 may overlap but
        // don't contain each other's centres.
        if (std::ranges::all_of(spheres,
                                [&](auto const& other) { return distance(centre, other.second) > 1; })) {
            world->addShape(spheres.emplace_back(sphereAt(centre, 1), centre).first);
        }
    }
    world->update();
    for (auto const& [sphere, centre] : spheres) {
        float gap = 0;
        for (auto const& [other, otherCentre] : spheres) {
            // Centres 1.4 apart give -0.6, and spheres that don't overlap leave the gap at 0. The
            // sphere itself is skipped, as it would give -2; the library must skip it as well.
            gap = other == sphere ? gap : std::min(gap, distance(centre, otherCentre) - 2);
        }
        ClosestPointCollector const collector = closestTo(sphere, 0);
        EXPECT_NEAR(collector.hasContact() ? collector.getContact().distance : 0, gap, 1e-4f);
    }
}

TEST_F(Collision, SphereContactsRespectTheReachAndNarrowTheSearch) {
    ShapePtr const first = new SphereShape(1);
    ShapePtr const second = sphereAt({3, 0, 0}, 1);
    AgentTable const& agents = world->getAgents();
    // The spheres are 3 - 1 - 1 = 1 apart, so a reach of 0.5 finds nothing and a reach of 2 finds
    // the contact. In between, a shape against itself and two shapes without a sphere must add
    // nothing.
    ClosestPointCollector collector(first);
    agents.collide(first, second, {0.5f, &agents}, collector);
    agents.collide(first, first, {2, &agents}, collector);
    agents.collide(stored->members.front(), stored->members.back(), {2, &agents}, collector);
    EXPECT_FALSE(collector.hasContact());

    agents.collide(first, second, {2, &agents}, collector);
    EXPECT_THAT(collector.getContact().point, IsNear(Vector3(2, 0, 0)));
    EXPECT_THAT(collector.getContact().normal, IsNear(Vector3(-1, 0, 0)));
    // The reach shrinks from 2 to the distance found, so that later candidates have to be nearer.
    EXPECT_EQ(collector.maxDistance, 1);

    // Resetting must keep the shape that was given to the constructor.
    collector.reset();
    EXPECT_TRUE(collector.getContact().shape == first);
}

TEST_F(Collision, ARayPassesThroughWhatItIgnores) {
    ShapePtr const near = sphereAt({2, 0, 0}, 1);
    ShapePtr const far = sphereAt({6, 0, 0}, 1);
    world->addShape(near);
    world->addShape(far);
    RayResult result;
    // The near sphere would be entered at x = 1, a fraction of 0.1. Ignoring it leaves the far
    // one, entered at x = 5 of 10.
    EXPECT_TRUE(world->raycast({near, math::vZero, {10, 0, 0}}, result));
    EXPECT_TRUE(result.shape == far);
    EXPECT_FLOAT_EQ(result.fraction, 0.5f);
}

TEST_F(Collision, ATransformShapeHoldsOneChildAndDropsNoOther) {
    ShapePtr const first = new SphereShape(1);
    ShapePtr const second = new SphereShape(2);
    cstl::RefPtr const placed(new TransformShape(first));
    placed->addShape(second);
    // The second shape has already replaced the first, so this must leave the child alone.
    placed->removeShape(first);
    RayResult result;
    EXPECT_TRUE(placed->raycast({nullptr, {4, 0, 0}, math::vZero}, result));
    // The ray meets radius 2 halfway from x = 4 to 0; the replaced sphere of radius 1 would give
    // 0.75.
    EXPECT_FLOAT_EQ(result.fraction, 0.5f);

    placed->removeShape(placed->getChild());
    // The result still holds the earlier hit, so the return value has to speak for this call
    // alone.
    EXPECT_FALSE(placed->raycast({nullptr, {4, 0, 0}, math::vZero}, result));
    EXPECT_EQ(second->getRefCount(), 1u);
}

TEST_F(Collision, AStoredShapeKeepsItsCountUnlessThatIsNone) {
    // Fatal, because taking the front of an empty list would be undefined.
    ASSERT_EQ(stored->members.size(), 2u);
    EXPECT_EQ(stored->members.front()->getRefCount(), 1u);
    EXPECT_EQ(stored->getRefCount(), 1u);
}

TEST_F(Collision, ShapesLoadFromAnImageAssembledByHand) {
    constexpr uint32_t word = support::HandImage::word;
    // These index the records below, so both must stay in the same order.
    enum { List, Item, Sphere };
    // A template's id is made from its own name's id plus three times its argument's id; the list
    // item below applies this once more to the reference.
    uint32_t const referenceId = typeIdOfName("cstl::RefPtr") + 3 * typeIdOfName("char");
    support::HandImage image({{0x323ebdc4, 7 * word},
                              {typeIdOfName("cstl::BidirectionalListStoreItem") + 3 * referenceId, 3 * word},
                              {0xad587b11, word + 8}});
    // With a single item, both links of the list lead to it, and the number put after them is 1.
    image.link(image[List] + 3 * word, image[Item]);
    image.link(image[List] + 4 * word, image[Item]);
    image.put(image[List] + 5 * word, 1);
    image.link(image[Item] + 2 * word, image[Sphere]);
    image.put(image[Sphere] + word + 4, 2.0f);

    // Both stored counts are 0, and yet dropping these references must not free the shapes.
    ShapePtr const list = image.load<Shape>(image[List]);
    ASSERT_TRUE(list);
    RayResult result;
    // The ray from x = 8 to 0 meets the radius of 2 at x = 2, after 6 of 8 units.
    EXPECT_TRUE(list->raycast({nullptr, {8, 0, 0}, math::vZero}, result));
    EXPECT_FLOAT_EQ(result.fraction, 0.75f);
}

TEST(SweepAndPrune, PairsTouchingIntervalsAndForgetsWhatIsRemoved) {
    SweepAndPruneShape set;
    ShapePtr const last = sphereAt({0, 0, 4.01f}, 1);
    // Along z the spheres span 1 to 3, -1 to 1 and 3.01 to 5.01. The first two touch at 1 and make
    // a pair although they are 9 apart along x; the third misses the first by 0.01.
    for (ShapePtr const& shape : {sphereAt({9, 0, 2}, 1), sphereAt({0, 0, 0}, 1), last}) {
        set.addShape(shape);
    }
    set.updatePairs();
    // A sphere equal to a member but not itself one must not disturb the pairs.
    set.removeShape(sphereAt(math::vZero, 1));
    ASSERT_EQ(set.pairs().size(), 1u);
    EXPECT_EQ(set.pairs()[0].b, 1u);

    // The last sphere is in no pair, yet removing it is expected to empty the pairs until they are
    // updated again.
    set.removeShape(last);
    EXPECT_TRUE(set.pairs().empty());
    EXPECT_EQ(last->getRefCount(), 1u);
}

TEST(SweepAndPrune, SaysWhenItIsFull) {
    support::LogCapture log;
    SweepAndPruneShape set;
    // Adds one sphere more than there is room for. All are in one place, so 812 members would make
    // 812 * 811 / 2 = 329266 pairs, far beyond the 1024 that are kept, and each limit must be
    // reported just once.
    for (uint32_t i = 0; i <= set.maxMembers; ++i) {
        set.addShape(sphereAt(math::vZero, 1));
    }
    set.updatePairs();
    EXPECT_EQ(set.members().size(), 812u);
    EXPECT_EQ(set.pairs().size(), 1024u);
    EXPECT_THAT(log.texts(), testing::ElementsAre("Too many spheres in collision world",
                                                  testing::StartsWith("Too many contact pair candidates.")));
}

} // namespace
} // namespace coll
