/*
 * Checks how the sound engine behaves over chains of events with time passing between them. A test
 * first fills a bank with sound nodes and events, then hands over scripts of words, each with the
 * text that it should lead to. The bank is written once, the engine restarts for every script, and
 * the words are played in turn before the audible voices of the device are turned into text and
 * compared. Nodes and events therefore have to be complete before the scripts run. A few tests
 * start the engine themselves, because they need calls that no word stands for.
 */
#include "tests/sound2/EngineFixture.h"

#include <sstream>

namespace sound2 {
namespace {

/// What a listener takes for granted, over several events.
class Sequences : public EngineFixture {
protected:
    /// Each word fires the event of that name, except for "+20", which lets 20 ms pass and a frame go by, and
    /// "end" and "end_newest", with which the oldest or newest sound is over.
    void play(std::string const& words) {
        std::istringstream stream(words);
        for (std::string word; stream >> word;) {
            // The plus sign may stay in the number, since std::stoul accepts a sign: "+20" gives
            // 20. "+0" adds no time but still lets a frame go by.
            if (word[0] == '+') {
                pass(std::stoul(word));
            } else if (word == "end") {
                // The first busy voice is dereferenced at once, so a script may say "end" only
                // while a sound is there. The flag merely marks the sound as over; a later "+"
                // word gives the engine the frame in which to notice.
                static_cast<NotingVoice&>(*SoundEngine::device()->busyVoices.first()).isSoundOver = true;
            } else if (word == "end_newest") {
                newest().isSoundOver = true;
            } else {
                object->postEventByName(word.c_str());
            }
        }
    }

    /// The sounds in the order of their start, with their volumes in decibels, such as "Hit 0, Hum -20".
    static std::string heard() {
        std::string text;
        for (SoundInstance const& voice : SoundEngine::device()->busyVoices) {
            float const gain = static_cast<NotingVoice const&>(voice).gain;
            // Paused and muted sounds are left out, so a script that silences everything expects
            // an empty text. The test for a gain above 0 also keeps std::log10 from yielding minus
            // infinity, which std::lround cannot turn into a number.
            if (voice.state() == SoundInstance::State::Playing && gain > 0) {
                // A gain of 0.1 gives -20. Rounding to whole decibels hides small errors of a
                // fade, but also any change below half a decibel.
                long const decibels = std::lround(20 * std::log10(gain));
                text += (text.empty() ? "" : ", ") + std::string(voice.params().name) + " " +
                        std::to_string(decibels);
            }
        }
        return text;
    }

    struct Case {
        // Only a pointer is kept, so the text has to live until expect() returns. A temporary
        // string in the argument list does, since it lasts to the end of the full expression.
        char const* words;
        std::string heard;
    };

    void expect(std::initializer_list<Case> cases) {
        // Writing once is enough, as scripts change the state of the engine and not the bank. The
        // restart before each script keeps volumes, pauses and sequence positions of one from
        // leaking into the next.
        write(bank.files());
        for (auto const& [words, expected] : cases) {
            restart();
            play(words);
            EXPECT_EQ(heard(), expected) << words;
        }
    }

