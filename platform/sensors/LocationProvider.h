#pragma once

#include "platform/base/Result.h"
#include "platform/host/Deadline.h"

#include <optional>

namespace Tizen::Locations {

/// In degrees, north and east being positive.
struct Coordinates {
    double latitude = 0;
    double longitude = 0;

    bool operator==(Coordinates const&) const = default;
};

class Location {
public:
    /// An invalid one.
    Location() = default;
    explicit Location(Coordinates coordinates) : _coordinates(coordinates) {}

    bool IsValid() const { return _coordinates.has_value(); }
    Coordinates GetCoordinates() const { return _coordinates.value_or(Coordinates()); }

private:
    std::optional<Coordinates> _coordinates;
};

enum class LocationServiceStatus { Idle = 0, Running = 1, Paused = 2, NotFixed = 3 };

class ILocationProviderListener {
public:
    virtual ~ILocationProviderListener() = default;

    virtual void OnLocationUpdated(Location const&) {}
    virtual void OnLocationUpdateStatusChanged(LocationServiceStatus) {}
};

/// Reports the phone's location: as soon as there is one or it has changed, and then again after every
/// interval. UI thread only.
class LocationProvider {
public:
    result Construct(ILocationProviderListener& listener);

    result StartLocationUpdatesByInterval(int seconds);
    result StopLocationUpdates();

private:
    void _check();

    ILocationProviderListener* _listener = nullptr;
    std::chrono::seconds _interval{};
    LocationServiceStatus _status = LocationServiceStatus::Idle;
    Coordinates _lastReported;
    platform::Clock::time_point _nextReport;
    platform::Deadline _nextCheck{[this] { _check(); }};
};

} // namespace Tizen::Locations
