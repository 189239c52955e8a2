/*
 * Checks the sampling of clips and curves, and the tools that map, pool and cut down clip sets, on
 * data small enough to work out by hand. Many of the tests share the fixture UniformClip, whose
 * bones store their keys in different ways. They alter its clip in place and sample again into its
 * one pose, so the order of the steps within a test matters. Each test gets a fixture of its own,
 * and no change reaches the next.
 */
#include "anim/RestrictedClipSet.h"
#include "anim/SampleRequest.h"
#include "cstl/ByteWriter.h"
#include "tests/anim/Fixtures.h"
#include "tests/support/memory/PoolBalance.h"

namespace anim::test {
namespace {

using math::Vector3;
using Entry = ClipUniform::Entry;

// Stands for a broken time. Sampling has to treat it like the start and not pass it on.
constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

/// The values side by side, in a block for a clip to own.
std::byte const* storage(auto... values) {
    // The arguments follow each other without padding, so their types decide the layout: 0.f takes
    // four bytes and uint8_t{0} takes one.
    std::vector<std::byte> bytes;
    (cstl::ByteWriter(bytes).writeBytes(&values, sizeof(values)), ...);
    auto* const block = new std::byte[bytes.size()];
    std::ranges::copy(bytes, block);
    return block;
}

void fill(Entry& entry, unsigned flags, std::byte const* translation, std::byte const* rotation,
          std::byte const* scale) {
    entry.flags = static_cast<uint8_t>(flags);
    // Applies to the moving channels. A constant channel stores a single value all the same.
    entry.keyCount = 2;
    entry.translation = translation;
    entry.rotation = rotation;
    entry.scale = scale;
}

constexpr unsigned allConstant = Entry::ConstantTranslation | Entry::ConstantRotation | Entry::ConstantScale;

/// Two frames a second apart, and a bone for each way of storing keys.
struct UniformClip : testing::Test {
    UniformClip() {
        Entry* entry = clip.entries;
        // Bone 0 has plain floats, rotations with w first. Its second rotation is the first one
        // negated, which is the same orientation: a blend that ignored the sign would get zero
        // halfway.
        fill(*entry++, 0, storage(0.f, 0.f, 0.f, 2.f, 4.f, 6.f),
             storage(1.f, 0.f, 0.f, 0.f, -1.f, 0.f, 0.f, 0.f), storage(1.f, 1.f, 1.f, 3.f, 5.f, 7.f));
        // Bone 1 keeps one translation for all frames and one float per key for its scale, so 1
        // and 3 give (2, 2, 2) halfway.
        fill(*entry++, Entry::UniformScale | Entry::ConstantTranslation, storage(7.f, 8.f, 9.f),
             storage(1.f, 0.f, 0.f, 0.f, 0.f, 0.f, 0.f, 1.f), storage(1.f, 3.f));
        fill(*entry++, Entry::Quantized, storage(1.f, 1.f, 1.f, 1.f, 2.f, 4.f, 0xFFF00000u, 0x00080100u),
             storage(0x000000C0u, 0x00204000u), storage(1.f, 1.f, 1.f, 2.f, 2.f, 2.f, 0u, 0x20000000u));
        // The scale is a base, a range and a byte per key: 1 + 2 * 128 / 256 = 2 in the second
        // frame.
        fill(*entry++,
             Entry::Quantized | Entry::UniformScale | Entry::ConstantRotation | Entry::ConstantTranslation,
             storage(1.f, 2.f, 3.f), storage(0x40000000u), storage(1.f, 2.f, uint8_t{0}, uint8_t{128}));
        // With everything constant, translation and scale are plain floats in spite of Quantized;
        // only the rotation is packed.
        fill(*entry++, Entry::Quantized | allConstant, storage(1.f, 2.f, 3.f), storage(0x40u),
             storage(4.f, 5.f, 6.f));
        // The second custom entry gets no values, so that a test can see it stay unset.
        clip.customEntries[0].valueCount = 2;
        clip.customEntries[0].values = new float[]{10, 20};
    }

    // Returns the fixture's own pose, so the next call overwrites what an earlier reference shows.
    Pose& sample(float time, NodeMapping const* mapping = nullptr, float delta = 0) {
        sampleClipUniform({&clip, mapping, time, delta}, *pose);
        return *pose;
    }

