#pragma once

#include "apps/compass/Compass.h"
#include "apps/compass/GPSListener.h"
#include "platform/base/Timer.h"
#include "platform/controls/Button.h"
#include "platform/controls/ContextMenu.h"
#include "platform/media/CameraListeners.h"

namespace compass {

class Form_settings;

/// The main screen: the compass, drawn from the theme's pictures or else from lines, the heading as text and,
/// when it is switched on, the qibla. With interpolation it looks for a change by the clock, and otherwise
/// with each sample.
class CompassForm final : public Form,
                          public ICompassEventListener,
                          public Tizen::Media::ICameraEventListener,
                          public Tizen::Media::IVideoRecorderEventListener,
                          public IActionEventListener,
                          public Runtime::ITimerEventListener,
                          public IGPSUpdateHandler,
                          public IFormBackEventListener {
public:
    bool Initialize();

    /// The bearing from this place, in whole degrees clockwise from north, from -180 to 180. Also keeps the
    /// distance.
    double ComputeQibla(double latitude, double longitude);
    /// In metres, as of the last `ComputeQibla`.
    std::int64_t GetQiblaDistance() const { return _distance; }

    /// Adds the button that the theme's block `prefix` describes to the footer.
    void AddThemedFooterItem(String const& prefix);
    void StartGPS();
    void StopGPS();

    result OnInitializing() override;
    result OnDraw() override;
    void OnActionPerformed(Control const& source, int actionId) override;
    void OnTimerExpired(Runtime::Timer& timer) override;
    void OnNewHeading(double heading) override;
    void OnNewLocation(Tizen::Locations::Location const& location) override;
    void OnFormBackRequested(Form& source) override;

    // The app starts no recorder; should one report to the form, it is only logged.
    void OnVideoRecorderStarted() override { AppLog("OnVideoRecorderStarted"); }
    void OnVideoRecorderPaused() override { AppLog("OnVideoRecorderPaused"); }
    void OnVideoRecorderStopped() override { AppLog("OnVideoRecorderStopped"); }
    void OnVideoRecorderCanceled() override { AppLog("OnVideoRecorderCanceled"); }
    void OnVideoRecorderErrorOccurred() override { AppLog("OnVideoRecorderErrorOccurred"); }

private:
    void ApplyTheme();
    void ApplyButtonTheme(Button& button, String const& prefix);
    /// Whether the heading would now look different. The text and the rose turn by whole degrees; with
    /// interpolation, the lines glide.
    bool _isHeadingOutdated();
    void _createMenu();

    void _drawThemedCompass(Canvas& canvas) const;
    void _drawVectorCompass(Canvas& canvas) const;
    void _drawQiblaText(Canvas& canvas) const;

    void _toggleMenu();
    void _toggleQibla();
    void _openSettings();
    void _confirmQuit();

    Compass _compass;
    /// As last drawn.
    double _heading = 0;
    bool _isDialogShowing = false;
    Runtime::Timer _timer;

    bool _isQiblaOn = false;
    /// Nothing until a location has come since the qibla was switched on.
    std::optional<double> _bearing;
    std::int64_t _distance = 0;
    std::unique_ptr<GPSListener> _gps;

    // The theme's pictures; any may be null.
    std::unique_ptr<Bitmap> _rose;
    std::unique_ptr<Bitmap> _needle;
    std::unique_ptr<Bitmap> _arrow;
    std::unique_ptr<Bitmap> _backdrop;

    Label* _label = nullptr;
    ContextMenu _menu;
    /// Made on first use, and then owned by the frame.
    Form_settings* _settingsForm = nullptr;
};

} // namespace compass
