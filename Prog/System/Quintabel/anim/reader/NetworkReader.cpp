/*
 * Reads an XML description into a network by handing each "blend_node" to the reader registered
 * for its type. Those readers call back into readNode for their children, so the tree is built by
 * recursion, with events, parameters, ids and limits shared through a Load that exists for the
 * length of one load. Links are resolved before a reader is chosen, and one element may thus be
 * read several times. State machines are noted as they are finished and registered with the
 * network at the end.
 */
#include "anim/reader/NetworkReader.h"

#include "anim/reader/BlendNodeReaders.h"
#include "anim/reader/DescriptionText.h"
#include "anim/reader/FilterNodeReader.h"
#include "anim/reader/LeafNodeReaders.h"
#include "anim/reader/RandomContainerNodeReader.h"
#include "anim/reader/StateMachineNodeReader.h"
#include "anim/reader/XmlText.h"
#include "str/CString.h"

#include <algorithm>

namespace anim {
namespace {

using xml::Offset;
using xml::readerLogModule;

/// As many as it takes to join 512 states with each other.
constexpr uint64_t maxParts = 512 * 512;

/// Only the start of a long id counts.
std::string_view idIn(pugi::xml_attribute attribute) {
    // Ids and links are both cut here, so they still match; two ids that agree in their first 31
    // characters count as the same.
    constexpr size_t maxIdLength = 31;
    return std::string_view(attribute.value()).substr(0, maxIdLength);
}

/// Of several elements with one id, the last wins.
std::map<std::string_view, pugi::xml_node> collectIds(pugi::xml_node root) {
    std::map<std::string_view, pugi::xml_node> ids;
    // The predicate answers false throughout, which makes find_node visit the whole tree instead
    // of stopping at a match.
    root.find_node([&](pugi::xml_node node) {
        if (node.name() == std::string_view("blend_node") && node.attribute("id")) {
            ids[idIn(node.attribute("id"))] = node;
        }
        return false;
    });
    return ids;
}

} // namespace

struct NetworkReader::Load {
    explicit Load(pugi::xml_node root) : ids(collectIds(root)), parameters(root) {}

