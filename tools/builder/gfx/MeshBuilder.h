#pragma once

#include "gfx/camera/SceneCamera.h"
#include "gfx/geo/Geometry.h"
#include "gfx/light/LightSource.h"
#include "mesh/Mesh.h"
#include "tools/builder/gfx/Finder.h"
#include "tools/builder/gfx/Shapes.h"

namespace builder {

/// A material of the mesh shader.
struct MeshMaterial {
    gfx::Color color = {1, 1, 1, 1};
    /// Such as "Textures/skin.tex"; empty for none.
    std::string texturePath = {};
    /// Blended by its alpha, after all that is opaque, and without writing depth.
    bool isTransparent = false;
};

/// Adds a mesh to an image, with the cameras and lights that hang on its nodes.
///
///     builder::Image image;
///     builder::MeshBuilder mage(image, "mage");     // the image's root, unless something was added before
///     auto& hand = mage.addNode("hand", mage.root(), math::translationMatrix({1, 0, 0}));
///     mage.addSubMesh("glove", hand, builder::box(1, 1, 1), {.texturePath = "Textures/skin.tex"});
///     mage.finish();
class MeshBuilder {
public:
    /// One render item of a submesh.
    struct Part {
        gfx::SceneNode& node;
        gfx::geo::Geometry& geometry;
        gfx::Material& material;
    };

    MeshBuilder(Image& image, std::string const& name);

    /// Named "root".
    gfx::SceneNode& root() const { return *_mesh.root; }
    gfx::SceneNode& addNode(std::string const& name, gfx::SceneNode& parent,
                            math::Matrix43 const& local = math::mIdentity);

    gfx::geo::Geometry& addGeometry(Triangles const& triangles);
    gfx::Material& addMaterial(MeshMaterial const& description);
    /// Where a parameter of the mesh shader lies in such a material's block.
    uint32_t parameterOffset(char const* name) const;

    void addSubMesh(std::string const& name, std::vector<Part> parts);
    /// With one part, whose geometry and material are its own. Gives that material.
    gfx::Material& addSubMesh(std::string const& name, gfx::SceneNode& node, Triangles const& triangles,
                              MeshMaterial const& material = {});

    /// The mesh doesn't list these: put them into finders, with `addFinder`.
    gfx::light::LightSource& addLight(gfx::light::LightSource const& description);
    gfx::camera::SceneCamera& addCamera(gfx::camera::SceneCamera const& description);

    /// Links the submeshes and the finders. Once, after all the rest.
    mesh::Mesh& finish();

private:
    struct PendingSubMesh {
        std::string name;
        std::vector<Part> parts;
    };

    gfx::SceneNode& _addNode(std::string const& name, math::Matrix43 const& local);
    void _fill(mesh::SubMesh& subMesh, PendingSubMesh const& pending);

    Image& _image;
    mesh::Mesh& _mesh;
    gfx::Shader _shader;
    NamedItems<gfx::SceneNode> _nodes;
    std::vector<PendingSubMesh> _subMeshes;
};

} // namespace builder
