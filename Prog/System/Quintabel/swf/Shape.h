#pragma once

#include "cstl/WeakHandle.h"
#include "datamng/ExtPtr.h"
#include "gfx/Color.h"
#include "swf/Charaster.h"

#include <span>

namespace gfx::tex {
class Texture;
}

namespace swf {

/// Lists of coloured or textured triangles.
class Shape : public Charaster {
public:
    /// The position is in movie pixels.
    struct Vertex {
        explicit Vertex(datacompile::Input& in);

        float x, y, u, v;
    };

    /// A picture, which may be a region of a larger texture.
    struct Texture {
        explicit Texture(datacompile::Input& in);

        datamng::ExtPtr<gfx::tex::Texture> file;
        /// The region, in texels.
        float uMin, uMax, vMin, vMax;
        /// From the vertices' stored coordinates to texels.
        float uScale, vScale, uOffset, vOffset;
        /// 0 when the stored coordinates are to be used as they are, and the fields above mean nothing.
        uint32_t fit;
    };

    /// One list of triangles.
    struct SimpleShape {
        explicit SimpleShape(datacompile::Input& in);

        std::span<Vertex> getVertices() const { return {vertices, size_t{3} * triangleCount}; }

        /// Image hook: cuts the triangles back to the texture's region, and normalises their coordinates.
        void _PostCreator();

        /// Null for none.
        Texture* texture;
        gfx::Argb color;
        uint32_t triangleCount;
        Vertex* vertices;
    };

    static constexpr uint32_t stateSize = 8;

    explicit Shape(datacompile::Input& in);

    uint32_t allocateState(uint32_t offset) override {
        return _allocateState(stateOffset, offset, stateSize);
    }
    void releaseState(StateBlock state) const override { setTextureOverride(state, nullptr); }
    void render(StateBlock state, RenderContext const& context) const override;
    Shape* asShape() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<Shape>; }

    /// The texture with which one instance draws all the lists; null for their own. It ends with the texture.
    gfx::tex::Texture* getTextureOverride(StateBlock state) const;
    void setTextureOverride(StateBlock state, gfx::tex::Texture* texture) const;

    std::span<SimpleShape const> getLists() const { return {shapes, count}; }

    SimpleShape* shapes;
    uint32_t count;
    uint32_t stateOffset;

protected:
    /// A nameless shape with the triangles and the state of `source`, which must outlive it.
    explicit Shape(Shape const* source)
        : shapes(source->shapes), count(source->count), stateOffset(source->stateOffset) {}

    virtual gfx::tex::Texture* _textureOf(SimpleShape const& list) const;

private:
    /// The state is a pointer to one, since files leave no room for the handle itself.
    using TextureOverride = cstl::WeakPtr<gfx::tex::Texture>;

    void _renderList(SimpleShape const& list, gfx::tex::Texture* texture, RenderContext const& context) const;
};
IMAGE_LAYOUT(Shape, 20, (shapes, 8), (count, 12), (stateOffset, 16));
IMAGE_LAYOUT(Shape::Vertex, 16, (y, 4), (u, 8), (v, 12));
IMAGE_LAYOUT(Shape::Texture, 40, (uMin, 4), (uMax, 8), (vMin, 12), (vMax, 16), (uScale, 20), (vScale, 24),
             (uOffset, 28), (vOffset, 32), (fit, 36));
IMAGE_LAYOUT(Shape::SimpleShape, 16, (color, 4), (triangleCount, 8), (vertices, 12));

} // namespace swf
