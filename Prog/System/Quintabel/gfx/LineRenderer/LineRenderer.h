#pragma once

#include "crt/Component.h"
#include "gfx/Color.h"
#include "gfx/Material.h"
#include "gfx/geo/VertexLayout.h"

namespace gfx {

/// Draws thin lines at once, blended by their alpha. It needs the built-in shaders. For the thread that
/// draws.
class LineRenderer final : public crt::Component<LineRenderer> {
public:
    static constexpr char const* componentName = "LineRenderer";

    enum Kind : uint32_t { List, Strip };

    struct Vertex {
        float x, y, z;
        Argb color;
    };

    static bool isInited() { return isActive(); }

    /// `transform` leads to clip space. Lines `onTop` neither test nor write depth.
    void draw(Vertex const* vertices, uint32_t count, Kind kind, math::Matrix44 const& transform, bool onTop);

private:
    friend Component;

    explicit LineRenderer(crt::InitStatus& status);
    ~LineRenderer() = default;

    geo::VertexLayout _layout;
    std::unique_ptr<Material> _material;
    int _transformIndex = -1;
};

} // namespace gfx
