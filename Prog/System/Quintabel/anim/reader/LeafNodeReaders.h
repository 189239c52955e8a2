/*
 * Declares the readers for elements that play a clip, show a single frame of one, or carry just an
 * id. NetworkReader registers them in its constructor and picks one by comparing typeName with the
 * element's "type", ignoring case.
 */
#pragma once

#include "anim/reader/INodeReader.h"

// The readers of the nodes that have no children.
namespace anim {

// Accepts a missing clip if the source is marked optional.
class AnimationNodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "Animation"; }
};

// Needs a FrameTime and an existing clip.
class SingleFrameNodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "SingleFrame"; }
};

class NullNodeReader final : public INodeReader {
public:
    std::unique_ptr<Node> read(pugi::xml_node element, NetworkReader& reader,
                               ReadContext const& context) override;
    char const* typeName() const override { return "null"; }
};

} // namespace anim