    // The keys are views of the document's text, so the document must outlive the Load.
    std::map<std::string_view, pugi::xml_node> ids;
    ParameterReader parameters;
    EventReader events;
    /// The node elements that are being read, outermost first.
    std::vector<pugi::xml_node> enclosing;
    /// Links can make a short text stand for any number of nodes, so it gets no more than an image does.
    uint32_t nodesLeft = Node::maxTreeSize;
    // Counted down by allowParts, apart from the nodes.
    uint64_t partsLeft = maxParts;
    /// In the order in which they were finished.
    std::vector<StateMachineNode*> stateMachines;
};

NetworkReader::NetworkReader() {
    addReader(std::make_unique<AnimationNodeReader>());
    addReader(std::make_unique<Blend2NodeReader>());
    addReader(std::make_unique<Blend2MatchEventsNodeReader>());
    addReader(std::make_unique<FilterNodeReader>());
    addReader(std::make_unique<SingleFrameNodeReader>());
    addReader(std::make_unique<StateMachineNodeReader>());
    addReader(std::make_unique<NullNodeReader>());
    addReader(std::make_unique<RandomContainerNodeReader>());
}

// Defined here because Load is incomplete in the header, and its unique_ptr needs the full type to
// destroy it.
NetworkReader::~NetworkReader() = default;

// When the type is taken, nothing is moved out of the argument, and the caller still owns the
// reader.
bool NetworkReader::addReader(std::unique_ptr<INodeReader>&& reader) {
    if (findReader(reader->typeName())) {
        return false;
    }
    _readers.push_back(std::move(reader));
    return true;
}

INodeReader* NetworkReader::findReader(std::string_view typeName) const {
    for (auto const& reader : _readers) {
        if (str::equalsI(reader->typeName(), typeName)) {
            return reader.get();
        }
    }
    return nullptr;
}

std::unique_ptr<Network> NetworkReader::load(char const* path, ReadContext const& context) {
    // The document is declared here so that it outlives the Load, whose ids, events and elements
    // refer to its text.
    pugi::xml_document document;
    return xml::loadFile(document, path) ? _readNetwork(document, context) : nullptr;
}

std::unique_ptr<Network> NetworkReader::loadFromString(char const* text, ReadContext const& context) {
    pugi::xml_document document;
    return xml::loadString(document, text) ? _readNetwork(document, context) : nullptr;
}

std::unique_ptr<Node> NetworkReader::readNode(pugi::xml_node element, ReadContext const& context) {
    // From here on the linked element replaces this one: its type and its events count, not those
    // of the element with the link. One step is taken, so a link on the element found isn't
    // followed.
    element = resolveLink(element);
    pugi::xml_attribute const type = element.attribute("type");
    if (!type) {
        OVS_LOG_ERROR(readerLogModule) << "no type in node" << Offset{element};
        return nullptr;
    }
    INodeReader* const reader = findReader(type.value());
    if (!reader) {
        OVS_LOG_ERROR(readerLogModule) << "failed to find reader for node type " << type.value();
        return nullptr;
    }

    // Remembered so that a failure can take back the machines noted below this node, whose
    // pointers would otherwise dangle.
    size_t const earlierMachines = _load->stateMachines.size();
    std::unique_ptr<Node> node = _readWith(*reader, element, context);
    if (!node) {
        OVS_LOG_ERROR(readerLogModule) << "failed to read root node";
        // Any machines inside it have been destroyed.
        _load->stateMachines.resize(earlierMachines);
    } else if (auto* const machine = dynamic_cast<StateMachineNode*>(node.get())) {
        // Children are read before their parent is finished, so a machine inside another is noted
        // first.
        _load->stateMachines.push_back(machine);
    }
    return node;
}

std::unique_ptr<Node> NetworkReader::readInputBlendNode(pugi::xml_node parent, char const* childName,
                                                        ReadContext const& context) {
    constexpr char const* logChannel = "readInputBlendNode";
    pugi::xml_node const input = parent.child(childName);
    if (!input) {
        OVS_LOG_ERROR(logChannel) << "failed to find child node named " << childName << " under parent"
                                  << Offset{parent};
        return nullptr;
    }
    if (!input.child("blend_node")) {
        OVS_LOG_ERROR(logChannel) << "failed to blend_node child in node" << Offset{input};
        return nullptr;
    }
    return readNode(input.child("blend_node"), context);
}

pugi::xml_node NetworkReader::resolveLink(pugi::xml_node element) const {
    pugi::xml_attribute const link = element.attribute("link");
    if (!link) {
        return element;
    }
    auto const found = _load->ids.find(idIn(link));
    if (found == _load->ids.end()) {
        OVS_LOG_WARNING(readerLogModule) << "Node with ID " << idIn(link) << " not found";
        // The element is then read as if it had no link, and fails later if it has no type of its
        // own.
        return element;
    }
    return found->second;
}

bool NetworkReader::allowParts(uint64_t count) {
    // Compared before subtracting, as the unsigned count would wrap round. With 10 left, a request
    // for 12 is refused and the 10 remain.
    if (count > _load->partsLeft) {
        OVS_LOG_ERROR(readerLogModule)
            << "too many states, groups, transitions and events in one description";
        return false;
    }
    _load->partsLeft -= count;
    return true;
}

// Needs a load in progress, as do events, resolveLink and allowParts: they use _load without a
// check.
ParameterReader const& NetworkReader::parameterReader() const {
    return _load->parameters;
}

EventReader& NetworkReader::events() {
    return _load->events;
}

std::unique_ptr<Network> NetworkReader::_readNetwork(pugi::xml_document const& document,
                                                     ReadContext const& context) {
    pugi::xml_node const root = document.child("anim_network");
    if (!root) {
        OVS_LOG_ERROR(readerLogModule) << "failed to find root in blend tree";
        return nullptr;
    }
    if (!root.child("blend_node")) {
        OVS_LOG_ERROR(readerLogModule) << "failed to find blend_node in root" << Offset{root};
        return nullptr;
    }

    _load = std::make_unique<Load>(root);
    std::unique_ptr<Node> node = readNode(root.child("blend_node"), context);
    // Taken out before the result is looked at, so that _load is null again after a failure as
    // well, and the load's state goes when this function returns.
    std::unique_ptr<Load> const load = std::move(_load);
    if (!node) {
        return nullptr;
    }
    load->parameters.parameters().shrinkToFit();
    auto network = std::make_unique<Network>(std::move(node), load->parameters.releaseParameters());
    // The machines belong to the tree that the network has taken over; moving it left them where
    // they were.
    for (StateMachineNode* const machine : load->stateMachines) {
        network->addStateMachine(*machine);
    }
    return network;
}

std::unique_ptr<Node> NetworkReader::_readWith(INodeReader& reader, pugi::xml_node element,
                                               ReadContext const& context) {
    // A link may lead to an element around it.
    std::vector<pugi::xml_node>& enclosing = _load->enclosing;
    // Refuses a node that is too deep, lies inside itself or exceeds the budget. Without the
    // second test, a link to an enclosing element would recurse until another limit stopped it.
    // The same element may still be read again beside itself. The reason isn't logged here;
    // readNode reports the failure.
    if (enclosing.size() == Node::maxDepth || std::ranges::count(enclosing, element) != 0 ||
        _load->nodesLeft == 0) {
        return nullptr;
    }
    // Spent before reading, so nodes that fail count too.
    --_load->nodesLeft;
    // The scope notes the stack's size before the element's events are pushed. They are then
    // visible to the node and whatever is read below it, and are popped on return with anything
    // the reader left there.
    EventReader::Scope const scope(events());
    events().pushElementEvents(element, parameterReader());
    // Pushed for the length of the read, so that reads nested in it can see this element around
    // them.
    enclosing.push_back(element);
    std::unique_ptr<Node> node = reader.read(element, *this, context);
    enclosing.pop_back();
    return node;
}

} // namespace anim
