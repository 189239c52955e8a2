#pragma once

#include "sound2/SoundEngine.h"
#include "sound2/core/PlatformDevice.h"
#include "sound2/objects/SoundObject.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tools/builder/sound/SoundBank.h"

#include <gmock/gmock.h>

namespace sound2 {

/// A voice that only notes what it is told, and plays until it is stopped or the test ends its sound.
struct NotingVoice final : SoundInstance {
    using SoundInstance::start;

    void play() override {}
    void pause() override {}
    void release() override { isSoundOver = false; }
    void update() override {
        if (isSoundOver) {
            end(VoiceEnd::Finished);
        }
    }
    void setVolume(float value) override { gain = value; }
    void setPitch(float value) override { pitch = value; }
    void setLowPass(float value) override { lowPass = value; }

    float gain = -1, pitch = -1, lowPass = -1;
    bool isSoundOver = false;
};

struct NotingDevice final : PlatformDevice {
    bool init() override { return true; }
    bool isInitialized() const override { return true; }
    void term() override {}

    SoundInstance* createInstance(SoundData& header, SoundInstanceParams const& params) override {
        auto const idle = std::ranges::find(voices, SoundInstance::State::Stopped, &SoundInstance::state);
        if (idle == voices.end()) {
            return nullptr;
        }
        idle->start(params, header);
        return &*idle;
    }

    std::array<NotingVoice, kMaxVoices> voices;
};

/// The engine over a bank that the test describes, with a clock that the test steers.
class EngineFixture : public testing::Test {
protected:
    using Names = std::vector<std::string>;
    using SoundBank = builder::SoundBank;
    using SoundNode = builder::SoundNode;

    ~EngineFixture() override { SoundEngine::term(); }

    SoundNode& addSound(SoundNode& parent, std::string name) {
        return parent.addSound(std::move(name), beep);
    }

    void write(std::map<std::string, builder::Bytes> const& files) {
        for (auto const& [path, bytes] : files) {
            data.write(path, bytes);
        }
    }

    /// Starts over the files that are there.
    void restart(std::unique_ptr<PlatformDevice> device = std::make_unique<NotingDevice>()) {
        SoundEngine::init(SoundBank::chunksPath, SoundBank::headersPath, SoundBank::projectPath, 0,
                          {std::move(device), [] { return clock; }});
        object = SoundObject::create(math::vZero, math::vZero);
    }

    void start() {
        write(bank.files());
        restart();
        ASSERT_TRUE(SoundEngine::initialized()) << log.text();
    }

    void post(char const* event) {
        object->postEventByName(event);
        SoundEngine::update();
    }

    void pass(uint64_t milliseconds) {
        clock += milliseconds;
        SoundEngine::update();
    }

    /// Oldest first; a paused one is in brackets.
    static Names voices() {
        Names names;
        for (SoundInstance const& voice : SoundEngine::device()->busyVoices) {
            std::string const name = voice.params().name;
            names.push_back(voice.state() == SoundInstance::State::Paused ? "(" + name + ")" : name);
        }
        return names;
    }

    static NotingVoice& newest() {
        return static_cast<NotingVoice&>(*SoundEngine::device()->busyVoices.last());
    }

    /// It starts just below the point where the engine's 32-bit clock wraps.
    static inline uint64_t clock = UINT32_MAX - 150;

    support::LogCapture log;
    support::DataFolder data;
    SoundBank bank;
    uint16_t const beep = bank.addPcm(builder::tone(440, 0.5, 0.01));
    SoundObjectPtr object;
};

} // namespace sound2
