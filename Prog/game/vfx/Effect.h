#pragma once

#include "cstl/DeferredDeletion.h"
#include "cstl/ExclusiveBidirectionalList.h"

namespace vfx {

/// Base of the effects that are made by `create` and end with `destroy`, or by themselves. UI thread only.
class Effect : protected cstl::DeferredDeletion, public cstl::ExclusiveBidirectionalList<Effect>::Item {
public:
    /// Frees the effect: at once, or when the script callback that it is running has returned.
    void destroy() { requestDeletion(); }

    /// Frees all that nobody has destroyed. The game does this before the modules that they use stop.
    static void destroyRemaining();

protected:
    Effect();
    ~Effect() override;
};

} // namespace vfx
