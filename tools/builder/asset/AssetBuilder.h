#pragma once

#include "asset/AssetData.h"
#include "tools/builder/gfx/MeshBuilder.h"

namespace builder {

/// Makes an empty image an asset: a mesh with its cameras, lights and effect links.
///
///     builder::Image image;
///     builder::AssetBuilder mage(image, "mage");
///     auto& hand = mage.addNode("hand", mage.root());
///     mage.addSubMesh("glove", hand, builder::box(1, 1, 1));
///     mage.addVfxLink("hand", hand, "sparks");
///     mesh::Mesh& mesh = mage.finish();              // an AnimationBuilder takes it from here
///     builder::writeFile(path, builder::dataFile("assets/mage", image));
class AssetBuilder : public MeshBuilder {
public:
    AssetBuilder(Image& image, std::string const& name);

    void addCamera(std::string const& name, gfx::camera::SceneCamera const& description);
    void addLight(std::string const& name, gfx::light::LightSource const& description);
    void addVfxLink(std::string const& nodeName, gfx::SceneNode& node, std::string const& emitterName);

    /// Once, after all the rest.
    mesh::Mesh& finish();

private:
    Image& _image;
    NamedItems<gfx::camera::SceneCamera> _cameras;
    NamedItems<gfx::light::LightSource> _lights;
    NamedItems<asset::VfxLink> _vfxLinks;
};

} // namespace builder
