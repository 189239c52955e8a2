#pragma once

#include "platform/graphics/Bitmap.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

namespace platform {

/// The phone's display: the GL picture, the controls over it and a message box over both. Each layer is
/// handed in complete by the thread that made it; the window and the screenshots put them together. Any
/// thread.
class Screen {
public:
    static Screen& instance();

    /// Whether anybody will look, so that reading the GL picture back is worth its time.
    bool isWatched() const { return _isWatched; }
    void setWatched(bool isWatched) { _isWatched = isWatched; }
    /// `observer` is called after every change, on the thread that made it.
    void setObserver(std::function<void()> observer);

    // The two swaps give the previous layer back, to be drawn over next time.
    /// `pixels` is RGBA, with the bottom row first.
    void swapGlPicture(std::vector<std::uint32_t>& pixels, Tizen::Graphics::Dimension size);
    void swapControls(Tizen::Graphics::Bitmap& layer);
    void setDialog(Tizen::Graphics::Bitmap layer);
    void clear();

    /// A transparent bitmap of the screen's size, with the density of the layout.
    static Tizen::Graphics::Bitmap createLayer();
    /// Overwrites `picture`, which comes from `createLayer`.
    void compose(Tizen::Graphics::Bitmap& picture);
    /// Logs why it fails.
    bool saveScreenshot(std::string const& path);

private:
    void _copyGlPicture(Tizen::Graphics::Bitmap& picture) const;

    std::atomic<bool> _isWatched = false;
    std::mutex _mutex; ///< Guards everything below.
    std::function<void()> _observer = [] {};
    std::vector<std::uint32_t> _glPixels;
    Tizen::Graphics::Dimension _glSize;
    Tizen::Graphics::Bitmap _controls;
    Tizen::Graphics::Bitmap _dialog;
};

} // namespace platform
