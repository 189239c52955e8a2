#pragma once

#include "platform/base/Result.h"
#include "platform/host/Deadline.h"
#include "platform/sensors/Surroundings.h"

#include <list>

namespace Tizen::Uix::Sensor {

enum class SensorType { Magnetic = 1, Tilt = 3 };

enum class SensorDataKey { MagneticX = 267, MagneticY, MagneticZ, TiltAzimuth = 287, TiltPitch, TiltRoll };

/// One sample of one sensor.
class SensorData {
public:
    SensorData(SensorType type, platform::Surroundings::Triple values) : _type(type), _values(values) {}

    /// Another sensor's key is an `InvalidArgument`, and leaves `value` alone.
    result GetValue(SensorDataKey key, float& value) const;

private:
    SensorType _type;
    platform::Surroundings::Triple _values;
};

class ISensorEventListener {
public:
    virtual ~ISensorEventListener() = default;
    virtual void OnDataReceived(SensorType type, SensorData const& data, result status) = 0;
};

/// Sends sensor samples to listeners until they are removed or the manager is destroyed. UI thread only.
class SensorManager {
public:
    result Construct() { return Result::Success; }

    bool IsAvailable(SensorType type) const;
    result AddSensorListener(ISensorEventListener& listener, SensorType type, int intervalMilliseconds,
                             bool onlyWhenChanged);
    result RemoveSensorListener(ISensorEventListener& listener, SensorType type);

private:
    struct Subscription {
        void sample();

        ISensorEventListener& listener;
        SensorType type;
        std::chrono::milliseconds interval;
        bool onlyWhenChanged;
        std::optional<platform::Surroundings::Triple> lastSent{};
        platform::Deadline nextSample{[this] { sample(); }};
    };

    std::list<Subscription> _subscriptions;
};

} // namespace Tizen::Uix::Sensor
