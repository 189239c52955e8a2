#pragma once

#include "apps/compass/PlatformNames.h"
#include "platform/sensors/SensorManager.h"

#include <array>

namespace compass {

class ICompassEventListener {
public:
    virtual ~ICompassEventListener() = default;
    /// Every heading as it is stored: neither smoothed nor reduced.
    virtual void OnNewHeading(double /*heading*/) {}
};

/// Turns sensor samples into a steady heading. It follows a quick turn closely, averages a resting phone's
/// noise away and fills the time between samples. Headings are degrees; a reading is always from 0 up to 360.
/// UI thread only.
class Compass final : public Tizen::Uix::Sensor::ISensorEventListener {
public:
    // The settings, which the application loads and saves.
    static inline bool UseInterpolation = true;
    static inline bool UseNormalization = true;
    static inline bool UsePanningDetection = true;
    static inline std::unique_ptr<String> pSelectedTheme;

    /// Takes the magnetic sensor's samples instead of the tilt sensor's.
    bool useMagnetic = false;

    /// Starts listening to the sensors. Without them, every reading is 0.
    void Construct();
    bool CreateSensor();
    void SetListener(ICompassEventListener* listener) { _listener = listener; }

    void OnDataReceived(Tizen::Uix::Sensor::SensorType type, Tizen::Uix::Sensor::SensorData const& data,
                        result status) override;
    void AddReading(double heading);
    void ResetHistory();
    /// The newest `count` headings, newest first. Lowers `count` to as many as there are.
    std::vector<double> GetHistoryN(int& count) const;

    /// Degrees from one sample to the next, over the last few; 0 while pan detection is off.
    double GetPanRate() const;
    /// Also notices a pan's beginning and end; the end empties the history.
    double GetCurrentReading();
    /// The current reading, carried on to the tick count `now` at the rate of the last samples.
    double Interpolate(long long now);
    long long GetLastSampleTick() const { return _lastSampleTick; }

    /// Such as "30° N NE". The angle is shown as given.
    static String GetHeadingText(double heading, int withDirection);
    static float HeadingFromXY(float x, float y);
    /// The same direction, from 0 up to 360.
    static double Normalize(double angle);

private:
    static constexpr int historyCapacity = 20;

    /// 0 is the newest.
    double _recent(int age) const {
        return _history[(_writeIndex - 1 - age + historyCapacity) % historyCapacity];
    }
    /// The mean step over the newest `count` headings.
    double _meanStep(int count) const;
    /// Where the smoothed heading lies, seen from the newest one.
    double _smoothingOffset() const;

    ICompassEventListener* _listener = nullptr;
    Tizen::Uix::Sensor::SensorManager _sensors;
    long long _lastSampleTick = 0;
    /// The newest heading; it outlasts the history.
    double _currentReading = 0;
    std::array<double, historyCapacity> _history{};
    int _writeIndex = 0;
    int _count = 0;
    bool _isPanning = false;
    /// The last smoothing offset. A pan makes it up over some samples, since the dial would leap if it did so
    /// at once.
    double _lag = 0;
};

} // namespace compass
