#pragma once

#include "crt/Component.h"
#include "gfx/Color.h"
#include "gfx/Material.h"
#include "gfx/geo/VertexLayout.h"

namespace gfx {

/// Draws textured polygons at once, with the first pass of a material. It needs the built-in shaders. For the
/// thread that draws.
class PolyRenderer final : public crt::Component<PolyRenderer> {
public:
    static constexpr char const* componentName = "PolyRenderer";

    enum Primitive : uint32_t { Triangles, TriangleStrip, TriangleFan, Points };

    struct Vertex {
        float x, y, z;
        Argb color;
        float u, v;
    };

    /// Its parameters are "Transform", which leads to clip space and starts as the identity, and
    /// "polyTexture".
    Material* getDefaultMaterial() const { return _material.get(); }

    /// Both take a null material for the default one.
    void draw(Vertex const* vertices, uint32_t count, Primitive primitive, Material const* material);
    /// The edges are fractions of the viewport from its top left corner, provided that the material doesn't
    /// transform them.
    void drawScreenRect(Material const* material, Argb color, float left, float top, float right,
                        float bottom, float uLeft = 0, float vTop = 0, float uRight = 1, float vBottom = 1);

private:
    friend Component;

    explicit PolyRenderer(crt::InitStatus& status);
    ~PolyRenderer() = default;

    geo::VertexLayout _layout;
    std::unique_ptr<Material> _material;
};

} // namespace gfx
