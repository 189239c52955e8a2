#pragma once

namespace crt::ext {

/// What the graphics device is asked for. The shell starts from the screen, and the program may change it.
struct DisplayDescription {
    int adapter = 0;
    int width = 0;
    int height = 0;
    /// Of the screen that shows the picture, whatever size that is drawn in.
    float aspect = 1;
};

} // namespace crt::ext
