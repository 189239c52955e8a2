#pragma once

// What a screen implements to hear of the phone's camera. A desktop has none, so nothing here is ever called.

namespace Tizen::Media {

/// No program acts on a notice of the camera itself, so it has none.
class ICameraEventListener {
public:
    virtual ~ICameraEventListener() = default;
};

class IVideoRecorderEventListener {
public:
    virtual ~IVideoRecorderEventListener() = default;

    virtual void OnVideoRecorderStarted() = 0;
    virtual void OnVideoRecorderPaused() = 0;
    virtual void OnVideoRecorderStopped() = 0;
    virtual void OnVideoRecorderCanceled() = 0;
    virtual void OnVideoRecorderErrorOccurred() = 0;
};

} // namespace Tizen::Media
