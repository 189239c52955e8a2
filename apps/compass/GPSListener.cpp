/*
 * Starts and stops the platform's location provider and passes its callbacks on to the handler.
 * The provider exists just between a start and a stop, which is what IsUpdating reads, and without
 * a handler updates are dropped.
 */
#include "apps/compass/GPSListener.h"

#include "platform/base/Log.h"

namespace compass {

using namespace Tizen::Locations;

void GPSListener::StartUpdating() {
    if (!_provider) {
        _provider = std::make_unique<LocationProvider>();
        _provider->Construct(*this);
    }
    // A repeated start keeps the existing provider and asks again, with the interval as it stands
    // now.
    _provider->StartLocationUpdatesByInterval(GPSUpdateInterval);
}

void GPSListener::StopUpdating() {
    if (_provider) {
        _provider->StopLocationUpdates();
        _provider.reset();
    }
}

void GPSListener::OnLocationUpdated(Location const& location) {
    AppLog("GPSListener::OnLocationUpdated");
    if (_handler && location.IsValid()) {
        _handler->OnNewLocation(location);
    }
}

void GPSListener::OnLocationUpdateStatusChanged(LocationServiceStatus status) {
    AppLog("GPSLog::OnProviderStateChanged");
    if (status == LocationServiceStatus::Paused) {
        AppLog("LOC_SVC_STATUS_PAUSED ");
    } else if (status == LocationServiceStatus::NotFixed) {
        AppLog("LOC_PROVIDER_TEMPORARILY_UNAVAILABLE");
    } else {
        // Other statuses, such as a regained fix, are not reported to the handler.
        return;
    }
    if (_handler) {
        _handler->OnLocationStatusChanged();
    }
}

} // namespace compass
