/*
 * Puts an asset together node by node. The asset builder and the animation builder fill one image,
 * and a bone goes to both under one name, while pieces and lights go to the asset alone. write()
 * comes last: it finishes the asset first and hands the result to the animation.
 */
#include "samples/builders/Model.h"

#include "tools/builder/DataFile.h"

namespace samples {

using gfx::light::LightSource;

gfx::SceneNode& Model::addBone(std::string const& name, gfx::SceneNode& parent, math::Vector3 const& place) {
    gfx::SceneNode& node = _asset.addNode(name, parent, math::translationMatrix(place));
    _animation.addBone(name, node);
    return node;
}

void Model::addPiece(gfx::SceneNode& parent, math::Vector3 const& place, builder::Triangles const& shape,
                     builder::MeshMaterial const& material) {
    // Counts from 1, so the node and the mesh of a piece share a name that no other piece has.
    std::string const name = "piece" + std::to_string(++_pieceCount);
    _asset.addSubMesh(name, _asset.addNode(name, parent, math::translationMatrix(place)), shape, material);
}

void Model::addAmbientLight(gfx::Color const& color) {
    _asset.addLight("ambient", {LightSource::Ambient, root(), color});
}

void Model::addSunlight(math::Vector3 const& from, gfx::Color const& color) {
    gfx::SceneNode& node = _asset.addNode("sun", root(), looking(from, math::vZero));
    _asset.addLight("sun", {LightSource::Directional, node, color});
}

void Model::write(Folders const& folders, anim::Node& network) {
    _animation.finish(network, _asset.finish());
    std::string const path = "assets/" + _name;
    folders.write(path, builder::dataFile(path, _image));
}

math::Matrix43 looking(math::Vector3 const& eye, math::Vector3 const& target) {
    math::Matrix43 view;
    math::lookAt(view, eye, target, math::vUnitY);
    // A view matrix takes the world into the eye's space; placing a node there needs the reverse.
    return math::inverse(view);
}

} // namespace samples