    SoundNode& addContainer(char const* name, std::initializer_list<char const*> sounds) {
        SoundNode& container = bank.root.add(SoundNode::Sequence, name);
        // This makes the container go on to its next sound by itself when one is over, without
        // another event.
        container.continuous = true;
        for (char const* sound : sounds) {
            addSound(container, sound);
        }
        return container;
    }
};

// After "end", the first "+10" lets the engine see that the sound is over, and the next sound is
// heard after the second. A stop or pause that meets the container while it fades must also keep
// the next sound from starting. The delay of "birds" applies anew before each sound, and a pause
// interrupts it: 600 + 10 + 390 ms make up the 1000 of the delay, while the 1000 ms spent in the
// pause do not count. With 389 the sum is 999, and nothing is heard yet.
TEST_F(Sequences, WhatWasAskedOfAContainerHoldsForItsNextSound) {
    SoundNode& music = addContainer("Music", {"Day", "Night"});
    bank.events["music"] = {{Action::Play, &music}};
    bank.events["birds"] = {{.kind = Action::Play, .target = &music, .delayMs = 1000}};
    bank.events["stop"] = {{Action::Stop, &music}};
    bank.events["fade"] = {{.kind = Action::Stop, .target = &music, .fadeMs = 1000}};
    bank.events["pause"] = {{.kind = Action::Pause, .target = &music, .fadeMs = 1000}};
    bank.events["resume"] = {{Action::Resume, &music}};
    bank.events["mute"] = {{Action::Mute, &music}};
    bank.events["unmute"] = {{Action::UnMute, &music}};
    expect({
        {"music +0 end +10 +10", "Night 0"},
        {"music +0 end +10 +10 end +10 +10", "Day 0"},
        {"music +0 end stop +10 +10", ""},
        {"music +0 fade +500 end +10 +10", ""},
        {"music +0 fade +500 end +10 +10 music +10", "Night 0"},
        {"music +0 pause +500 end +10 +10", ""},
        {"music +0 pause +500 end +10 +2000 resume +10 +10", "Night 0"},
        {"music +0 mute +10 end +10 +10", ""},
        {"music +0 mute +10 end +10 +10 unmute +10", "Night 0"},
        {"birds +0 +1000 end +10 +500", ""},
        {"birds +0 +1000 end +10 +500 +500", "Night 0"},
        {"birds +0 +1000 end +10 stop +10 +1000 +1000", ""},
        {"birds +0 +1000 end +10 +600 pause +10 +1000 resume +10 +389", ""},
        {"birds +0 +1000 end +10 +600 pause +10 +1000 resume +10 +390", "Night 0"},
    });
}

// When a sound ends, only the Play of its own container may run again, not the whole event. In the
// first script the voices go from Gust, Lark to Lark, Gust, then Gust, Lark, then Lark, Gust; a
// repeated event would add further sounds. In the second, a repeated Pause would need a second
// resume before Menu could be heard.
TEST_F(Sequences, AContainerRepeatsOnlyThePlayThatStartedIt) {
    SoundNode& wind = addContainer("Wind", {"Gust"});
    SoundNode& birds = addContainer("Birds", {"Lark"});
    SoundNode& menu = addSound(bank.root, "Menu");
    bank.events["nature"] = {{Action::Play, &wind}, {Action::Play, &birds}};
    bank.events["menu"] = {{Action::Play, &menu}};
    bank.events["duel"] = {{Action::Pause, &menu}, {Action::Play, &wind}};
    bank.events["resume"] = {{Action::Resume, &menu}};
    expect({
        {"nature +0 end +10 +10 end +10 +10 end +10 +10", "Lark 0, Gust 0"},
        {"menu +0 duel +10 end_newest +10 +10 resume +10", "Menu 0, Gust 0"},
    });
}

TEST_F(Sequences, AContainerWithoutAVoiceTriesAgainAfterASecond) {
    SoundNode& music = addContainer("Music", {"Day"});
    SoundNode& rain = addSound(bank.root, "Rain");
    bank.events["music"] = {{Action::Play, &music}};
    bank.events["rain"] = {{Action::Play, &rain}};
    bank.events["sun"] = {{Action::Stop, &rain}};
    // As many sounds as there are voices, so that the music finds none free. Although "sun" frees
    // them right afterwards, 500 ms later there is still silence, and only the next 500 ms
    // complete the second after which the container tries again.
    std::string flood;
    for (uint32_t count = 0; count < kMaxVoices; ++count) {
        flood += "rain ";
    }
    std::string const late = flood + "+0 music +0 sun +500";
    expect({
        {late.c_str(), ""},
        {(late + " +500").c_str(), "Day 0"},
    });
}

// Volumes of a node and its parents add up in decibels, and so do repeated changes: after 500 and
// 1000 ms of two fades by -10, "softer" twice gives -5 - 10 = -15. Fades on different nodes run
// side by side: "softer" is at -6 after 600 ms and "nudge" adds its -3, which makes -9. A sound
// that starts during a fade joins it where it is, so Hiss begins at -30 - 20 = -50.
TEST_F(Sequences, VolumesAddUpWhateverWasSetFirstAndHoldForLaterSounds) {
    SoundNode& sfx = bank.root.add(SoundNode::Mixer, "Sfx");
    SoundNode& hit = addSound(sfx, "Hit");
    SoundNode& hiss = addSound(sfx, "Hiss");
    hiss.defaults[Volume] = -30;
    bank.parameters["Level"] = {0, 0, 1};
    hit.curves = {{Pitch, "Level", {{0, 0, ShapeLinear}, {1, 1200, ShapeLinear}}},
                  {Volume, "Level", {{0, 0, ShapeLinear}, {1, -0.1f, ShapeLinear}}}};
    bank.events["hit"] = {{Action::Play, &hit}};
    bank.events["hiss"] = {{Action::Play, &hiss}};
    bank.events["hush"] = {{.kind = Action::SetVolume, .target = &bank.root, .value = -40}};
    bank.events["duck"] = {{.kind = Action::SetVolume, .target = &bank.root, .value = -40, .fadeMs = 1000}};
    bank.events["softer"] = {{.kind = Action::SetVolume, .target = &hit, .value = -10, .fadeMs = 1000}};
    bank.events["nudge"] = {{.kind = Action::SetVolume, .target = &sfx, .value = -3, .fadeMs = 50}};
    bank.events["tap"] = {{.kind = Action::SetVolume, .target = &hit, .value = -1, .fadeMs = 50}};
    bank.events["stop"] = {{Action::Stop, &sfx}};
    bank.events["reset"] = {{.kind = Action::ResetVolumeAll, .fadeMs = 1000}};
    bank.events["reset_hit"] = {{.kind = Action::ResetVolume, .target = &hit, .fadeMs = 1000}};
    bank.events["reset_others"] = {{Action::ResetVolumeAllExcept, &hit}};
    bank.events["muted"] = {{Action::Play, &hit}, {Action::Mute, &hit}};
    bank.events["hiss_softer"] = {{Action::Play, &hiss},
                                  {.kind = Action::SetVolume, .target = &hiss, .value = -6, .fadeMs = 2000}};
    expect({
        {"hush +0 stop +0 hit +0", "Hit -40"},
        {"hush +0 hit +0", "Hit -40"},
        {"hush hit +0 reset +0 +500", "Hit -20"},
        {"hush hit +0 reset +0 +1000 hiss +0", "Hit 0, Hiss -30"},
        {"hush +0 reset +0 +1000 hit +0", "Hit 0"},
        {"softer hit +0 +1000 reset_hit +0 +500", "Hit -5"},
        {"softer hush hit +0 +1000 reset_others +0 +0", "Hit -10"},
        {"muted +0", ""},
        {"hiss_softer +0", "Hiss -30"},
        {"hiss_softer +0 +1000", "Hiss -33"},
        {"hit +0 softer +0 +500 nudge +0 +100", "Hit -9"},
        {"hit +0 softer +0 +500 softer +0 +500", "Hit -15"},
        {"hit softer softer softer softer +0 +500 tap +0 +100", "Hit -24"},
        {"hit +0 duck +0 +500 hiss +0", "Hit -20, Hiss -50"},
    });

    // Setting a parameter is no event, so this part runs outside expect(), on the bank that was
    // already written. At a level of 0.01 the curve adds only -0.001 dB, which rounding hides;
    // what counts is that the fade stays at -5 when the parameter recalculates the volume.
    restart();
    play("hit +0 softer +0 +500");
    setGameParameter("Level", 0.01f);
    play("+0");
    EXPECT_EQ(heard(), "Hit -5") << "a parameter leaves a fade alone";
}

TEST_F(Sequences, SmallStepsOfAParameterAddUp) {
    SoundNode& hum = addSound(bank.root, "Hum");
    bank.parameters["Level"] = {0, 0, 1};
    hum.curves = {{LowPass, "Level", {{0, 0, ShapeLinear}, {1, 1, ShapeLinear}}}};
    bank.events["hum"] = {{Action::Play, &hum}};
    start();
    play("hum +0");
    // Each step moves the parameter by only 0.0005, with a pass of time after it. If steps this
    // small were dropped one by one, the low-pass would never reach the 1 that the curve gives at
    // the end.
    for (int step = 1; step <= 2000; ++step) {
        setGameParameter("Level", step / 2000.0f);
        pass(10);
    }
    EXPECT_NEAR(newest().lowPass, 1, 0.001);
}

// A delayed action applies to what is there when it is due, so "silence_later" also stops a hum
// that began after it was posted. A hum posted at 990 ms meets the action in the same frame at
// 1010 ms and survives it. PauseAll holds up actions that are already waiting: 500 ms before and
// 500 after the pause make the 1000. The ResumeAll that "break" posts along with its own pause
// keeps running, or the silence would never end.
TEST_F(Sequences, DelayedActionsRunAtTheirTime) {
    SoundNode& hum = addSound(bank.root, "Hum");
    bank.events["hum"] = {{Action::Play, &hum}};
    bank.events["stop_later"] = {{.kind = Action::Stop, .target = &hum, .delayMs = 1000}};
    bank.events["silence_later"] = {{.kind = Action::StopAll, .delayMs = 1000}};
    bank.events["except_later"] = {{.kind = Action::StopAllExcept, .target = &bank.root, .delayMs = 1000}};
    bank.events["pause_all"] = {{Action::PauseAll}};
    bank.events["resume_all"] = {{Action::ResumeAll}};
    bank.events["break"] = {{Action::PauseAll}, {.kind = Action::ResumeAll, .delayMs = 1000}};
    expect({
        {"hum silence_later +0 +999", "Hum 0"},
        {"hum silence_later +0 +1000", ""},
        {"silence_later +0 +500 hum +0 +500", ""},
        {"hum except_later +0 +1000", ""},
        {"hum stop_later +0 +990 hum +20", "Hum 0"},
        {"hum silence_later +0 +990 hum +20", "Hum 0"},
        {"hum silence_later +0 +500 pause_all +0 +1000 resume_all +0 +499", "Hum 0"},
        {"hum silence_later +0 +500 pause_all +0 +1000 resume_all +0 +500", ""},
        {"hum +0 break +0 +999", ""},
        {"hum +0 break +0 +1000", "Hum 0"},
    });
}

TEST_F(Sequences, TimeStandsStillWhileTheEngineIsSuspended) {
    SoundNode& hum = addSound(bank.root, "Hum");
    bank.events["hum"] = {{Action::Play, &hum}};
    bank.events["softer"] = {{.kind = Action::SetVolume, .target = &hum, .value = -20, .fadeMs = 1000}};
    bank.events["stop_later"] = {{.kind = Action::Stop, .target = &hum, .delayMs = 1000}};
    start();
    // The fade has reached -10 after 500 ms. The 5000 ms during the suspension must not count,
    // neither for the fade nor for the delayed stop, so 100 ms more lead to -12 with the hum still
    // playing.
    play("hum softer stop_later +0 +500");
    SoundEngine::suspend();
    play("+5000");
    SoundEngine::resume();
    play("+100");
    EXPECT_EQ(heard(), "Hum -12");
}

// Pauses are counted for each sound. The first hum gets two and the second one, so a single resume
// frees only the second, and it takes another to free both.
TEST_F(Sequences, EqualNumbersOfPausesAndResumesChangeNothing) {
    SoundNode& hum = addSound(bank.root, "Hum");
    bank.events["hum"] = {{Action::Play, &hum}};
    bank.events["pause"] = {{Action::Pause, &hum}};
    bank.events["resume"] = {{Action::Resume, &hum}};
    expect({
        {"hum +0 pause +0 hum +0 pause +0 resume +0", "Hum 0"},
        {"hum +0 pause +0 hum +0 pause +0 resume +0 resume +0", "Hum 0, Hum 0"},
        // The second pause outlives the sound that it was meant for.
        {"hum +0 pause +0 hum +0 pause +0 end_newest resume +0", ""},
        {"hum +0 pause +0 hum +0 pause +0 end_newest resume +0 resume +0", "Hum 0"},
    });
}

TEST_F(Sequences, ARandomContainerPicksAmongItsDirectChildren) {
    SoundNode& mixed = bank.root.add(SoundNode::Random, "Mixed");
    SoundNode& soft = mixed.add(SoundNode::Random, "Soft");
    soft.defaults[Volume] = -20;
    for (char const* name : {"A", "B", "C", "D"}) {
        addSound(soft, name);
    }
    addSound(mixed, "Loud");
    // StopAll comes first so that each round leaves a single sound for heard() to name.
    bank.events["play"] = {{Action::StopAll}, {Action::Play, &mixed}};
    start();
    int loudCount = 0;
    constexpr int playCount = 100;
    for (int count = 0; count < playCount; ++count) {
        play("play +0");
        std::string const sound = heard();
        loudCount += sound == "Loud 0";
        EXPECT_TRUE(sound == "Loud 0" || sound.ends_with(" -20")) << sound;
    }
    // Picked among two children, Loud comes up in about 50 of 100 rounds; among all five sounds it
    // would be about 20. The range from 25 to 75 is five standard deviations wide on either side
    // for fair, independent picks, so chance hardly ever fails the test.
    EXPECT_NEAR(loudCount, playCount / 2, playCount / 4);
}

// The container is not continuous, so only "speak" moves it on. Ready plays, the second request is
// refused, and the third must give Steady; had the refusal used up a turn, it would be Go.
TEST_F(Sequences, ARefusedPlayLeavesTheSequenceWhereItIs) {
    SoundNode& lines = bank.root.add(SoundNode::Sequence, "Lines");
    lines.maxInstances = 1;
    lines.refuseWhenFull = true;
    for (char const* name : {"Ready", "Steady", "Go"}) {
        addSound(lines, name);
    }
    bank.events["speak"] = {{Action::Play, &lines}};
    expect({{"speak +0 speak +0 end +10 speak +0", "Steady 0"}});
}

} // namespace
} // namespace sound2
