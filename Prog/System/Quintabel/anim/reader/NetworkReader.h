#pragma once

#include "anim/Network.h"
#include "anim/reader/EventReader.h"
#include "anim/reader/INodeReader.h"
#include "anim/reader/ParameterReader.h"

namespace anim {

/// Builds networks from XML descriptions, which docs/formats.md describes. A load gives a whole network, or
/// logs why not and gives null. One load at a time.
class NetworkReader {
public:
    /// Knows every kind of node.
    NetworkReader();
    ~NetworkReader();

    /// Takes `reader`, unless its type has one already. Types ignore ASCII case.
    bool addReader(std::unique_ptr<INodeReader>&& reader);
    INodeReader* findReader(std::string_view typeName) const;

    std::unique_ptr<Network> load(char const* path, ReadContext const& context);
    std::unique_ptr<Network> loadFromString(char const* text, ReadContext const& context);

    // The rest is for node readers, during a load.

    std::unique_ptr<Node> readNode(pugi::xml_node element, ReadContext const& context);

    /// Reads the "blend_node" in the named child of `parent`.
    std::unique_ptr<Node> readInputBlendNode(pugi::xml_node parent, char const* childName,
                                             ReadContext const& context);

    /// The element that this one stands for; itself without a link, or with one that leads nowhere.
    pugi::xml_node resolveLink(pugi::xml_node element) const;

    /// To be told of the states, transitions and events that are made, and of each state's groups. False,
    /// with an error, when a description asks for more than any use needs: links and groups let a short one
    /// ask for millions.
    bool allowParts(uint64_t count);

    ParameterReader const& parameterReader() const;
    GlobalParameterHolder& globalParameters() const { return parameterReader().parameters(); }
    EventReader& events();

private:
    struct Load;

    std::unique_ptr<Network> _readNetwork(pugi::xml_document const& document, ReadContext const& context);
    std::unique_ptr<Node> _readWith(INodeReader& reader, pugi::xml_node element, ReadContext const& context);

    std::vector<std::unique_ptr<INodeReader>> _readers;
    /// Null between loads.
    std::unique_ptr<Load> _load;
};

} // namespace anim
