/*
 * Checks how surfaces choose and place the points that particles are born on. A MeshSurface maps
 * three fractions to a point index; an AnimMeshSurface serves as a pattern whose instances each
 * play a clip and move the points with its bones. The fixture builds two clips of one bone, and
 * the tests advance instances with update, read a place through asEmitSurface and finally destroy
 * them.
 */
#include "anim/NameTable.h"
#include "gfx/SceneNode.h"
#include "part/surfaces/AnimMeshSurface.h"
#include "tests/support/memory/PoolBalance.h"
#include "tests/support/vectors/VectorMatchers.h"
#include "tools/builder/anim/AnimationBuilder.h"

namespace part {
namespace {

using math::Vector3;
using support::IsNear;

TEST(MeshSurface, AddressesItsPointsLikeAGridAndWraps) {
    auto const surface = [](size_t points, Vector3 const& grid) {
        return MeshSurface(std::vector(points, math::mIdentity), grid);
    };
    // Fractions span the indices from 0 to size - 1: 0.9 * 3 = 2.7 is cut to 2. With only two
    // points that 2 wraps to 0.
    EXPECT_EQ(surface(4, {4, 1, 1}).pickPoint(0.9f, 0, 0), 2u);
    EXPECT_EQ(surface(2, {4, 1, 1}).pickPoint(0.9f, 0, 0), 0u);
    // The middle lies half-way to index 59, and 29.5 is cut only after the axes are summed.
    EXPECT_EQ(surface(60, {3, 4, 5}).pickPoint(0.5f, 0.5f, 0.5f), 29u);
    // No points must give 0 and not a division by zero.
    EXPECT_EQ(surface(0, {4, 1, 1}).pickPoint(0.9f, 0, 0), 0u);
}

/// One point, a unit above a bone that the clips move along X and along Z.
class AnimatedSurface : public testing::Test {
protected:
    AnimatedSurface() {
        bone.attachTo(root);
        root.setLocalMatrix(math::translationMatrix({100, 0, 0}));
        builder::AnimationBuilder animation(image);
        animation.addBone("bone");
        auto const along = [](Vector3 const& axis) {
            auto const track = [axis](float seconds) {
                return builder::BoneMotion{.offset = axis * seconds};
            };
            return builder::ClipDescription{.bones = {{"bone", track}}};
        };
        // The clips are filled in after the set was built, which works because the set refers to
        // this array.
        entries[0].clip = &animation.addClip("east", along(math::vUnitX));
        entries[1].clip = &animation.addClip("south", along(math::vUnitZ));
    }

    ~AnimatedSurface() override { bone.detach(); }

    static Vector3 placeOn(IAnimSurface& surface) {
        math::Matrix43 place;
        surface.asEmitSurface()->getEmitMatrix(0, 0, 0, place);
        return place.translation();
    }

    builder::Image image;
    gfx::SceneNode root;
    gfx::SceneNode bone;
    anim::ext::SceneNodeSequence bones{std::array{anim::ext::SceneNodeSequence::Entry("bone", &bone)}};
    anim::ClipSet::Entry entries[2] = {{"east", nullptr}, {"south", nullptr}};
    anim::NameTable::Entry boneName[1] = {"bone"};
    anim::NameTable boneNames{boneName};
    anim::ClipSet clips{entries, &boneNames, nullptr};
    MeshSurface mesh{{math::translationMatrix(math::vUnitY)}, {1, 1, 1}};
    uint32_t const pointBones[1] = {0};
    AnimMeshSurface pattern{{mesh, pointBones, root, bones, &clips}};
};

TEST_F(AnimatedSurface, EachInstancePlaysItsOwnClipAndLeavesNothingBehind) {
    support::PoolBalance balance;
    // The capitals show that clip names are matched without regard to case.
    IAnimSurface* const once = pattern.instantiate("SOUTH", false);
    IAnimSurface* const looping = pattern.instantiate(nullptr, true);
    ASSERT_TRUE(once && looping);
    for (float const dt : {0.75f, 0.5f}) {
        once->update(dt);
        looping->update(dt);
    }
    // After 1.25 seconds the clip of one second holds its end, while the looping one below has
    // wrapped to 0.25. The root's offset of 100 is absent, as places are relative to the root.
    EXPECT_THAT(placeOn(*once), IsNear(Vector3(0, 1, 1)));
    EXPECT_THAT(placeOn(*looping), IsNear(Vector3(0.25f, 1, 0)));
    // Instances share the bone, so playing must not leave a pose on it.
    EXPECT_EQ(bone.getLocalMatrix(), math::mIdentity);

    once->destroyInstance();
    looping->destroyInstance();
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST_F(AnimatedSurface, PrefersTheNamelessClipAndRefusesUnknownOnes) {
    EXPECT_FALSE(pattern.instantiate("north", false));
    EXPECT_FALSE(AnimMeshSurface({mesh, pointBones, root, bones, nullptr}).instantiate(nullptr, false));
    entries[1].name = "";
    EXPECT_EQ(findClip(clips, nullptr), entries[1].clip);
}

} // namespace
} // namespace part
