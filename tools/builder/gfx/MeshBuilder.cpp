/*
 * Builds a mesh with its nodes, geometries, materials and submeshes inside an image. The
 * constructor adds the mesh and its root node, and nodes, geometries and materials then go
 * straight into the image. Submeshes wait in a list, since their array is made in one go when
 * their number is known. That happens in finish, which also builds the finders by name, so a node
 * or submesh added later would be missing from them.
 */
#include "tools/builder/gfx/MeshBuilder.h"

#include "gfx/BuiltinShaders.h"

namespace builder {
namespace {

gfx::ShaderSource meshShaderSource() {
    std::vector<gfx::ShaderSource> const shaders = gfx::builtinShaders();
    // Returned as a copy, since the list ends with this function.
    return *std::ranges::find(shaders, gfx::meshShaderName, &gfx::ShaderSource::name);
}

math::AABB boundsOf(std::vector<MeshVertex> const& vertices) {
    // Starts inside out, so that the first vertex replaces both limits. Without vertices the box
    // stays that way, with its minimum above its maximum.
    math::Vector3 const farthest(math::infinity, math::infinity, math::infinity);
    math::AABB bounds{farthest, -farthest};
    for (MeshVertex const& vertex : vertices) {
        math::Vector3 const position(vertex.position[0], vertex.position[1], vertex.position[2]);
        bounds = {math::minLanes(bounds.min, position), math::maxLanes(bounds.max, position)};
    }
    return bounds;
}

} // namespace

MeshBuilder::MeshBuilder(Image& image, std::string const& name)
    : _image(image), _mesh(image.add<mesh::Mesh>()), _shader(meshShaderSource()) {
    _image.setText(_mesh.name, name);
    _image.link(_mesh.root, _addNode("root", math::mIdentity));
    _mesh.flags = mesh::Mesh::Active;
}

gfx::SceneNode& MeshBuilder::addNode(std::string const& name, gfx::SceneNode& parent,
                                     math::Matrix43 const& local) {
    gfx::SceneNode& node = _addNode(name, local);
    // Computed once, from the parent's world matrix as it is now: a parent that is moved
    // afterwards doesn't take this node along.
    node._world = local * parent._world;
    _image.link(node._parent, parent);
    // The old last child is needed for both sibling links, so _lastChild must change last. If A is
    // there and B is added, B._previous becomes A, A._next becomes B, and then _lastChild becomes
    // B. Without any child yet, the node becomes _firstChild instead.
    _image.link(node._previous, parent._lastChild);
    _image.link(parent._lastChild ? parent._lastChild->_next : parent._firstChild, node);
    _image.link(parent._lastChild, node);
    return node;
}

gfx::geo::Geometry& MeshBuilder::addGeometry(Triangles const& triangles) {
    using namespace gfx::geo;
    auto& geometry = _image.add<Geometry>();
    geometry.bounds = boundsOf(triangles.vertices);
    // The attributes must match the fields of MeshVertex in order and type, as the vertices are
    // stored as raw bytes: 3 + 3 + 2 floats, 32 bytes for each.
    geometry.layout.addAttribute(Position, 0, Float3);
    geometry.layout.addAttribute(Normal, 0, Float3);
    geometry.layout.addAttribute(Texcoord, 0, Float2);
    _image.setArray(geometry.vertices, std::as_bytes(std::span(triangles.vertices)));
    _image.setArray(geometry.indices, triangles.indices);
    return geometry;
}

gfx::Material& MeshBuilder::addMaterial(MeshMaterial const& description) {
    // A live material knows how to lay the values out.
    gfx::Material model(_shader);
    auto const& [r, g, b, a] = description.color;
    // Values must be set on the model before its block is copied below, for that copy is what
    // reaches the image.
    model.setVector4(model.getValidIndex("diffuseColor"), {r, g, b, a});
    for (uint32_t pass = 0; description.isTransparent && pass < gfx::PassCount; ++pass) {
        model.renderState(pass) = {.depth = gfx::depthReadOnly, .blend = gfx::blendAlpha};
    }

    auto& material = _image.add<gfx::Material>();
    _image.setText(material._shaderName, _shader.getName());
    _image.setArray(material._block, std::span(model._block, model._blockWords));
    material._blockWords = model._blockWords;
    material._textureCount = model._textureCount;
    material.setTransparent(description.isTransparent);
    auto const slots = _image.makeArray(material._textures, model._textureCount);
    // The texture goes into the first slot, so the shader must have at least one texture if a path
    // is given.
    if (!description.texturePath.empty()) {
        _image.linkFile(slots.front().file, description.texturePath);
    }
    return material;
}

uint32_t MeshBuilder::parameterOffset(char const* name) const {
    int const index = _shader.findParameter(name);
    if (index < 0) {
        fail("the mesh shader has no parameter " + std::string(name));
    }
    // In bytes, whereas a material counts its block in words.
    return _shader.getParameters()[index].byteOffset;
}

void MeshBuilder::addSubMesh(std::string const& name, std::vector<Part> parts) {
    _subMeshes.push_back({name, std::move(parts)});
}

gfx::Material& MeshBuilder::addSubMesh(std::string const& name, gfx::SceneNode& node,
                                       Triangles const& triangles, MeshMaterial const& material) {
    // A part only refers to its node, geometry and material, which live on in the image after this
    // function returns.
    Part const part{node, addGeometry(triangles), addMaterial(material)};
    addSubMesh(name, {part});
    return part.material;
}

gfx::light::LightSource& MeshBuilder::addLight(gfx::light::LightSource const& description) {
    auto& light = _image.add<gfx::light::LightSource>();
    light = description;
    // The assignment has copied the node as a plain pointer; this sets it as a link of the image.
    _image.link(light.node, description.node);
    return light;
}

gfx::camera::SceneCamera& MeshBuilder::addCamera(gfx::camera::SceneCamera const& description) {
    auto& camera = _image.add<gfx::camera::SceneCamera>();
    camera = description;
    _image.link(camera.node, description.node);
    return camera;
}

mesh::Mesh& MeshBuilder::finish() {
    NamedItems<mesh::SubMesh> byName;
    auto const subMeshes = _image.makeArray(_mesh.subMeshes, _subMeshes.size());
    for (size_t i = 0; i < subMeshes.size(); ++i) {
        _fill(subMeshes[i], _subMeshes[i]);
        // The finder will point at the elements of the array, so the array has to exist first.
        byName.emplace(_subMeshes[i].name, &subMeshes[i]);
    }
    _image.link(_mesh.subMeshFinder, addFinder(_image, byName));
    _image.link(_mesh.nodeFinder, addFinder(_image, _nodes));
    return _mesh;
}

gfx::SceneNode& MeshBuilder::_addNode(std::string const& name, math::Matrix43 const& local) {
    auto& node = _image.add<gfx::SceneNode>();
    // This is final for the root. For any other node, addNode replaces the world matrix.
    node._local = node._world = local;
    _nodes.emplace(name, &node);
    return node;
}

void MeshBuilder::_fill(mesh::SubMesh& subMesh, PendingSubMesh const& pending) {
    _image.setText(subMesh.name, pending.name);
    subMesh.flags = mesh::SubMesh::Visible;
    subMesh.itemCount = static_cast<uint32_t>(pending.parts.size());
    auto item = _image.makeArray(subMesh.items, pending.parts.size()).begin();
    for (Part const& part : pending.parts) {
        _image.link(item->material, part.material);
        _image.link(item->geometry, part.geometry);
        _image.link(item->node, part.node);
        // Read only now, during finish, so a change to the material's transparency after
        // addSubMesh still counts.
        item->flags =
            gfx::RenderItem::Drawn | (part.material.isTransparent() ? gfx::RenderItem::Transparent : 0u);
        ++item;
    }
}

} // namespace builder
