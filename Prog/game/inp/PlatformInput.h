#pragma once

#include <cstdint>

namespace math {
struct Vector2;
}

namespace inp {

class Manager;

/// The part of the manager that knows what the platform has: a touch screen, and no mouse.
class PlatformInput {
public:
    /// Adds the platform's devices and enables the manager.
    explicit PlatformInput(Manager& manager);

    bool queryPointer(math::Vector2* /*position*/, uint32_t* /*buttons*/) const { return false; }
};

} // namespace inp
