// The builder writes banks from the engine's own structs, so these spell the bytes out instead.

#include "tests/sound2/EngineFixture.h"
#include "tests/support/data/HandImage.h"

namespace sound2 {
namespace {

using support::HandImage;

// Both images give their tables of pointers this id, though the pointers in them lead to sounds
// and nodes.
uint32_t const pointerId = typeIdOfName("cstl::Pointer") + 3 * typeIdOfName("char");

class HandImages : public EngineFixture {
protected:
    void SetUp() override {
        if (!cstl::hasBindingLayout) {
            GTEST_SKIP() << "the images are 32-bit ones";
        }
    }
};

TEST_F(HandImages, HeadersDescribeTheirSound) {
    HandImage image({{typeIdOfName("sound2::SoundHeaders"), 12},
                     {typeIdOfName("sound2::SoundDataWAV"), 68},
                     {pointerId, 4},
                     {0, 4}});
    uint32_t const root = image[0], wave = image[1], table = image[2], name = image[3];
    image.put(root + 4, 1);
    image.link(root + 8, table);
    image.link(table, wave);
    // Nine values of four bytes fill offsets 12 to 47, right up to the name's link. The sound
    // spans chunks 5 to 7, with 8 as the end that no longer belongs to it: 8000 bytes each in 5
    // and 6, and 100 in 7.
    image.put(wave + 12, 5, 8, 8000, 100, 2, 0, 0xFFFF, 2, 22050);
    image.link(wave + 48, name);
    image.put(wave + 60, 8);
    image.put(name, "hit");

    SoundHeaders const* const headers = image.load<SoundHeaders>(root);
    ASSERT_TRUE(headers) << log.text();
    SoundData const& sound = *headers->sounds[0];
    EXPECT_EQ(std::tuple(sound.bytesAt(5), sound.bytesAt(6), sound.bytesAt(7)),
              std::tuple(8000u, 8000u, 100u));
    EXPECT_EQ(std::tuple(sound.channels, sound.sampleRate, sound.playedBits()), std::tuple(2u, 22050u, 8u));
    // Chunks start 8192 bytes apart even where fewer are used, so chunk 7 begins at 57344 and the
    // file must reach 57444.
    EXPECT_EQ(headers->chunksFileSizeNeeded(), 7 * 8192u + 100);
    EXPECT_STREQ(sound.soundName.c_str(), "hit");
}

/// An event "go" plays a ping-pong sequence of the sounds "B" and "A", which allows one voice and whose pitch
/// follows the parameter "p". "B" loops three times.
class HandProject {
public:
    HandProject() {
        _writeTables();
        _writeNodes();
        _writeEvent();
        // A zero ends each name, so "go" is at 0, "p" at 3, "A" at 5 and "B" at 7. The links to
        // names rely on these offsets.
        _image.put(_names, "go\0p\0A\0B");

        _image.link(_parameter + 4, _names + 3);
        _image.put(_parameter + 8, 0.5f, 0.f, 1.f);
        _image.link(_curve, _parameter);
        _image.put(_curve + 4, 2);
        _image.link(_curve + 8, _points);
        // This is the second point, 12 bytes after the first, which isn't written. At the
        // parameter's 0.5 the curve has to give 1200 cents, a quarter of 4800, for the pitch of 2
        // that the test expects; a straight line would give 2400.
        _image.put(_points + 12, 1.f, 4800.f, 8);
        _image.put(_curvesBlock + 2, std::array<uint8_t, 8>{0, 0, 0, 0, 0, 1, 1, 1});

        _image.link(_bus + 4, _names);
        _image.put(_bus + 34, uint16_t{7});
        _image.put(_bus + 44, -1, -1);
        // The second record of 72 bytes belongs to "B": the test finds its 30 as the low-pass
        // value and its -14 dB in the gain.
        _image.put(_defaults + 72 + 12, 30.f);
        _image.put(_defaults + 72 + 60, -14.f);
    }

    // The project stays inside the image, so this object must live until the engine is done with
    // it.
    SoundProject* load() { return _image.load<SoundProject>(_root); }

private:
    // A plain integer would be put as four bytes, so packed 16-bit fields go through here. The
    // exchange hands out the current offset and moves on by two.
    void _putShorts(uint32_t offset, std::initializer_list<uint16_t> values) {
        for (uint16_t const value : values) {
            _image.put(std::exchange(offset, offset + sizeof(value)), value);
        }
    }

    void _writeTables() {
        struct {
            uint32_t field, count, first;
        } const tables[] = {{0x08, 1, _parameter}, {0x10, 1, _curve},       {0x18, 2, _sequenceIds},
                            {0x20, 1, _bus},       {0x30, 1, _curvesBlock}, {0x38, 2, _defaults},
                            {0x50, 1, _sequence},  {0x58, 2, _soundA},      {0x60, 3, _nodes},
                            {0x68, 1, _event},     {0x70, 2, _actions}};
        for (auto const& [field, count, first] : tables) {
            _image.put(_root + field, count);
            _image.link(_root + field + 4, first);
        }
    }

