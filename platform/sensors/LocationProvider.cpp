/*
 * Polls the shared surroundings for a position and turns what it finds into listener calls.
 * Starting arms a deadline, and each check arms the next one before it looks, until stopping
 * cancels it. A check reports a status change first, and a location otherwise.
 */
#include "platform/sensors/LocationProvider.h"

#include "platform/sensors/Surroundings.h"

namespace Tizen::Locations {
namespace {

constexpr std::chrono::milliseconds checkPeriod(50);

} // namespace

result LocationProvider::Construct(ILocationProviderListener& listener) {
    _listener = &listener;
    return Result::Success;
}

result LocationProvider::StartLocationUpdatesByInterval(int seconds) {
    if (!_listener) {
        return Result::InvalidState;
    }
    if (seconds < 1) {
        return Result::InvalidArgument;
    }
    _interval = std::chrono::seconds(seconds);
    // Already due, so the first fix goes out even when it equals the coordinates kept from before
    // or their initial 0, 0.
    _nextReport = platform::Clock::now();
    _nextCheck.setAfter(checkPeriod);
    return Result::Success;
}

result LocationProvider::StopLocationUpdates() {
    _nextCheck.cancel();
    // The listener is not told. The first check after a restart differs from Idle and so reports
    // the status anew.
    _status = LocationServiceStatus::Idle;
    return Result::Success;
}

// Each check makes at most one call, as its last step, since the listener may destroy the provider.
void LocationProvider::_check() {
    _nextCheck.setAfter(checkPeriod);
    auto const position = platform::Surroundings::instance().position;
    auto const status = position ? LocationServiceStatus::Running : LocationServiceStatus::NotFixed;
    if (status != _status) {
        _status = status;
        _listener->OnLocationUpdateStatusChanged(status);
        // The location itself waits for the next check, 50 ms later.
        return;
    }
    if (!position) {
        return;
    }
    Coordinates const coordinates{position->latitude, position->longitude};
    if (coordinates != _lastReported || platform::Clock::now() >= _nextReport) {
        _lastReported = coordinates;
        _nextReport = platform::Clock::now() + _interval;
        _listener->OnLocationUpdated(Location(coordinates));
    }
}

} // namespace Tizen::Locations
