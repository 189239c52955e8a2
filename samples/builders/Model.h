#pragma once

#include "samples/builders/Builder.h"
#include "tools/builder/anim/AnimationBuilder.h"
#include "tools/builder/asset/AssetBuilder.h"

namespace samples {

/// An animated asset that is put together from rigid pieces.
class Model {
public:
    explicit Model(std::string name) : _name(std::move(name)), _asset(_image, _name), _animation(_image) {}

    builder::AssetBuilder& asset() { return _asset; }
    builder::AnimationBuilder& animation() { return _animation; }
    gfx::SceneNode& root() { return _asset.root(); }

    /// A node that clips can move. All of them come before the first clip.
    gfx::SceneNode& addBone(std::string const& name, gfx::SceneNode& parent, math::Vector3 const& place);
    void addPiece(gfx::SceneNode& parent, math::Vector3 const& place, builder::Triangles const& shape,
                  builder::MeshMaterial const& material);

    void addAmbientLight(gfx::Color const& color);
    /// Shines from that place towards the origin.
    void addSunlight(math::Vector3 const& from, gfx::Color const& color);

    /// Writes "assets/<name>", which plays `network`.
    void write(Folders const& folders, anim::Node& network);

private:
    std::string const _name;
    builder::Image _image;
    builder::AssetBuilder _asset;
    builder::AnimationBuilder _animation;
    int _pieceCount = 0;
};

/// The place of a node at `eye` whose -Z axis points at `target`.
math::Matrix43 looking(math::Vector3 const& eye, math::Vector3 const& target);

} // namespace samples
