/*
 * Builds a RandomContainerNode from the "blend_node" children of an element, pairing each child's
 * node with its probability. The reader recurses through NetworkReader for the children, and a
 * single bad child fails the whole container, freeing the nodes read so far.
 */
#include "anim/reader/RandomContainerNodeReader.h"

#include "anim/RandomContainerNode.h"
#include "anim/reader/NetworkReader.h"
#include "anim/reader/XmlText.h"

namespace anim {
namespace {

constexpr char const* logChannel = "RandomContainerNodeReader";

} // namespace

std::unique_ptr<Node> RandomContainerNodeReader::read(pugi::xml_node element, NetworkReader& reader,
                                                      ReadContext const& context) {
    std::vector<RandomContainerNode::Choice> choices;
    for (pugi::xml_node const child : element.children("blend_node")) {
        std::unique_ptr<Node> node = reader.readNode(child, context);
        if (!node) {
            OVS_LOG_ERROR(logChannel) << "Failed to read child node" << xml::Offset{child};
            return nullptr;
        }
        if (!child.attribute("probability")) {
            OVS_LOG_ERROR(logChannel) << "Child node (id '" << child.attribute("id").value()
                                      << "') has no probability attribute" << xml::Offset{child};
            return nullptr;
        }
        // The probability may be a "#" reference; its value is taken once, here. The attribute's
        // presence was tested above because a missing one would read as 0.
        choices.push_back(
            {std::move(node), reader.parameterReader().readValueFromGlobalParam(child, "probability")});
        // Tested after the insertion, so 128 entries pass and the 129th fails.
        if (choices.size() > maxEntries) {
            OVS_LOG_ERROR(logChannel) << "Too many random container entries in node " << child.offset_debug();
            return nullptr;
        }
    }
    return std::make_unique<RandomContainerNode>(choices);
}

} // namespace anim