    ClipUniform clip{1, 5, 2, 2, 1};
    // One bone and one extra more than the clip has, to show what becomes of places it knows
    // nothing about.
    PoseBuffer pose{6, 3};
};

TEST_F(UniformClip, DecodesEveryKindOfStorage) {
    // The length of (0, 4, 1, 0), which normalises the rotation expected of bone 2.
    float const root17 = std::sqrt(17.f);
    // Times before the start, and those that are no number, give the first frame; times after the
    // end give the last.
    struct {
        int bone;
        float time;
        Bone expected;
    } const cases[] = {
        {0, 0.5f, {{1, 2, 3}, noRotation, {2, 3, 4}}},
        {0, -1, {{0, 0, 0}, noRotation, {1, 1, 1}}},
        {0, notANumber, {{0, 0, 0}, noRotation, {1, 1, 1}}},
        {0, 5, {{2, 4, 6}, {-1, 0, 0, 0}, {3, 5, 7}}},
        {1, 0.5f, {{7, 8, 9}, {std::sqrt(0.5f), 0, 0, std::sqrt(0.5f)}, {2, 2, 2}}},
        {2, 0, {{1 + 1023 / 1024.f, 1, 1}, {-1, 0, 0, 0}, {1, 1, 1}}},
        {2, 1, {{1, 2, 2}, {0, 4 / root17, 1 / root17, 0}, {2, 1, 1}}},
        {3, 1, {{1, 2, 3}, {0, 0, 0, 1}, {2, 2, 2}}},
        {4, 0.5f, {{1, 2, 3}, noRotation, {4, 5, 6}}},
    };
    for (auto const& [index, time, expected] : cases) {
        SCOPED_TRACE(testing::Message() << "bone " << index << " at " << time);
        Bone const& bone = sample(time).bones[index];
        EXPECT_EQ(bone.translation, expected.translation);
        // A tolerance, since normalising rounds. A quaternion of the opposite sign would give -1,
        // so the sign is checked as well.
        EXPECT_NEAR(dot(bone.rotation, expected.rotation), 1, 1e-6f);
        EXPECT_EQ(bone.scale, expected.scale);
    }
    // A quarter of the way from 10 to 20.
    EXPECT_EQ(sample(0.25f).extras[0], 12.5f);
}

TEST_F(UniformClip, LeavesUnsetWhatItHasNoDataFor) {
    // One mark per bone and then one per extra, with a dot for whatever is unset.
    auto const setChannels = [](Pose const& sampled) {
        std::string marks;
        for (Bone const& bone : sampled.bones) {
            marks += bone.isUnset() ? '.' : 'b';
        }
        for (float const extra : sampled.extras) {
            marks += isUnset(extra) ? '.' : 'e';
        }
        return marks;
    };
    EXPECT_EQ(setChannels(sample(0)), "bbbbb.e..");

    NodeMapping mapping(4, 5);
    // The first 4 indices are for bones and the other 5 for extras. Only the 4 in front names a
    // bone of the clip; -1, 5 and -7 are out of range. Of the extras, 2 is out of range, 0 has
    // values and 1 has none. The last two indices lie beyond the pose's 3 extras and must not be
    // written.
    std::ranges::copy(std::array{4, -1, 5, -7, 2, 0, 1, 0, 0}, mapping.indices);
    EXPECT_EQ(setChannels(sample(0, &mapping)), "b......e.");
    EXPECT_EQ(pose->bones[0].scale, Vector3(4, 5, 6));

    // The entries still hold two keys, too few for 100 frames. Only bone 4 needs no keys, being
    // constant throughout.
    clip.frameCount = 100;
    EXPECT_EQ(setChannels(sample(1.5f)), "....b....");
    // Without any frames the clip still gives all that it has.
    clip.frameCount = 0;
    EXPECT_EQ(setChannels(sample(1.5f)), "bbbbb.e..");
}

TEST_F(UniformClip, RootMotionCarriesAcrossTheEnds) {
    EXPECT_EQ(sample(0.5f, nullptr, 0.1f).rootDelta->translation, math::vZero);
    EXPECT_EQ(pose->rootIndex, Pose::noRoot);

    // The root moves from 1 to 5 in one second, so each step must cover 4 * delta, however often
    // it crosses an end. With time 0.1 and delta 0.2 it comes from 0.9 of the round before: 0.4 up
    // to the end and 0.4 after the start make 0.8.
    clip.rootTrack = new ClipUniform::RootKey[]{{{1, 0, 0}, 0}, {{5, 0, 0}, 0}};
    clip.rootIndex = 3;
    for (auto const& [time, delta] : {std::pair(0.5f, 0.2f),
                                      {0.1f, 0.2f},
                                      {0.9f, -0.2f},
                                      {0.1f, 2.2f},
                                      {0.9f, -2.2f},
                                      {0.9f, 1.1f},
                                      {0.1f, -1.1f}}) {
        EXPECT_THAT(sample(time, nullptr, delta).rootDelta->translation, IsNear(Vector3(4 * delta, 0, 0)))
            << delta;
        // The position depends on the time alone and not on the rounds made.
        EXPECT_THAT(pose->rootPosition->translation, IsNear(Vector3(1 + 4 * time, 0, 0)));
    }
    EXPECT_EQ(pose->rootIndex, 3);

    // A clip without length has no speed, so no delta may move the root.
    clip.duration = 0;
    EXPECT_EQ(sample(0.5f, nullptr, 0.1f).rootDelta->translation, math::vZero);
}

TEST(Curves, InterpolateAndExtrapolate) {
    using enum CurveExtrapolation;
    using Keys = std::vector<Curve<float>::Key>;
    // The slope is 1 in the first part and 4 in the second, so the two ends extrapolate
    // differently.
    Keys const bend{{0, 0}, {1, 1}, {2, 5}};
    // Linear goes on with the slope of the nearest part: 5 + 4 = 9 at time 3. Loop takes the time
    // modulo 2, so 5.5 and -0.5 both become 1.5, and the end itself counts as the start. An
    // unknown mode clamps. The last two keys are too close to interpolate: the first value holds,
    // where blending would give 1.8.
    struct {
        Keys keys;
        CurveExtrapolation mode;
        float time;
        float expected;
    } const cases[] = {
        {bend, Clamp, 1.5f, 3},
        {bend, Clamp, -1, 0},
        {bend, Clamp, 3, 5},
        {bend, Linear, -1, -1},
        {bend, Linear, 3, 9},
        {bend, Linear, notANumber, 0},
        {bend, Loop, 5.5f, 3},
        {bend, Loop, -0.5f, 3},
        {bend, Loop, 2, 0},
        {{{1, 7}}, Linear, 3, 7},
        {{{1, 7}}, Loop, 3, 7},
        {bend, CurveExtrapolation{9}, 3, 5},
        {{{0, 1}, {5e-7f, 2}}, Clamp, 4e-7f, 1},
    };
    for (auto const& [keys, mode, time, expected] : cases) {
        EXPECT_EQ(evaluateFloatCurve({keys, mode, mode}, time), expected) << int(mode) << " at " << time;
    }

    // One step past the second key: 2 * (0, 1, 0, 0) - (1, 0, 0, 0) = (-1, 2, 0, 0), normalised.
    Quaternion const beyond = evaluateQuatCurve({{{0, noRotation}, {1, {0, 1, 0, 0}}}, Linear, Linear}, 2);
    EXPECT_NEAR(dot(beyond, normalized(Quaternion{-1, 2, 0, 0})), 1, 1e-6f);
    EXPECT_EQ(dot(nlerpKeys(2, 0, 1, noRotation, {0, 1, 0, 0}), beyond), dot(beyond, beyond));
}

TEST(LinearClip, AnEmptyCurveIsUnset) {
    ClipLinear const clip(1, {{}}, {{"empty", {}}, {"full", {{{0, 4}}}}});
    PoseBuffer pose(1, 2);
    // Written beforehand, so the test fails if sampling merely skips the empty curves.
    pose->bones[0].translation.x = pose->extras[0] = 0;
    sampleClipLinear({&clip, nullptr, 0, 0}, *pose);
    EXPECT_TRUE(pose->bones[0].isUnset() && isUnset(pose->extras[0]));
    EXPECT_EQ(pose->extras[1], 4);
}

TEST(ClipSets, MapATargetByItsNames) {
    NameTable::Entry boneNames[] = {"hip", "arm"};
    NameTable::Entry extraNames[] = {"red"};
    NameTable bones(boneNames);
    NameTable extras(extraNames);
    ext::MaterialAttributeSequence::Entry const red[] = {"red"};
    ext::MaterialAttributeSequence const attributes(red);
    // An empty list means that there is no mapping, because the targets already match the clip set
    // in names, order and number. Otherwise there is an index per target and a last one for "red",
    // with -1 for what is not found. Case counts: "Arm" is not "arm".
    struct {
        std::vector<ext::SceneNodeSequence::Entry> targets;
        NameTable* extraTable;
        std::vector<int32_t> expected;
    } const cases[] = {
        {{"hip", "arm"}, &extras, {}},         {{"arm", "hip"}, &extras, {1, 0, 0}},
        {{"hip", "Arm"}, &extras, {0, -1, 0}}, {{"hip"}, &extras, {0, 0}},
        {{"hip", "arm"}, nullptr, {0, 1, -1}},
    };
    for (auto const& [targets, extraTable, expected] : cases) {
        ext::SceneNodeSequence const nodes(targets);
        auto const mapping = createNodeMapping(ClipSet({}, &bones, extraTable), &nodes, &attributes);
        EXPECT_EQ(mapping ? std::vector(mapping->indices, mapping->indices + targets.size() + 1)
                          : std::vector<int32_t>(),
                  expected);
    }
}

TEST_F(UniformClip, PoolsEachConstantOnce) {
    ClipSet::Entry entries[] = {{"a", &clip}, {"again", &clip}, {"none", nullptr}};
    ClipSet set(entries, nullptr, nullptr);
    // The entries point into the pool from here on, so it has to outlive the sampling below.
    auto const pool = poolConstants(set);
    // Three different vectors and two packed rotations. Bones 3 and 4 share (1, 2, 3), and the
    // second mention of the clip adds nothing.
    EXPECT_EQ(set.constantPoolSize, 3 * 12 + 2 * 4u);
    EXPECT_EQ(clip.entries[3].translation, clip.entries[4].translation);
    // Rotations come after the vectors, and that of the last bone ends the pool.
    EXPECT_EQ(clip.entries[4].rotation, pool.get() + set.constantPoolSize - 4);
    EXPECT_EQ(sample(1).bones[1].translation, Vector3(7, 8, 9));
    EXPECT_EQ(pose->bones[4].scale, Vector3(4, 5, 6));
}

/// "1" for each bit that is set, and "0" for the others.
std::string digitsOf(cstl::BitSet const& bits) {
    std::string digits;
    for (uint32_t i = 0; i < bits.size(); ++i) {
        digits += bits.test(i) ? '1' : '0';
    }
    return digits;
}

TEST_F(UniformClip, CanBeCutDownToSomeOfItsChannels) {
    ClipLinear::Entry const moving = rampClip(1)->entries[0];
    // A single translation key, with the other channels taken from the moving bone.
    ClipLinear::Entry const resting{{{{0, {9, 9, 9}}}}, moving.rotation, moving.scale};
    ClipLinear linear(1, {resting, moving}, {{"varies", {{{0, 1}, {1, 3}}}}, {"stays", {{{0, 4}}}}});
    // Bone 4 is constant in every channel. Bone 3 counts as moving for its scale alone.
    EXPECT_EQ(digitsOf(findMovingBones(clip)), "11110");
    EXPECT_EQ(digitsOf(findMovingBones(linear)), "01");
    EXPECT_EQ(digitsOf(findExtrasWithData(clip)), "10");
    // "stays" has only one key and is left out.
    EXPECT_EQ(digitsOf(findExtrasWithData(linear)), "10");

    clip.rootTrack = new ClipUniform::RootKey[]{{{1, 0, 0}, 0}, {{5, 0, 0}, 0}};
    clip.rootIndex = 3;
    clip.setEventList(eventList({{"step", {{0, 1}}}}));
    NameTable::Entry names[] = {"a", "b", "c", "d", "e"};
    NameTable boneNames(names);
    ClipSet::Entry entries[] = {{"uniform", &clip}, {"linear", &linear}, {"none", nullptr}};
    ClipSet source(entries, &boneNames, nullptr);
    auto const sourcePool = poolConstants(source);
    // Keeps "b" and "d", which become bones 0 and 1 of the cut set.
    cstl::BitSet bones(5);
    bones.set(1);
    bones.set(3);

    // Taken after the source is complete, so that it counts only the blocks of the scope below,
    // all of which must be gone at its end.
    support::PoolBalance const balance;
    {
        RestrictedClipSet const restricted(source, bones, findExtrasWithData(clip));
        ClipSet const& set = restricted.clipSet();
        EXPECT_EQ(std::pair(set.boneNames->count, set.boneNames->indexOf("d")), std::pair(2u, 1));
        // What is left is the translations of bones 1 and 3 and the one constant rotation of bone
        // 3.
        EXPECT_EQ(set.constantPoolSize, 2 * 12 + 4u);
        EXPECT_TRUE(set.findClip("uniform")->eventList->find("step"));

        PoseBuffer cut(2, 1);
        sampleClipUniform({set.findClip("uniform"), nullptr, 0.5f, 0}, *cut);
        // This call fills the fixture's pose at 0.5, which the next line reads again.
        EXPECT_EQ(cut->bones[0].toMatrix(), sample(0.5f).bones[1].toMatrix());
        EXPECT_EQ(cut->bones[1].toMatrix(), pose->bones[3].toMatrix());
        // Halfway from 10 to 20 is 15, the root is at 1 + 4 * 0.5 = 3, and its bone has moved from
        // index 3 to 1.
        EXPECT_EQ(std::tuple(cut->extras[0], cut->rootPosition->translation.x, cut->rootIndex),
                  std::tuple(15, 3, 1));

        sampleClipLinear({set.findClip("linear"), nullptr, 0.5f, 0}, *cut);
        EXPECT_EQ(std::pair(cut->bones[0].translation.x, cut->extras[0]), std::pair(0.5f, 2.f));
        // The linear clip has two bones, so it has nothing for the former bone 3.
        EXPECT_TRUE(cut->bones[1].isUnset());
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

} // namespace
} // namespace anim::test
