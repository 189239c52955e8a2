/*
 * Turns a mesh image into an asset image. Cameras, lights and effect links go into the image as
 * soon as they are added, while their names wait in multimaps. From these finish builds the
 * finders, and then it makes an asset root that links the mesh and the data.
 */
#include "tools/builder/asset/AssetBuilder.h"

namespace builder {
namespace {

template <class Item>
void linkFinder(Image& image, gfx::tools::NameFinder<Item>*& field, NamedItems<Item> const& items) {
    // A kind of object that the asset lacks gets no finder, and its field stays unlinked.
    if (!items.empty()) {
        image.link(field, addFinder(image, items));
    }
}

} // namespace

AssetBuilder::AssetBuilder(Image& image, std::string const& name) : MeshBuilder(image, name), _image(image) {}

void AssetBuilder::addCamera(std::string const& name, gfx::camera::SceneCamera const& description) {
    _cameras.emplace(name, &MeshBuilder::addCamera(description));
}

void AssetBuilder::addLight(std::string const& name, gfx::light::LightSource const& description) {
    _lights.emplace(name, &MeshBuilder::addLight(description));
}

void AssetBuilder::addVfxLink(std::string const& nodeName, gfx::SceneNode& node,
                              std::string const& emitterName) {
    auto& link = _image.add<asset::VfxLink>();
    _image.link(link.node, node);
    _image.setText(link.emitterName, emitterName);
    _vfxLinks.emplace(nodeName, &link);
}

mesh::Mesh& AssetBuilder::finish() {
    auto& data = _image.add<asset::AssetData>();
    linkFinder(_image, data.cameras, _cameras);
    linkFinder(_image, data.lights, _lights);
    linkFinder(_image, data.vfxLinks, _vfxLinks);

    auto& root = _image.add<asset::AssetRoot>();
    _image.link(root.mesh, MeshBuilder::finish());
    _image.link(root.data, data);
    // The base constructor added the mesh first, so an image that began empty would otherwise keep
    // the mesh as its root.
    _image.setRoot(root);
    return *root.mesh;
}

} // namespace builder
