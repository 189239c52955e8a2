#pragma once

namespace gm {

/// The scripts' gate for input: while it is shut, the frame doesn't update the UI input proxy.
struct ProcessInput {
    static inline bool enableInput = true;
};

} // namespace gm
