#pragma once

#include "crt/Component.h"
#include "mem/PoolArray.h"
#include "rend/FastHUDRenderer.h"
#include "thread/CriticalSection.h"

#include <array>
#include <span>

namespace swf {
class Charaster;
class FlashInstance;
} // namespace swf

namespace swf::prick {

struct PrickerConfiguration {
    mem::PoolPtr pool = mem::defaultPool();
    /// Three for each triangle. Of a frame with more, what was drawn first cannot be hit.
    uint32_t pointCapacity = 2048;
};

/// The movies' hit tester. It notes the triangles of the named shapes and texts as they are drawn, and tells
/// which of them lies under a point. It allocates only when it starts. Any thread may use it.
class Pricker final : public crt::ConfigurableComponent<Pricker, PrickerConfiguration> {
public:
    static constexpr char const* componentName = "Pricker";

    /// Only the position counts, in pixels.
    using Point = rend::FastHUDRenderer::Vertex;

    static bool exists() { return isActive(); }

    /// Before each frame's drawing.
    void reset();
    /// Every three points are a triangle. A character without a name is ignored.
    void record(FlashInstance& instance, Charaster const& character, std::span<Point const> points,
                float depth);
    /// For an instance that is being destroyed.
    void forget(FlashInstance const& instance);

    /// The character at a pixel and, unless `outInstance` is null, its instance; null for both without one.
    /// The greatest depth wins, and then the one drawn last. The edge of a triangle is not a part of it.
    Charaster* prick(float x, float y, FlashInstance** outInstance = nullptr) const;

private:
    friend Component;

    struct Triangle {
        bool contains(float x, float y) const;

        std::array<Point, 3> corners;
        float depth;
        Charaster const* character;
        /// Null once it is gone.
        FlashInstance* instance;
    };

    explicit Pricker(crt::InitStatus& status);
    ~Pricker() = default;

    mutable thread::CriticalSection _lock;
    /// The latest of this frame, in a ring.
    mem::PoolArray<Triangle> _triangles;
    /// How many there were in this frame.
    size_t _count = 0;
    /// Only the first of a row of frames with too many is logged.
    bool _wasFull = false;
};

} // namespace swf::prick
