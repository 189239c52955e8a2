/*
 * Samples the shared surroundings for each subscription on its own timer and hands the values to
 * its listener. Adding a listener arms the first sample, each sample arms the next, and removing
 * the subscription destroys its deadline with it.
 */
#include "platform/sensors/SensorManager.h"

namespace Tizen::Uix::Sensor {

using platform::Surroundings;

result SensorData::GetValue(SensorDataKey key, float& value) const {
    auto const firstKey =
        _type == SensorType::Magnetic ? SensorDataKey::MagneticX : SensorDataKey::TiltAzimuth;
    // An unsigned difference, so a lower key wraps round to a huge index: on tilt data, TiltRoll
    // gives 289 - 287 = 2, while MagneticX fails the range check.
    auto const index = static_cast<size_t>(key) - static_cast<size_t>(firstKey);
    if (index >= _values.size()) {
        return Result::InvalidArgument;
    }
    value = _values[index];
    return Result::Success;
}

bool SensorManager::IsAvailable(SensorType type) const {
    return Surroundings::instance().hasSensors && (type == SensorType::Magnetic || type == SensorType::Tilt);
}

result SensorManager::AddSensorListener(ISensorEventListener& listener, SensorType type,
                                        int intervalMilliseconds, bool onlyWhenChanged) {
    if (!IsAvailable(type)) {
        return Result::DeviceUnavailable;
    }
    if (intervalMilliseconds <= 0) {
        return Result::InvalidArgument;
    }
    // A listener has at most one subscription per sensor type; adding it again replaces the
    // interval and the filter.
    RemoveSensorListener(listener, type);
    std::chrono::milliseconds const interval(intervalMilliseconds);
    // List elements never move, which the `this` captured by the deadline relies on.
    _subscriptions.emplace_back(listener, type, interval, onlyWhenChanged).nextSample.setAfter(interval);
    return Result::Success;
}

result SensorManager::RemoveSensorListener(ISensorEventListener& listener, SensorType type) {
    auto const removed = _subscriptions.remove_if([&](Subscription const& subscription) {
        return &subscription.listener == &listener && subscription.type == type;
    });
    return removed ? Result::Success : Result::ObjectNotFound;
}

void SensorManager::Subscription::sample() {
    // Armed before the call, since the listener may remove this subscription; no member is touched
    // after the call.
    nextSample.setAfter(interval);
    auto const values =
        type == SensorType::Magnetic ? Surroundings::instance().magnetic : Surroundings::instance().tilt;
    if (values && !(onlyWhenChanged && values == lastSent)) {
        lastSent = values;
        listener.OnDataReceived(type, SensorData(type, *values), Result::Success);
    }
}

} // namespace Tizen::Uix::Sensor
