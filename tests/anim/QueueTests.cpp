/*
 * Checks how poses are blended and how a queue of operations is resolved into one pose. Samples,
 * filters and blends are pushed in order, and resolving runs them over a stack of poses in scratch
 * memory, where a blend takes the two latest poses and leaves one. The queue cases share a fixture
 * whose result tells three outcomes apart: a sampled value, an unset channel, and an output that
 * was not written.
 */
#include "anim/FilterNode.h"
#include "anim/PoseBlending.h"
#include "anim/detail/Operations.h"
#include "tests/anim/Fixtures.h"
#include "tests/support/log/LogCapture.h"

namespace anim::test {
namespace {

using builder::turn;
using math::Vector3;

void expectSameTurn(Quaternion const& actual, Quaternion const& expected) {
    // A quaternion and its negative are the same rotation, so the sign of the dot product is
    // ignored.
    EXPECT_NEAR(std::abs(dot(actual, expected)), 1, 1e-5f);
}

TEST(PoseBlending, EachModeLeadsFromTheFirstPoseToItsGoal) {
    // A third of a turn about a diagonal is what two quarter turns about Z and X make.
    struct {
        BlendMode mode;
        float weight;
        Bone bone;
        float extra;
    } const cases[] = {
        {BlendMode::BLEND, 1, {{4, 8, 0}, turn(math::vUnitX, 90), {4, 4, 1}}, 6},
        {BlendMode::BLEND, 0.5f, {{3, 4, 0}, {0.8164966f, 0.4082483f, 0, 0.4082483f}, {3, 3, 1.5f}}, 4},
        {BlendMode::ADD, 1, {{6, 8, 0}, turn({1, 1, 1}, 120), {8, 8, 2}}, 8},
        {BlendMode::ADD, 0, {{2, 0, 0}, turn(math::vUnitZ, 90), {2, 2, 2}}, 2},
        {BlendMode::SUBTRACT, 1, {{-2, -8, 0}, turn({-1, -1, 1}, 120), {0.5f, 0.5f, 2}}, -4},
    };
    // ADD sums translations and extras but multiplies scales: in X, 2 + 4 = 6 and 2 * 4 = 8.
    // SUBTRACT inverts this, with 2 - 4 = -2 and 2 / 4 = 0.5.
    for (auto const& [mode, weight, bone, extra] : cases) {
        PoseBuffer a(1, 1);
        PoseBuffer b(1, 1);
        a->bones[0] = *a->rootPosition = *a->rootDelta = {{2, 0, 0}, turn(math::vUnitZ, 90), {2, 2, 2}};
        // The long way round, as a stored key may be.
        b->bones[0] = *b->rootPosition = *b->rootDelta = {{4, 8, 0}, turn(math::vUnitX, -270), {4, 4, 1}};
        a->extras[0] = 2;
        b->extras[0] = 6;

        // The result is written over the first input, so the blend has to work in place.
        blendPoses(weight, mode, *a, *a, *b);
        EXPECT_EQ(a->bones[0].translation, bone.translation);
        expectSameTurn(a->bones[0].rotation, bone.rotation);
        EXPECT_EQ(a->bones[0].scale, bone.scale);
        EXPECT_EQ(a->extras[0], extra);
        EXPECT_EQ(a->rootPosition->translation, bone.translation);
        // Unlike the root position, the delta comes from the second pose whatever the mode and
        // weight.
        EXPECT_EQ(a->rootDelta->translation, Vector3(4, 8, 0));
    }
}

TEST(PoseBlending, AChannelThatOnlyOnePoseHasPassesUnweighted) {
    PoseBuffer a(3, 3);
    PoseBuffer b(3, 3);
    PoseBuffer result(3, 3);
    a->bones[0].translation = {1, 0, 0};
    b->bones[1].translation = b->rootPosition->translation = {2, 0, 0};
    a->extras[0] = 1;
    b->extras[1] = 2;
    // Neither input has this bone, so the blend must clear what the result held before.
    result->bones[2].translation = math::vZero;

    blendPoses(0.25f, BlendMode::SUBTRACT, *result, *a, *b);
    EXPECT_EQ(result->bones[0].translation.x, 1);
    EXPECT_EQ(result->bones[1].translation.x, 2);
    EXPECT_TRUE(result->bones[2].isUnset());
    EXPECT_THAT(std::vector(result->extras.begin(), result->extras.end()), ElementsAre(1, 2, unset));
    EXPECT_EQ(result->rootPosition->translation.x, 2);
}

struct Queue : testing::Test {
    float resolve(std::span<std::byte> scratch = scratchMemory()) {
        // If resolving stops early, this value is still there afterwards; an empty pose gives
        // unset instead.
        output->bones[0].translation.x = untouched;
        queue.resolve(*output, scratch);
        return output->bones[0].translation.x;
    }

