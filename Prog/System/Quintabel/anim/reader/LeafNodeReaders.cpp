/*
 * Turns elements without child nodes into nodes that play a clip, hold one frame of a clip, or
 * stand for nothing but an id. The clip readers take a name from the "source" child and look it up
 * in the context's clip set. The animation reader then applies the playback parameters and
 * attaches the events in scope, in that order, because event times depend on the range that the
 * parameters set. Failures are logged and give null.
 */
#include "anim/reader/LeafNodeReaders.h"

#include "anim/AnimationNode.h"
#include "anim/Clip.h"
#include "anim/NullNode.h"
#include "anim/SingleFrameNode.h"
#include "anim/reader/NetworkReader.h"
#include "anim/reader/XmlText.h"

#include <cmath>

namespace anim {
namespace {

using xml::Offset;

constexpr char const* animationLogModule = "AnimationNodeReader";
constexpr char const* singleFrameLogModule = "SingleFrameNodeReader";

enum class EmptyName { Allowed, Refused };

/// The name in the element's "source"; null, with an error, when there is none.
char const* readClipName(pugi::xml_node element, EmptyName emptyName, char const* logChannel) {
    // pugixml gives an empty attribute for an empty node, so the name can be fetched before the
    // source is checked.
    pugi::xml_node const source = element.child("source");
    pugi::xml_attribute const name = source.attribute("name");
    if (!source) {
        OVS_LOG_ERROR(logChannel) << "failed to source child in animation node" << Offset{element};
        return nullptr;
    }
    if (!name || (emptyName == EmptyName::Refused && *name.value() == '\0')) {
        OVS_LOG_ERROR(logChannel) << "failed to name attribute in source node" << Offset{source};
        return nullptr;
    }
    return name.value();
}

void logMissingClip(char const* logChannel, char const* name) {
    OVS_LOG_ERROR(logChannel) << "failed to find animation " << name << " in clipSet";
}

/// Sets a node that plays its whole clip once to what the element's parameters say.
void readPlayback(AnimationNode& node, pugi::xml_node element, ParameterReader const& parameters) {
    Accessor<float> duration;
    bool const hasRate = parameters.readFloat(element, "Rate", node.rate);
    // The duration goes to a local accessor, as the node itself has just a rate.
    bool const hasDuration = parameters.readFloat(element, "Duration", duration);
    parameters.readFloat(element, "StartRange", node.rangeStart);
    parameters.readFloat(element, "EndRange", node.rangeEnd);
    if (hasRate && hasDuration) {
        OVS_LOG_ERROR(animationLogModule)
            << "attributes Rate and Duration can't be used both" << Offset{element};
    } else if (hasDuration) {
        // The range has to be read by now, since the rate follows from it: a range of length 3
        // with a Duration of 2 plays at 1.5. A zero duration would give infinity or NaN, and the
        // rate falls back to 1.
        float const rate = node.range().length() / duration.get();
        node.rate = std::isfinite(rate) ? rate : 1;
    }
    parameters.readEnum(element, "Playback", node.flags, {{"backward", PlayBackward}, {"loop", PlayLooping}});
    // The reset comes last, when range, rate and flags are all in place.
    node.reset();
}

} // namespace

std::unique_ptr<Node> AnimationNodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                                ReadContext const& context) {
    char const* const name = readClipName(element, EmptyName::Allowed, animationLogModule);
    if (!name) {
        return nullptr;
    }
    Clip const* const clip = context.clipSet.findClip(name);
    // A clip marked optional may be missing: the node is then made with a null clip, and gets
    // neither parameters nor events.
    if (!clip && !element.child("source").attribute("optional").as_bool()) {
        logMissingClip(animationLogModule, name);
        return nullptr;
    }
    auto node = std::make_unique<AnimationNode>(clip, context.nodeMapping);
    if (clip) {
        readPlayback(*node, element, reader.parameterReader());
        // Besides the events for its kind, a node playing "walk" takes those named "walk_auto".
        // The temporary string lives until the call returns.
        size_t const eventCount = reader.events().attachEvents("animation", *node, node->range(),
                                                               (std::string(name) + "_auto").c_str());
        // The events count towards the limit of the whole description; past it, the finished node
        // is thrown away.
        if (!reader.allowParts(eventCount)) {
            return nullptr;
        }
    }
    return node;
}

std::unique_ptr<Node> SingleFrameNodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                                  ReadContext const& context) {
    Accessor<float> frameTime;
    // FrameTime has no default, so the node is refused without it. The accessor itself is handed
    // to the node, not a value taken from it now.
    if (!reader.parameterReader().readFloat(element, "FrameTime", frameTime)) {
        xml::logUnreadableParameter(singleFrameLogModule, "FrameTime", element);
        return nullptr;
    }
    char const* const name = readClipName(element, EmptyName::Refused, singleFrameLogModule);
    if (!name) {
        return nullptr;
    }
    Clip const* const clip = context.clipSet.findClip(name);
    if (!clip) {
        // Log filters know the module by this spelling.
        logMissingClip("SingelFrameNodeReader", name);
        return nullptr;
    }
    return std::make_unique<SingleFrameNode>(clip, context.nodeMapping, frameTime);
}

std::unique_ptr<Node> NullNodeReader::read(pugi::xml_node element, NetworkReader&, ReadContext const&) {
    // A missing attribute reads as an empty text in pugixml, so one test covers both cases.
    char const* const id = element.attribute("id").value();
    if (*id == '\0') {
        OVS_LOG_ERROR("NullNodeReader")
            << "Unable to find 'id' attribute! Offset: " << element.offset_debug();
        return nullptr;
    }
    return std::make_unique<NullNode>(id);
}

} // namespace anim
