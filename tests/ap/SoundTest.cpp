/*
 * Drives one sound component through the life of an action point and checks, after each deed and
 * engine update, which voices are left. The bank gets a play and a stop event for each name. The
 * long test carries its state along: voices from earlier steps stay in the list, and the part
 * about shared loops skips them by count. The last part calls a component without a point to try
 * names of the greatest length.
 */
#include "game/ap/sound/Sound.h"
#include "game/ap/ActionPoint.h"
#include "game/music/MusicController.h"
#include "tests/sound2/EngineFixture.h"

namespace sound2 {
namespace {

using testing::ElementsAre;

class PointSounds : public EngineFixture {};

TEST_F(PointSounds, FollowThePointsLife) {
    std::string const longest(250, 'x');
    // The long name is passed as a C string so that the braces hold one type. Its node is called
    // "xxxxxx", the first six characters.
    for (std::string const name : {"on", "off", "hum", "whoosh", "thud", longest.c_str()}) {
        SoundNode& sound = addSound(bank.root, name.substr(0, 6));
        bank.events["play_" + name] = {{Action::Play, &sound}};
        bank.events["stop_" + name] = {{Action::Stop, &sound}};
    }
    start();
    cstl::ScopedSingleton<gm::MusicController> const music;
    auto const after = [](auto deed) {
        deed();
        SoundEngine::update();
        return voices();
    };

    ap::ActionPoint point(nullptr, nullptr, nullptr, nullptr, 1);
    point.setComponent(ap::makeComponent<ap::sound::Sound>("On", "Off", "Hum", "Whoosh", "Thud"));
    ap::sound::ISound& sound = *point.getSound();
    EXPECT_THAT(after([&] { point.activate(); }), ElementsAre("on", "hum"));
    EXPECT_THAT(after([&] { sound.pointThrow(); }), ElementsAre("on", "whoosh"));
    EXPECT_THAT(after([&] { sound.pointHit(); }), ElementsAre("on", "whoosh", "thud"));
    EXPECT_EQ(after([&] { sound.pointActivate(); }).back(), "hum");
    // The second "on" comes from the pointActivate() above. Deactivating stops the hum and adds
    // "off".
    EXPECT_THAT(after([&] { point.deactivate(); }), ElementsAre("on", "whoosh", "thud", "on", "off"));

    // A shot that leaves the screen is neither thrown nor deactivated.
    auto shot = std::make_unique<ap::ActionPoint>(nullptr, nullptr, nullptr, nullptr, 1);
    shot->setComponent(ap::makeComponent<ap::sound::Sound>(nullptr, nullptr, "Hum", nullptr, nullptr));
    EXPECT_EQ(after([&] { shot->activate(); }).back(), "hum");
    EXPECT_NE(after([&] { shot.reset(); }).back(), "hum");

    // A loop sounds once, for as long as any point uses it.
    shot = std::make_unique<ap::ActionPoint>(nullptr, nullptr, nullptr, nullptr, 1);
    auto const giveSound = [&](char const* loop) {
        shot->setComponent(ap::makeComponent<ap::sound::Sound>(nullptr, nullptr, loop, nullptr, nullptr));
    };
    giveSound("hum");
    // Voices left by the first point lead the list, so loops() cuts off that many.
    size_t const others = after([] {}).size();
    auto const loops = [&](auto deed) {
        auto const names = after(deed);
        return std::vector(names.begin() + others, names.end());
    };
    EXPECT_THAT(loops([&] { shot->activate(); }), ElementsAre("hum"));
    sound2::SoundInstance const& hum = newest();
    EXPECT_THAT(loops([&] { sound.pointActivate(); }), ElementsAre("hum", "on"));
    // Throwing ends the first point's use of the loop, but the shot still uses it, so "hum" stays.
    EXPECT_THAT(loops([&] { sound.pointThrow(); }), ElementsAre("hum", "on", "whoosh"));
    EXPECT_THAT(loops([&] { giveSound("Hum"); }), ElementsAre("hum", "on", "whoosh"));
    EXPECT_STREQ(hum.params().name, "hum") << "it goes on without a break";
    EXPECT_THAT(loops([&] { giveSound("thud"); }), ElementsAre("on", "whoosh", "thud"));
    EXPECT_NE(after([&] { shot.reset(); }).back(), "thud");

    // With "play_" in front, 250 characters make 255 and still play. One more, and both play and
    // stop are refused.
    std::string const tooLong = longest + 'x';
    ap::sound::Sound verbose(longest.c_str(), nullptr, tooLong.c_str(), nullptr, nullptr);
    EXPECT_EQ(after([&] { verbose.pointActivate(); }).back(), "xxxxxx");
    verbose.pointThrow();
    verbose.pointHit();
    EXPECT_THAT(log.texts(ovs::MSG_ERROR), ElementsAre("Incorrect sound name for play " + tooLong,
                                                       "Incorrect sound name for stop " + tooLong));
}

} // namespace
} // namespace sound2