    void _writeNodes() {
        uint32_t slot = _nodes;
        for (auto const& [node, name] : {std::pair(_sequence, 0), {_soundA, 5}, {_soundB, 7}}) {
            _image.link(std::exchange(slot, slot + 4), node);
            _image.link(node + 8, _names + name);
            _image.link(node + 20, _bus);
        }
        _putShorts(_sequence + 12, {0, 0});
        _putShorts(_sequence + 24, {2, 4, 1, 0, 1});
        _putShorts(_sequence + 40, {0, 0, 0, 0, 0, 1});
        _image.link(_sequence + 64, _sequenceIds);
        _image.put(_sequence + 68, 2);
        // Nodes are numbered from 1 in the order of their table: the sequence is 1, "A" 2 and "B"
        // 3. So this list plays "B" first.
        _putShorts(_sequenceIds, {3, 2});

        _putShorts(_soundA + 12, {0xFFFF, 0});
        _putShorts(_soundA + 24, {3, 3});
        _image.link(_soundA + 16, _sequence);
        _putShorts(_soundB + 12, {0xFFFF, 1});
        _putShorts(_soundB + 24, {4, 4});
        _image.link(_soundB + 16, _sequence);
        _putShorts(_soundB + 40, {0, 0, 1, 0, 3});
    }

    // Sets the volume to -6 dB, absolutely, and plays after 5 ms with a linear fade of 100 ms.
    void _writeEvent() {
        _image.link(_event + 4, _names);
        _putShorts(_event + 8, {0, 2});
        _putShorts(_actions, {0, 0, 0, 0, 30740, 0, 1, 0x200F});
        _putShorts(_actions + 16, {5, 5, 100, 100, 0, 0, 1, 0x0100});
    }

    HandImage _image{{{typeIdOfName("sound2::SoundProject"), 128},
                      {typeIdOfName("sound2::GameParameter"), 20},
                      {typeIdOfName("sound2::RTPCCurve"), 12},
                      {typeIdOfName("sound2::CurveSegment"), 2 * 12},
                      {typeIdOfName("sound2::AudioBus"), 56},
                      {typeIdOfName("sound2::AudioNode::DefaultSettings"), 2 * 72},
                      {typeIdOfName("sound2::AudioNodeRandomSequenceContainer"), 80},
                      {typeIdOfName("sound2::AudioNodeSound"), 2 * 52},
                      {pointerId, 3 * 4},
                      {typeIdOfName("sound2::SoundEvent"), 12},
                      {typeIdOfName("sound2::AudioNode::CurvesBlock"), 10},
                      {0, 2 * 16 + 2 * 2 + 10}}};
    // Members are initialized in the order of their declaration, so _image has to stay above
    // these, and the indices follow the order of its blocks. The last block holds 32 bytes of
    // actions, 4 of ids and then the names.
    uint32_t const _root = _image[0], _parameter = _image[1], _curve = _image[2], _points = _image[3];
    uint32_t const _bus = _image[4], _defaults = _image[5], _sequence = _image[6];
    uint32_t const _soundA = _image[7], _soundB = _soundA + 52, _nodes = _image[8], _event = _image[9];
    uint32_t const _curvesBlock = _image[10], _actions = _image[11];
    uint32_t const _sequenceIds = _actions + 32, _names = _sequenceIds + 4;
};

TEST_F(HandImages, AProjectPlays) {
    start();
    HandProject image;
    SoundProject* const project = image.load();
    ASSERT_TRUE(project && project->install(1)) << log.text();

    post("go");
    EXPECT_EQ(voices(), Names());
    // The first step ends the 5 ms delay and starts the voice; the second goes 50 ms into the 100
    // ms fade, hence the factor 0.5. The rest is -20 dB, a gain of 0.1, so 0.05 is expected.
    pass(5);
    pass(50);
    ASSERT_EQ(voices(), Names({"B"}));
    EXPECT_NEAR(newest().gain, 0.5 * gainOfDecibels(-6 - 14), 1e-4);
    EXPECT_NEAR(newest().pitch, 2, 1e-4);
    EXPECT_EQ(newest().lowPass, 30);
    SoundInstanceParams const& params = newest().params();
    EXPECT_TRUE(params.looping && !params.infiniteLoop);
    EXPECT_EQ(std::pair(+params.loopCount, +params.busIndex), std::pair(2, 7));

    // Only one voice is allowed, so each event replaces the last. After "B" and "A" the ping-pong
    // turns round and plays "A" again before "B".
    for (char const* const next : {"A", "A", "B"}) {
        post("go");
        pass(5);
        EXPECT_EQ(voices(), Names({next}));
    }
    // The image goes before the fixture does.
    SoundEngine::term();
}

} // namespace
} // namespace sound2
