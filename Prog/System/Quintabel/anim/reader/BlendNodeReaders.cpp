/*
 * Builds two-input blend nodes from XML elements. Both readers first take the weight and mode
 * through readSettings, then the inputs through readInputs, and give up with null at the first
 * part that can't be read. The event-matching reader also needs an event name and, through
 * asAnimation, inputs that are animation nodes.
 */
#include "anim/reader/BlendNodeReaders.h"

#include "anim/Blend2MatchEventsNode.h"
#include "anim/Blend2Node.h"
#include "anim/reader/NetworkReader.h"
#include "anim/reader/XmlText.h"
#include "str/CString.h"

namespace anim {
namespace {

using xml::Offset;

constexpr char const* matchLogModule = "Blend2MatchEventsNodeReader";

struct BlendSettings {
    Accessor<float> weight;
    BlendMode mode = BlendMode::BLEND;
};

// An empty result means that the element can't be used. A missing mode only warns and falls back
// to BLEND, but a mode that is present and unknown is an error: "add" gives ADD, while "mix" gives
// nothing.
std::optional<BlendSettings> readSettings(pugi::xml_node element, ParameterReader const& parameters,
                                          char const* logChannel, char const* noModeWarning) {
    Accessor<float> weight;
    if (!parameters.readFloat(element, "BlendWeight", weight)) {
        xml::logUnreadableParameter(logChannel, "BlendWeight", element);
        return {};
    }
    Accessor<str::Prop> modeName;
    if (!parameters.readString(element, "BlendMode", modeName)) {
        OVS_LOG_WARNING(logChannel) << noModeWarning << Offset{element};
        return BlendSettings{weight};
    }
    constexpr std::pair<std::string_view, BlendMode> modes[] = {
        {"BLEND", BlendMode::BLEND}, {"ADD", BlendMode::ADD}, {"SUBTRACT", BlendMode::SUBTRACT}};
    for (auto const& [name, mode] : modes) {
        if (str::equalsI(modeName.get().view(), name)) {
            return BlendSettings{weight, mode};
        }
    }
    OVS_LOG_ERROR(logChannel) << "Unrecognized value for BlendMode param" << Offset{element};
    return {};
}

/// The second is null when either could not be read.
std::pair<std::unique_ptr<Node>, std::unique_ptr<Node>>
readInputs(pugi::xml_node element, NetworkReader& reader, ReadContext const& context) {
    auto first = reader.readInputBlendNode(element, "input1", context);
    // The second input isn't read after the first fails, so callers need to test only the second.
    auto second = first ? reader.readInputBlendNode(element, "input2", context) : nullptr;
    return {std::move(first), std::move(second)};
}

/// Unlike the choice of a reader, this minds the case of the type.
std::unique_ptr<AnimationNode> asAnimation(std::unique_ptr<Node> node, pugi::xml_node input,
                                           NetworkReader const& reader) {
    // The type is checked in the XML, after following a link, because the cast below doesn't
    // verify it. An input of type "Animation" may have been read successfully and is still refused
    // here; the node is then freed with the parameter.
    if (reader.resolveLink(input.child("blend_node")).attribute("type").value() !=
        std::string_view("animation")) {
        OVS_LOG_ERROR(matchLogModule)
            << "Type mismatch for blend node " << input.name() << " (should be animation) under parent node";
        return nullptr;
    }
    return std::unique_ptr<AnimationNode>(static_cast<AnimationNode*>(node.release()));
}

} // namespace

std::unique_ptr<Node> Blend2NodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                             ReadContext const& context) {
    auto const settings = readSettings(element, reader.parameterReader(), "Blend2NodeReader",
                                       "No BlendMode parameter specified, assuming BLEND");
    if (!settings) {
        return nullptr;
    }
    auto [input1, input2] = readInputs(element, reader, context);
    if (!input2) {
        return nullptr;
    }
    // The weight is passed on as an accessor, while the mode was settled during reading.
    return std::make_unique<Blend2Node>(std::move(input1), std::move(input2), settings->weight,
                                        settings->mode);
}

std::unique_ptr<Node> Blend2MatchEventsNodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                                        ReadContext const& context) {
    auto const settings = readSettings(
        element, reader.parameterReader(), matchLogModule,
        "Failed to read parameter node with name BlendMode under parent node, assuming BLEND mode");
    if (!settings) {
        return nullptr;
    }
    Accessor<str::Prop> eventName;
    // Read before the inputs, so that an unreadable name fails without building any nodes.
    if (!reader.parameterReader().readString(element, "EventName", eventName)) {
        xml::logUnreadableParameter(matchLogModule, "EventName", element);
        return nullptr;
    }
    auto [input1, input2] = readInputs(element, reader, context);
    // Each step depends on the one before, so a non-null second means that both inputs were read
    // and are animations.
    auto first = input2 ? asAnimation(std::move(input1), element.child("input1"), reader) : nullptr;
    auto second = first ? asAnimation(std::move(input2), element.child("input2"), reader) : nullptr;
    if (!second) {
        return nullptr;
    }
    return std::make_unique<Blend2MatchEventsNode>(std::move(first), std::move(second), settings->weight,
                                                   eventName.get().view(), settings->mode);
}

} // namespace anim
