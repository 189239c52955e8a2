#pragma once

#include "crt/Component.h"
#include "gmd/CmdHandler.h"
#include "gmd/DrawList.h"
#include "gmd/LiveList.h"
#include "gmd/RenderSets.h"

#include <optional>
#include <thread>

namespace gfx {
class LineRenderer;
class PolyRenderer;
} // namespace gfx
namespace ovss {
class Component;
}
namespace rend {
class FastHUDRenderer;
}

namespace gmd {

/// Draws throw-away shapes over the frame. Its configuration is the size of its pool in bytes.
///
///     if (gmd::Manager* const manager = gmd::Manager::instance()) {
///         manager->put(gmd::Sphere::create()->pos(point)->size(2)->color(0xFFFF0000))->lifetime(0.5f);
///     }
///
/// `render` is for the thread that draws, everything else for the thread that started the manager.
class Manager final : public crt::ConfigurableComponent<Manager, int> {
public:
    static constexpr char const* componentName = "Manager";

    enum TimeMode : unsigned { TimeRendered, TimeRunning, TimeIdle };

    /// Holds all primitives and what they own. Empty while the manager is stopped.
    static inline constinit mem::PoolPtr _gmdMemPool;

    /// Shows a primitive, which stays its maker's, until it is removed or destroyed. All of these take null.
    void add(Primitive* primitive) { _drawList.add(primitive); }
    void rem(Primitive* primitive) { _drawList.remove(primitive); }
    bool has(Primitive const* primitive) const { return _drawList.has(primitive); }

    /// Takes a primitive over and shows it for a lifetime: one frame, unless the result is told otherwise.
    /// For null, for a dummy, and when the pool is full (which destroys the primitive), the result is a
    /// dummy.
    PrimitiveLive* put(Primitive* primitive);

    /// Render sets don't filter anything: callers ask before they make their shapes.
    void addRenderSet(char const* name) { _renderSets.add(name); }
    void remRenderSet(char const* name) { _renderSets.remove(name); }
    bool isRenderSet(char const* name) const { return _renderSets.contains(name); }

    /// Adds to the time that the next `render` takes off the lifetimes. A change of mode starts the sum anew.
    void tick(float elapsed, unsigned mode);

    /// Ages the lifetimes and then, unless the camera is null, draws.
    void render(cam::Camera* camera);

private:
    friend Component;

    /// The pool with its dummies, which are the first to come and the last to go.
    struct Memory {
        Memory();
        ~Memory();
    };

    Manager();
    ~Manager();

    crt::ComponentUse<ovss::Component> _settings;
    crt::ComponentUse<gfx::LineRenderer> _lines;
    crt::ComponentUse<gfx::PolyRenderer> _polygons;
    crt::ComponentUse<rend::FastHUDRenderer> _hud;
    Memory _memory;
    RenderSets _renderSets{_gmdMemPool};
    DrawList _drawList;
    LiveList _liveList{_gmdMemPool};
    std::optional<CmdHandler> _commands;
    std::thread::id const _ownThread = std::this_thread::get_id();
    float _accumulatedTime = 0;
    unsigned _timeMode = TimeRendered;
};

} // namespace gmd
