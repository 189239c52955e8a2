/*
 * Lays out a compiled particle file byte by byte and checks that the loader turns it into a usable
 * Data object. The constants first fix where each block begins, counting from the block before it;
 * then put writes values and link writes references between blocks. The test loads the image and
 * follows those references to names, atlas, splines and frames. The helper at picks the offsets
 * for the pointer size, so one test covers both layouts.
 */
#include "cstl/TypeId.h"
#include "datacompile/Loader.h"
#include "part/ext/Data.h"
#include "spline/UniformSpline.h"
#include "tests/support/data/AlignedImage.h"
#include "tests/support/data/HandImage.h"

#include <gmock/gmock.h>

namespace part::ext {
namespace {

/// An offset or a size on the 32-bit target, and on the 64-bit one.
constexpr uint32_t at(uint32_t narrow, uint32_t wide) {
    return cstl::hasBindingLayout ? narrow : wide;
}

TEST(EmitterImage, LoadsFromBytesAssembledByHand) {
    // The blocks follow a table of 8 classes, at the next multiple of 8.
    constexpr uint32_t data = 72;
    constexpr uint32_t emitter = data + at(60, 120);
    constexpr uint32_t params = emitter + at(8, 16);
    constexpr uint32_t info = emitter + at(204, 272);
    constexpr uint32_t curve = info + at(12, 24);
    constexpr uint32_t life = curve + at(12, 24);
    constexpr uint32_t entries = life + at(8, 16);
    constexpr uint32_t frame = entries + 2 * 32;
    constexpr uint32_t plain = frame + 32;
    constexpr uint32_t text = plain + 4;
    constexpr uint32_t end = text + 8;

    support::HandBytes hand(end);
    // One word and eight pairs of type id and block size take 4 + 8 * 8 = 68 bytes, which rounds
    // up to 72. The pairs stand in the order of the blocks, and the last has type 0 for the plain
    // values and text at the end.
    hand.put(0, 8 << 8 | 3);
    hand.put(4, typeIdOfName("part::ext::Data"), emitter - data, typeIdOfName("part::ext::EmitterData"),
             info - emitter);
    hand.put(20, typeIdOfName("part::ext::Atlas::TexInfo"), curve - info);
    hand.put(28, typeIdOfName("math::spline::UniformSpline"), life - curve);
    hand.put(36, typeIdOfName("part::AnimDirectionalVectorSpline"), entries - life);
    hand.put(44, typeIdOfName("part::AnimDirectionalVectorSpline::Entry"), frame - entries);
    hand.put(52, typeIdOfName("part::AnimDirectionalParticleFrame"), plain - frame, 0, end - plain);

    hand.link(data, text);
    hand.put(data + at(12, 24), 4);
    hand.link(data + at(16, 32), text + 4);
    hand.put(data + at(20, 40), 0xBAD);
    hand.put(data + at(24, 48), 1);
    hand.link(data + at(28, 56), frame);
    hand.put(data + at(36, 72), 1);
    hand.link(data + at(40, 80), info);
    hand.link(data + at(48, 96), emitter);
    hand.link(data + at(52, 104), emitter);
    hand.put(data + at(56, 112), 1);

    hand.put(params + 28, 40.f, 5, 0xFF102030);
    hand.link(params + at(116, 120), curve);
    hand.put(params + at(164, 204), 2, 0.25f, 0.75f);
    hand.link(params + at(176, 216), life);
    hand.link(params + at(180, 224), frame);
    hand.put(params + at(184, 232), 1);
    hand.link(emitter + at(196, 256), text + 4);

    hand.link(info, text + 4);
    hand.put(info + at(4, 8), 1);
    hand.link(info + at(8, 16), frame);
    hand.put(curve, 1);
    hand.link(curve + at(4, 8), plain);
    hand.link(life, entries);
    hand.put(life + at(4, 8), 1);
    // This is the second entry, 32 bytes into the block, so its sixth number, 0.6, is accel.
    hand.put(entries + 32, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f);
    hand.put(frame, 1.f, 2.f, 3.f, 4.f, 5.f, 6.f, 7.f, 8.f);
    // A float and two strings share this block: text is "/fx" and text + 4 is "dot", which the
    // eighth byte ends.
    hand.put(plain, 1.5f, '/', 'f', 'x', '\0', 'd', 'o', 't');

    support::AlignedImage const image(hand.bytes);
    datacompile::Loader const loader(image.data(), image.size());
    Data const* const loaded = loader.getObject<Data>(data);
    ASSERT_TRUE(loaded && loaded->findEmitter("dot"));
    EXPECT_STREQ(loaded->rootPath, "/fx");
    EXPECT_EQ(loaded->atlas.find("DOT").front().trimLeft, 7);

    AnimDirectionalParams const& read = loaded->findEmitter("dot")->params;
    EXPECT_EQ(std::tuple(read.intensity, read.maxParticlesCount, read.color, read.playType, read.playTo),
              std::tuple(40, 5, 0xFF102030, 2u, 0.75f));
    EXPECT_EQ(read.spl_gl_speed->values[0], 1.5f);
    EXPECT_EQ(read.vectorSpline->entries[1].accel, 0.6f);
    // Both links lead to the same block, so the parameters must point into the atlas's array and
    // not to a copy.
    EXPECT_EQ(read.frames, loaded->atlas.frames.data());
    datacompile::Unloader(image.data(), image.size());
}

} // namespace
} // namespace part::ext
