#pragma once

#include "cam/Camera.h"
#include "gfx/Color.h"
#include "gfx/DynamicObject/DynamicObject.h"

#include <memory>

namespace datamng {
class ExtPointerData;
}
namespace gfx {
class Material;
}

namespace input {

/// A textured band of light that is drawn additively along a path, in screen pixels. It is what the trails of
/// fingers and of action points have in common; each lays out its own path:
///
///     if (Ribbon::Strip strip{ribbon}) {
///         strip.addHead(newest, next.position);
///         while (strip.hasRoomForJoint() && ...) {
///             strip.addJoint(joint, following.position);
///         }
///         strip.addTail(oldest);
///     }
///     ribbon.draw();
///
/// UI thread only.
class Ribbon {
public:
    struct Vertex {
        float x, y, z;
        float u, v;
        gfx::Argb color;
    };

    static constexpr uint32_t vertexBytes = 10240;
    static constexpr uint32_t maxPairs = vertexBytes / (2 * sizeof(Vertex));

    /// A place on the path, which becomes one vertex on either side of it.
    struct Joint {
        math::Vector2 position;
        float halfWidth;
        float u;
        gfx::Argb color;
        float z = 0;
    };

    /// Replaces the ribbon's vertices: a head, any joints and a tail. They are uploaded when it goes.
    class Strip {
    public:
        explicit Strip(Ribbon& ribbon);
        ~Strip();
        Strip(Strip const&) = delete;
        Strip& operator=(Strip const&) = delete;

        /// False when the vertices can't be written now. The ribbon then keeps its old ones.
        explicit operator bool() const { return _vertices != nullptr; }
        /// Whether a joint would still leave room for the tail. One that doesn't is dropped.
        bool hasRoomForJoint() const { return _pairCount + 1 < maxPairs; }

        /// `next` is where the path goes from there.
        void addHead(Joint const& head, math::Vector2 const& next);
        void addJoint(Joint const& joint, math::Vector2 const& next);
        void addTail(Joint const& tail);

    private:
        /// Turns the offset to the side that the last pair's has, so that the edges don't cross.
        math::Vector2 _orient(math::Vector2 const& offset, math::Vector2 const& direction) const;
        void _addPair(Joint const& joint, math::Vector2 const& offset);

        gfx::DynamicObject& _geometry;
        Vertex* _vertices;
        uint32_t _pairCount = 0;
        math::Vector2 _previous = math::v2Zero;
        math::Vector2 _previousOffset = math::v2Zero;
    };

    /// Its camera shows the pixels of the viewport as that is now.
    explicit Ribbon(datamng::ExtPointerData const& texture);
    ~Ribbon();

    /// Keeps the texture loaded.
    void setTexture(datamng::ExtPointerData const& texture);
    cam::Camera& camera() { return _camera; }
    uint32_t getVertexCount() const { return _geometry.getVertexCount(); }

    void draw() const;

private:
    cam::Camera _camera;
    gfx::DynamicObject _geometry{vertexBytes, gfx::DynamicObject::TriangleStrip};
    std::unique_ptr<gfx::Material> _material;
};

} // namespace input
