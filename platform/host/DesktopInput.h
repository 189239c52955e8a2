#pragma once

#include "platform/graphics/Geometry.h"

#include <span>
#include <vector>

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_WindowEvent;

namespace platform {

/// Turns mouse, keyboard and window events into the phone's, and queues them. It belongs to the window's
/// thread.
class DesktopInput {
public:
    /// In screen pixels: a right click this near a planted finger lifts it.
    static constexpr int fingerRadius = 48;

    struct PlantedFinger {
        unsigned id;
        Tizen::Graphics::Point position;
    };

    void translate(SDL_Event const& event);
    std::span<PlantedFinger const> plantedFingers() const { return _planted; }

private:
    void _plantOrLift(Tizen::Graphics::Point position);
    void _liftPlantedFingers();
    void _translateKey(SDL_KeyboardEvent const& key);
    void _translateWindowEvent(SDL_WindowEvent const& window);

    std::vector<PlantedFinger> _planted;
    /// Where the mouse's finger is, or was last.
    Tizen::Graphics::Point _mousePosition;
};

} // namespace platform
