#pragma once

#include "sound2/data/SoundData.h"
#include "sound2/data/SoundProject.h"
#include "tools/builder/Image.h"
#include "tools/builder/sound/Samples.h"

#include <list>
#include <map>

namespace builder {

/// A node of a sound project. Its `add` functions give it children.
struct SoundNode {
    enum Kind { Mixer, Blend, Sequence, Random, Sound };

    static constexpr int forever = -1;

    struct Curve {
        sound2::Property property;
        std::string parameter;
        std::vector<sound2::CurveSegment> points;
    };

    SoundNode(Kind kind, std::string name) : kind(kind), name(std::move(name)) {}

    SoundNode& add(Kind childKind, std::string childName) {
        return children.emplace_back(childKind, childName);
    }

    /// `sound` is what the bank gave for the samples.
    SoundNode& addSound(std::string childName, uint16_t sound, int passCount = 1);

    Kind kind;
    std::string name;
    sound2::Properties defaults{};
    std::vector<Curve> curves;

    uint16_t maxInstances = 0; ///< 0 for no limit
    bool refuseWhenFull = false;

    // For sounds.
    uint16_t headerIndex = 0;
    int passes = 1;

    // For sequences and random containers.
    bool shuffle = false;
    uint16_t avoidCount = 0;
    bool pingPong = false;
    bool continuous = false;

    std::list<SoundNode> children;
};

struct SoundAction {
    sound2::Action::Kind kind;

    /// Null for all nodes. For the "except" kinds, the node that is spared.
    SoundNode const* target = nullptr;

    float value = 0; ///< decibels, cents, low-pass units, or a mask of effect slots
    uint16_t delayMs = 0;
    uint16_t fadeMs = 0;

    /// The shape, and any of Action's global, absolute and modifier bits.
    uint8_t flags = sound2::ShapeLinear;

    /// Aims at the bank's one bus instead of a node, and is global.
    bool onBus = false;
};

/// The three files of a game's sound.
///
///     builder::SoundBank bank;
///     auto& hit = bank.root.addSound("Hit", bank.addOgg(builder::encodeOgg(samples), samples));
///     hit.defaults[sound2::Volume] = -3;
///     bank.events["hit"] = {{Action::Play, &hit}};
///     for (auto const& [path, bytes] : bank.files()) { ... }
class SoundBank {
public:
    static constexpr char const* chunksPath = "sound2/soundchunks.raw";
    static constexpr char const* headersPath = "sound2/sound_headers.datacompile";
    static constexpr char const* projectPath = "sound2/soundProject.datacompile";

    struct Parameter {
        float value, minValue, maxValue;
    };

    SoundBank();

    /// These give the sound's index. `format` supplies the Ogg stream's channels and rate.
    uint16_t addPcm(Samples const& samples);
    uint16_t addOgg(Bytes const& stream, Samples const& format);

    /// By their paths. `adjust` may change or add to the project before it is written.
    std::map<std::string, Bytes> files(std::function<void(Image&, sound2::SoundProject&)> const& adjust = {});

    SoundNode root{SoundNode::Mixer, "Root"};
    std::map<std::string, Parameter> parameters;

    /// Names are in small letters.
    std::map<std::string, std::vector<SoundAction>> events;

private:
    uint16_t _addSound(sound2::SoundData& sound, std::span<std::byte const> bytes, Samples const& format);

    Bytes _chunks;
    Image _headersImage;
    sound2::SoundHeaders& _headers;
    std::vector<sound2::SoundData*> _sounds;
};

} // namespace builder
