#pragma once

#include "crt/Component.h"
#include "gfx/Color.h"
#include "gfx/Material.h"
#include "gfx/geo/VertexLayout.h"
#include "math/R3d.h"
#include "rend/TransformStack.h"

namespace rend {

/// Collects 2D triangles and draws them in batches, in the order they came and blended by their alpha. A
/// batch ends when it is full, when the texture changes, and at `flush`. It allocates nothing, and needs the
/// built-in shaders. For the thread that draws.
///
/// A pixel is its texel times the colour, put through the colour transform; without a texture the texel is
/// white. The depth, from 0 to 1, is tested against the scene's and not written; 0 is always in front.
class FastHUDRenderer final : public crt::Component<FastHUDRenderer> {
public:
    static constexpr char const* componentName = "FastHUDRenderer";

    static constexpr uint32_t batchVertices = 6144;
    static constexpr uint32_t chunkVertices = 128;
    static constexpr size_t stackDepth = 64;

    struct Vertex {
        float x, y, u, v;
    };

    struct Rect {
        float x0, y0, x1, y1;
    };

    /// A triangle list in fractions of the viewport, from its top left corner, put through the 2D transform.
    void drawTriangles(Vertex const* vertices, uint32_t count, gfx::Argb color, gfx::tex::Texture* texture,
                       float depth);

    /// A triangle fan in pixels, which the 2D transform doesn't touch.
    void drawScreenTriangles(Vertex const* vertices, uint32_t count, gfx::Argb color,
                             gfx::tex::Texture* texture, float depth);

    /// Draws what is pending. Due before anything else draws, and before the targets or the viewport change.
    void flush();

    /// The latest call's vertices, in pixels. A call is taken in chunks of 128, of which this is the last.
    std::span<Vertex const> getLastVertices() const { return {_lastVertices, _lastCount}; }

    /// Where `drawTriangles` would put a vertex now, in pixels.
    Vertex toScreen(Vertex const& vertex) const;

    /// Nests a colour transform inside the current one. The channels are red, green, blue and alpha.
    void pushColorTransform(float const multipliers[4], float const addends[4]);
    void popColorTransform() { _colorTransforms.pop(); }

    /// Nests a 2D transform inside the current one.
    void pushTransform(r2dMATRIX const& transform);
    void popTransform() { _transforms.pop(); }

    /// Where the 2D transform puts the corners (0, 0) and (1, 1).
    Rect getTargetRect() const;

private:
    friend Component;

    struct ColorTransform {
        math::Vector4 multipliers{1, 1, 1, 1};
        math::Vector4 addends{0, 0, 0, 0};
    };

    struct Transform {
        r2dMATRIX matrix = r2dMIdentity;
    };

    /// What all the vertices of a call share. Colour transforms travel with the vertices, in fixed point, so
    /// that they don't end a batch.
    struct Paint {
        float depth;
        std::array<int16_t, 4> multipliers;
        std::array<int16_t, 4> addends;
    };

    struct BatchVertex {
        float u, v, x, y;
        Paint paint;
    };

    explicit FastHUDRenderer(crt::InitStatus& status);
    ~FastHUDRenderer() = default;

    Paint _beginCall(gfx::Argb color, gfx::tex::Texture* texture, float depth);
    void _append(Vertex const& a, Vertex const& b, Vertex const& c, Paint const& paint);
    /// Gives the vertices of the last chunk, and makes room for as many in `_lastVertices`.
    std::span<Vertex const> _lastChunk(Vertex const* vertices, uint32_t count);

    gfx::geo::VertexLayout _layout;
    std::unique_ptr<gfx::Material> _material;
    /// A cheaper one, for batches without addends.
    std::unique_ptr<gfx::Material> _mulOnlyMaterial;

    TransformStack<ColorTransform, stackDepth> _colorTransforms;
    TransformStack<Transform, stackDepth> _transforms;

    cstl::WeakPtr<gfx::tex::Texture> _texture;
    bool _hasAddends = false;
    uint32_t _count = 0;
    BatchVertex _batch[batchVertices];

    uint32_t _lastCount = 0;
    Vertex _lastVertices[chunkVertices];
};

} // namespace rend
