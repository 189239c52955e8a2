#pragma once

#include "gfx/SceneNode.h"

namespace gfx::camera {

/// A camera that an asset carries. Its node's world matrix places it.
class SceneCamera : public cstl::HandleTarget<SceneCamera> {
public:
    enum Projection : uint32_t { Perspective = 0, Orthographic = 1 };

    SceneCamera(SceneNode& node, float fov, float aspect);
    explicit SceneCamera(datacompile::Input& in);
    SceneCamera(SceneCamera const& source, datainstance::PointerTranslator& translator);
    virtual ~SceneCamera() = default;

    void destroyMembers(datainstance::PointerTranslator& translator);

    bool isOrthographic() const { return projection == Orthographic; }

    /// Image hook.
    bool _Validator() const { return node != nullptr; }

    /// In radians.
    float fov;
    float aspect;
    SceneNode* node;
    uint32_t projection;
    /// The width that an orthographic camera shows.
    float size;
};

} // namespace gfx::camera
