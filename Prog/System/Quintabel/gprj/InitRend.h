#pragma once

#include "crt/Component.h"
#include "crt/ext/DisplayDescription.h"

namespace gprj {

/// Holds what the user has asked of the display, from before the graphics device exists until the game ends.
class InitRend final : public crt::Component<InitRend> {
public:
    static constexpr char const* componentName = "InitRend";

    struct Configuration {
        int adapter = -1;
        int width = 0;
        int height = 0;
    };

    Configuration& configuration() { return _configuration; }

    /// Overrides the adapter unless ours is negative, and the size unless either of our sides is below 1.
    void applyTo(crt::ext::DisplayDescription& display) const {
        if (_configuration.adapter >= 0) {
            display.adapter = _configuration.adapter;
        }
        if (_configuration.width >= 1 && _configuration.height >= 1) {
            display.width = _configuration.width;
            display.height = _configuration.height;
        }
    }

private:
    Configuration _configuration;
};

} // namespace gprj
