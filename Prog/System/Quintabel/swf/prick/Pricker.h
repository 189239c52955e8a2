#pragma once

#include "crt/Component.h"
#include "cstl/ArrayPooled.h"
#include "rend/FastHUDRenderer.h"
#include "thread/CriticalSection.h"

namespace swf {
class Charaster;
class FlashInstance;
} // namespace swf

namespace swf::prick {

struct PrickerConfiguration {
    mem::PoolPtr pool = mem::defaultPool();
    /// For each frame. What comes beyond either is drawn, and cannot be hit.
    uint32_t recordCapacity = 256;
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

    struct Record {
        FlashInstance* instance;
        Charaster const* character;
        std::span<Point const> points;
        float depth;
    };

    explicit Pricker(crt::InitStatus& status);
    ~Pricker() = default;

    mutable thread::CriticalSection _lock;
    cstl::ArrayPooled<Record> _records;
    cstl::ArrayPooled<Point> _points;
    /// Whether this frame and the last one had more points than that. Only the first of a row is logged.
    bool _isFull = false;
    bool _wasFull = false;
};

} // namespace swf::prick
