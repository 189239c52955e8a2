#pragma once

#include "cstl/Singleton.h"
#include "gfx/RenderState.h"
#include "gfx/ios/oes20.h"

namespace gfx {

/// Remembers the render state of each context, so that GL hears only of changes.
class StateManager : public cstl::Singleton<StateManager> {
public:
    /// A cache that is switched off passes every setting on, changed or not.
    bool isSwitchedOff() const { return _switchedOff; }
    void setSwitchedOff(bool off) { _switchedOff = off; }

    /// All but the alpha test, which is the shader's.
    void set(RenderState const& state);
    void setCullMode(uint32_t mode);
    void setDepthState(DepthState state);
    void setBlendState(BlendState state);
    DepthState getDepthState() const { return _cache->state.depth; }

    /// Each hands the remembered word to GL, whatever that has now.
    void applyCullMode();
    void applyDepthState();
    void applyBlendState();

    /// For the device. Without a depth buffer the depth test is off whatever the word says. A flipped target
    /// is drawn upside down, so that its texture has the top row first like any other.
    void setTargetTraits(bool hasDepthBuffer, bool isFlipped);
    bool isTargetFlipped() const { return _cache->isFlipped; }

private:
    struct Cache {
        RenderState state;
        bool hasDepthBuffer = true;
        bool isFlipped = false;
    };

    /// Stores the word, and says whether GL has to hear of it.
    bool _change(uint32_t& cached, uint32_t wanted) const;

    ios::oes20::PerContext<Cache> _cache;
    bool _switchedOff = false;
};

} // namespace gfx