    static constexpr float untouched = -1;

    std::unique_ptr<ClipLinear> clip = rampClip(10);
    OperationQueue queue{256};
    PoseBuffer output;
};

TEST_F(Queue, NeedsOneAlignedSlotForEachWaitingPose) {
    size_t const slot = Pose::byteSize(1, 0);
    EXPECT_EQ(resolve(), untouched);
    queue.pushSample(*clip, nullptr, 2, 0);
    EXPECT_EQ(resolve({}), 2);

    queue.pushSample(*clip, nullptr, 6, 0);
    // Resolving has left the first sample in the queue, so this blends 2 and 6: 2 + 1.5 * 4 = 8.
    queue.pushBlend(1.5f, BlendMode::BLEND);
    EXPECT_EQ(resolve(scratchMemory().first(2 * slot)), 8);

    support::LogCapture log;
    // Starting 8 bytes in, aligning the start uses up 8 of the 288 bytes. In the remaining 280 a
    // second pose of 144 no longer fits.
    EXPECT_EQ(resolve(scratchMemory().subspan(8, 2 * slot)), untouched);
    EXPECT_THAT(log.texts(),
                ElementsAre("Stack overflow while processing 144 bytes size result; stack size is 280"));
}

TEST_F(Queue, ResolvesToAnEmptyPoseOnceItHasOverflowed) {
    // One sample of 28 bytes fits in 48, two do not. After the first refusal the queue takes
    // nothing more until begin, which keeps the limit of 48 when called without an argument.
    queue.begin(48);
    EXPECT_TRUE(queue.pushSample(*clip, nullptr, 2, 0));
    OperationQueue other(0);
    other.assign(queue);
    EXPECT_FALSE(queue.pushSample(*clip, nullptr, 2, 0));
    EXPECT_FALSE(queue.pushEmpty());
    EXPECT_EQ(resolve(), unset);

    queue.begin();
    EXPECT_TRUE(queue.append(other));
    EXPECT_EQ(resolve(), 2);
    EXPECT_FALSE(queue.append(other));
    EXPECT_EQ(queue.used(), 48u);
    EXPECT_EQ(resolve(), unset);
    EXPECT_FALSE(OperationQueue(0).pushEmpty());
}

TEST_F(Queue, StopsWhereAClipOfUnknownKindLeftItUnbalanced) {
    Clip const unknown(Clip::Kind{2}, 1, 1, 0);
    FilterData const filter(1);
    EXPECT_FALSE(queue.pushSample(unknown, nullptr, 0, 0));
    // The sample was refused, so the filter finds no pose to work on. Below, the blend finds one
    // pose where it needs two.
    queue.pushFilter(filter);
    EXPECT_EQ(resolve(), untouched);

    queue.begin();
    queue.pushSample(*clip, nullptr, 2, 0);
    queue.pushBlend(0.5f, BlendMode::BLEND);
    EXPECT_EQ(resolve(), untouched);
}

TEST_F(Queue, StopsAtAnUnknownOpcode) {
    detail::Word const program[] = {0, 5, 0};
    output->bones[0].translation.x = untouched;
    detail::runOperations(program, *output, scratchMemory());
    EXPECT_EQ(output->bones[0].translation.x, untouched);
}

TEST_F(Queue, AFilterKeepsOrMasksTheRootWithItsBone) {
    ClipLinear rooted(10, clip->entries, {}, clip->entries[0].translation);
    rooted.rootIndex = 0;
    // A mask that is too short keeps nothing.
    for (uint32_t const bitCount : {1, 0}) {
        for (bool const isLast : {true, false}) {
            FilterData filter(bitCount);
            filter.mask.setAll(true);
            queue.begin();
            queue.pushSample(rooted, nullptr, 3, 1);
            queue.pushFilter(filter);
            if (!isLast) {
                // The empty pose has no channels, so the blend passes the filtered pose on
                // unweighted. This covers a filter whose result waits on the stack as well as one
                // that ends the queue.
                queue.pushEmpty();
                queue.pushBlend(0.5f, BlendMode::BLEND);
            }
            output->rootPosition->translation = output->rootDelta->translation = math::vZero;
            EXPECT_EQ(resolve(), bitCount != 0 ? 3 : unset);
            EXPECT_EQ(output->rootPosition->translation.x, bitCount != 0 ? 3 : unset);
            EXPECT_EQ(output->rootDelta->translation.x, bitCount != 0 ? 1 : unset);
        }
    }
}

} // namespace
} // namespace anim::test
