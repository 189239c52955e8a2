#pragma once

#include "platform/sensors/LocationProvider.h"

#include <memory>

namespace compass {

class IGPSUpdateHandler {
public:
    virtual ~IGPSUpdateHandler() = default;

    /// Only valid locations.
    virtual void OnNewLocation(Tizen::Locations::Location const&) {}
    /// The location service has paused, or has no fix.
    virtual void OnLocationStatusChanged() {}
};

/// Runs the platform's location updates for one handler, until it is stopped or destroyed. UI thread only.
class GPSListener final : public Tizen::Locations::ILocationProviderListener {
public:
    /// In seconds; read at each start.
    static inline int GPSUpdateInterval = 1;
    /// Whether the network may help. The platform has one source of locations, so this changes nothing.
    static inline bool UseAGPS = true;

    void SetHandler(IGPSUpdateHandler* handler) { _handler = handler; }

    void StartUpdating();
    void StopUpdating();
    bool IsUpdating() const { return _provider != nullptr; }

    void OnLocationUpdated(Tizen::Locations::Location const& location) override;
    void OnLocationUpdateStatusChanged(Tizen::Locations::LocationServiceStatus status) override;

private:
    std::unique_ptr<Tizen::Locations::LocationProvider> _provider;
    IGPSUpdateHandler* _handler = nullptr;
};

} // namespace compass
