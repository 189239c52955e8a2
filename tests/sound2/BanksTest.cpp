/*
 * Checks how the engine takes stored banks: valid ones are loaded, inconsistent ones refused with
 * a message, and damaged ones survived. Most tests build files from the bank, alter the image
 * through a function given to files(), write them and call restart(), which makes the engine read
 * them again. initialized() then tells whether the bank was accepted, and a played event shows
 * that it works. The last test covers a controller's life around the engine's.
 */
#include "game/music/MusicController.h"
#include "sound2/streamer/StreamerCommon.h"
#include "tests/sound2/EngineFixture.h"
#include "tests/support/damage/Damage.h"

namespace sound2 {
namespace {

class Banks : public EngineFixture {
protected:
    // The faults below address this content by index: one event with two actions, and one sound.
    // Adding to it can turn an index meant to be out of range into a valid one.
    Banks() {
        bank.parameters["Level"] = {0, 0, 1};
        SoundNode& sequence = bank.root.add(SoundNode::Sequence, "Sequence");
        addSound(sequence, "A").curves = {{Pitch, "Level", {{0, 0, ShapeLinear}, {1, 100, ShapeS}}}};
        bank.events["go"] = {{Action::Play, &sequence}, {.kind = Action::StopAll, .fadeMs = 5}};
    }
};

TEST_F(Banks, TypeIdsAreThoseOfTheStoredFiles) {
    // The ids are derived from type names and template arguments, so renaming a type or changing
    // an argument gives it another id than the files hold.
    EXPECT_EQ((rtti::typeId<MultiRange<uint16_t, uint8_t, 12>>),
              typeIdOfName("sound2::MultiRange") + 3 * typeIdOfName("unsigned short") + 432);
    EXPECT_EQ(rtti::typeId<AudioNode::DefaultSettings>, typeIdOfName("sound2::AudioNode::DefaultSettings"));
    // Compared with a plain number, this also notices a change in the way ids are computed, which
    // would shift both sides of the checks above.
    EXPECT_EQ(rtti::typeId<DSPEffectRoomReverb>, 0xDA2279B1);
}

TEST_F(Banks, HoldBlendContainersAndEveryKindOfEffect) {
    SoundNode& layer = addSound(bank.root.add(SoundNode::Blend, "Blend"), "Layer");
    bank.events["layer"] = {{Action::Play, &layer}};
    write(bank.files([](builder::Image& image, SoundProject& project) {
        auto& delay = image.add<DSPEffectDelay>();
        auto& room = image.add<DSPEffectRoomReverb>();
        auto& lite = image.add<DSPEffectReverbLite>();
        delay.outputGain = 1;
        room.outputGain = 2;
        lite.outputGain = 3;
        DSPEffect* const effects[] = {&delay,
                                      &room,
                                      &lite,
                                      &image.add<DSPEffectCompressor>(),
                                      &image.add<DSPEffectExpander>(),
                                      &image.add<DSPEffectPeakLimiter>(),
                                      &image.add<DSPEffectParametricEQ>(),
                                      &image.add<DSPEffectNativeReverb>(),
                                      &image.add<DSPEffectNativeReverbXAudio>(),
                                      &image.add<DSPEffectNativeReverbMSStream>()};
        // The project refers to effects through links, so effects of different types can share one
        // array.
        auto const slots = image.makeArray(project.effects, std::size(effects));
        for (size_t index = 0; index < slots.size(); ++index) {
            image.link(slots[index], effects[index]);
        }
    }));
    restart();
    ASSERT_TRUE(SoundEngine::initialized()) << log.text();
    post("layer");
    pass(0);
    EXPECT_EQ(voices(), Names({"Layer"}));
    std::vector<float> gains;
    for (auto const& effect : SoundProject::current()->effects) {
        gains.push_back(effect->getOutputGain());
    }
    // Three different gains show that every link leads to its own effect; the other seven kinds
    // report 0.
    EXPECT_THAT(gains, testing::ElementsAre(1, 2, 3, 0, 0, 0, 0, 0, 0, 0));
}

TEST_F(Banks, ThatCouldMisleadThePlayerAreRefused) {
    using Image = builder::Image;
    // Each function makes one change to an otherwise valid bank, so a refusal can be put down to
    // that change. For example, the event has two actions, so an end of 3 reaches past the list.
    std::pair<char const*, void (*)(Image&, SoundProject&)> const faults[] = {
        {"kind", [](Image&, SoundProject& p) { p.actions[0].kindByte = Action::Invalid; }},
        {"shape", [](Image&, SoundProject& p) { p.actions[0].flags = shapeCount; }},
        {"target", [](Image&, SoundProject& p) { p.actions[0].targetId = 4; }},
        {"bus target", [](Image&, SoundProject& p) { p.actions[0].targetId = Action::firstBusId + 1; }},
        {"event range", [](Image&, SoundProject& p) { p.events[0].actionsEnd = 3; }},
        {"sound index", [](Image&, SoundProject& p) { p.sounds[0].headerIndex = 1; }},
        {"no bus", [](Image& image, SoundProject& p) { image.link(p.sounds[0].outputBus, nullptr); }},
        {"parent cycle", [](Image& image, SoundProject& p) { image.link(p.mixers[0].parent, p.sounds[0]); }},
        {"play cycle", [](Image&, SoundProject& p) { p.randomSequenceContainers[0].sequenceIds[0] = 2; }},
        {"empty list", [](Image&, SoundProject& p) { p.randomSequenceContainers[0].sequenceIdCount = 0; }},
        {"empty curve", [](Image& image, SoundProject& p) { image.makeArray(p.curves[0].points, 0); }},
        {"curve index", [](Image&, SoundProject& p) { p.nodeCurveBlocks[2].base = 1; }},
        {"effect", [](Image&, SoundProject& p) { p.buses[0].effects[3] = 0; }},
    };
    for (auto const& [name, fault] : faults) {
        write(bank.files(fault));
        // Drops the messages of the round before, which would otherwise satisfy the check below.
        log.clear();
        restart();
        EXPECT_FALSE(SoundEngine::initialized()) << name;
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "there will be no sound")) << name;
        // A pass must do no harm while the engine has no bank.
        pass(1);
    }

