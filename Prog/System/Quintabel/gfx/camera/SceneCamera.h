#pragma once

#include "cam/Camera.h"
#include "gfx/SceneNode.h"
#include "gfx/rhw/Viewport.h"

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

    /// Gives `camera` this place and projection, between its own planes. An orthographic view takes the shape
    /// of the viewport.
    void applyTo(cam::Camera& camera, rhw::Viewport const& viewport) const;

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
