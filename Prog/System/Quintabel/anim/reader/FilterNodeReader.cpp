/*
 * Builds a node that passes its input through a mask of channels. The names listed in the element
 * are looked up in the clip set, translated to the target's channel order and set in the mask;
 * then the child under "input1" is read through the NetworkReader and joined with it. A missing
 * list or an unreadable input fails the whole node, while a name that can't be found is just left
 * out of the mask.
 */
#include "anim/reader/FilterNodeReader.h"

#include "anim/FilterNode.h"
#include "anim/NodeMapping.h"
#include "anim/reader/NetworkReader.h"
#include "anim/reader/XmlText.h"

#include <algorithm>
#include <optional>

namespace anim {
namespace {

constexpr char const* logChannel = "FilterNodeReader";

// A clip set may come without a table of names, which counts as not having the name.
int32_t indexIn(NameTable const* names, std::string_view name) {
    return names ? names->indexOf(name) : NameTable::notFound;
}

/// The bit of a bone or extra channel of the clip set; nothing when the target doesn't have it.
std::optional<uint32_t> findChannel(std::string_view name, ReadContext const& context) {
    // A bone wins over an extra channel of the same name.
    int32_t const bone = indexIn(context.clipSet.boneNames, name);
    bool const isBone = bone != NameTable::notFound;
    int32_t const source = isBone ? bone : indexIn(context.clipSet.extraNames, name);
    if (source == NameTable::notFound) {
        return {};
    }
    NodeMapping const* const mapping = context.nodeMapping;
    if (!mapping) {
        // Without a mapping, the target has the clip set's order, bones first: with a boneCount of
        // 60, extra channel 3 gets bit 63.
        return (isBone ? 0 : context.boneCount) + static_cast<uint32_t>(source);
    }
    std::span<int32_t> const sources = isBone ? mapping->boneSources() : mapping->extraSources();
    auto const found = std::ranges::find(sources, source);
    if (found == sources.end()) {
        OVS_LOG_WARNING(logChannel) << "There is no " << (isBone ? "bone" : "custom channel") << " named "
                                    << name << " in given node mapping";
        return {};
    }
    // The bit counts from the start of the mapping's whole index array, not from the start of the
    // span that was searched.
    return static_cast<uint32_t>(&*found - mapping->indices);
}

std::unique_ptr<FilterData> readMask(pugi::xml_node list, bool keepsListed, ReadContext const& context) {
    auto filter = std::make_unique<FilterData>(context.boneCount + context.customChannelCount);
    // Channels that aren't listed get the opposite of the listed ones, so an empty include list
    // keeps nothing and an empty exclude list keeps everything.
    filter->mask.setAll(!keepsListed);
    for (std::string_view const name : xml::splitWords(list.child_value())) {
        if (std::optional<uint32_t> const channel = findChannel(name, context)) {
            filter->mask.set(*channel, keepsListed);
        }
    }
    return filter;
}

} // namespace

std::unique_ptr<Node> FilterNodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                             ReadContext const& context) {
    // One list is used: "filterout" if present, else "exclude", else "include".
    pugi::xml_node const dropped = element.child(element.child("filterout") ? "filterout" : "exclude");
    pugi::xml_node const list = dropped ? dropped : element.child("include");
    if (!list) {
        OVS_LOG_ERROR(logChannel) << "failed to find filterout/include/exclude child nodes under filter node"
                                  << xml::Offset{element};
        return nullptr;
    }
    std::unique_ptr<FilterData> filter = readMask(list, !dropped, context);
    std::unique_ptr<Node> input = reader.readInputBlendNode(element, "input1", context);
    if (!input) {
        OVS_LOG_ERROR(logChannel) << "failed to find child blend node under filter node"
                                  << xml::Offset{element};
        return nullptr;
    }
    return std::make_unique<FilterNode>(std::move(input), std::move(filter));
}

} // namespace anim