    write(bank.files([](Image&, SoundProject& p) { p.actions[1].fadeMax = 0; }));
    restart();
    // The message names the single action by index and kind: 1 is the StopAll of "go".
    EXPECT_TRUE(log.contains("Sound action 1 (Stop All) can't be run")) << log.text();
}

TEST_F(Banks, WithoutANodeAreSilent) {
    // One stop runs at once and the other from the delay list, so both ways are taken without a
    // node to act on.
    bank.events = {{"silence", {{Action::StopAll}, {.kind = Action::StopAll, .delayMs = 5}}}};
    write(bank.files([](builder::Image& image, SoundProject& p) { image.makeArray(p.nodes, 0); }));
    restart();
    EXPECT_TRUE(SoundEngine::initialized()) << log.text();
    post("silence");
    pass(5);
}

TEST_F(Banks, SurviveDamageToEachFile) {
    auto const files = bank.files();
    for (char const* path : {SoundBank::headersPath, SoundBank::projectPath}) {
        // Restores both files, so that while one is being damaged the other is intact.
        write(files);
        auto const attempt = [&](std::vector<std::byte>& bytes) {
            data.write(path, bytes);
            restart();
            bool const isAccepted = SoundEngine::initialized();
            // Damage can go unnoticed, for instance in a value that remains valid. Such a bank
            // must also play without harm.
            if (isAccepted) {
                post("go");
                pass(10);
            }
            // Ends the engine after every attempt, accepted or not, so the next one starts afresh.
            SoundEngine::term();
            return isAccepted;
        };
        // The file table keeps a record of every damaged name, so the pools don't balance.
        support::expectSurvivesDamage(files.at(path), attempt,
                                      {.maxTruncations = 30, .mutations = 200, .expectsNoLeaks = false});
    }
}

TEST_F(Banks, WithMoreSoundsThanTheStreamersQueueHoldsAreActivatedWhole) {
    // Adds 2499 sounds; with the one from the constructor that makes the 2500 expected below.
    for (int count = 1; count < 2500; ++count) {
        bank.addPcm({});
    }
    start();
    EXPECT_EQ(StreamerCommon::instance()->activeResourceCount(), 2500u);
}

TEST_F(Banks, AControllerIsHarmlessBeforeAndAfterTheEngine) {
    gm::MusicController early;
    start();
    gm::MusicController late;
    // Made before the engine, this controller has nothing to play on even now: its event starts no
    // voice and logs nothing.
    early.fireEvent("go");
    // A very long unknown name is looked up and reported once, like any other.
    late.fireEvent(std::string(256, 'x').c_str());
    pass(0);
    EXPECT_EQ(voices(), Names());
    EXPECT_EQ(log.count("Can not find sound event: xxx"), 1u);
    late.fireEvent("GO");
    pass(0);
    EXPECT_EQ(voices(), Names({"A"}));

    SoundEngine::term();
    // With the engine gone, the calls do nothing, and reading a parameter gives 0 without a
    // message.
    late.fireEvent("go");
    late.setParameter("Level", 1);
    EXPECT_EQ(late.getGlobalParameter("Unknown"), 0);
    EXPECT_FALSE(log.contains("was not found"));
}

} // namespace
} // namespace sound2
