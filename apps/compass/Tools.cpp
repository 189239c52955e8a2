/*
 * Reads and writes settings as texts in the application registry, fetches string resources and
 * computes distances on the globe. Numbers and switches all pass through GetString and SetString,
 * so _pAppRegistry must be set before any of them is used.
 */
#include "apps/compass/Tools.h"

#include "platform/app/AppResource.h"

#include <cmath>

namespace compass {

String Tools::GetString(String const& key, String const& defaultText) {
    String text = defaultText;
    if (_pAppRegistry->Get(key, text) == Result::KeyNotFound) {
        _pAppRegistry->Add(key, text);
    }
    return text;
}

int Tools::GetInt(String const& key, int defaultValue) {
    int value = 0;
    Integer::Parse(GetString(key, Integer::ToString(defaultValue)), value);
    return value;
}

void Tools::SetString(String const& key, String const& text) {
    // Set is tried first, and the key is added just when it does not exist yet.
    if (_pAppRegistry->Set(key, text) == Result::KeyNotFound) {
        _pAppRegistry->Add(key, text);
    }
}

String Tools::GetResourceText(String const& id, String const& fallback) {
    String text = fallback;
    UiApp::GetInstance()->GetAppResource()->GetString(id, text);
    return text;
}

std::int64_t Tools::GetDistance(double longitude1, double latitude1, double longitude2, double latitude2) {
    // A sphere on which one minute of arc is one nautical mile.
    constexpr double radiansPerDegree = 0.01745329222;
    constexpr double minutesPerRadian = 3437.746829426578;
    constexpr double metresPerMinute = 1852.0;

    // The haversine form stays accurate for places close together, where an arc cosine would lose
    // digits.
    auto const haversine = [](double angle) { return std::pow(std::sin(angle * 0.5), 2.0); };
    double const a = latitude1 * radiansPerDegree;
    double const b = latitude2 * radiansPerDegree;
    double const across = longitude1 * radiansPerDegree - longitude2 * radiansPerDegree;
    // On the far side of the earth, rounding can lift the sum above 1.
    double const h = std::min(haversine(a - b) + std::cos(a) * std::cos(b) * haversine(across), 1.0);
    // The arc sine gives half the angle between the places, hence the 2; an argument above 1 would
    // yield NaN. One degree of latitude comes to about 60 * 1852 = 111120 metres. The cast cuts
    // the fraction, and half the globe, some 20 million metres, fits in 32 bits.
    return static_cast<std::int32_t>(2 * std::asin(std::sqrt(h)) * metresPerMinute * minutesPerRadian);
}

} // namespace compass
