#pragma once

#include "apps/compass/PlatformNames.h"

#include <cstdint>

namespace compass {

/// The settings in the application registry, and small helpers. UI thread only.
class Tools {
public:
    /// Set at start-up; the platform owns it.
    static inline AppRegistry* _pAppRegistry = nullptr;

    // Reading a key that does not exist creates it with the default. A stored text that is no number reads as
    // 0.
    static String GetString(String const& key, String const& defaultText);
    static int GetInt(String const& key, int defaultValue);
    static bool GetBool(String const& key, int defaultValue) { return GetInt(key, defaultValue) != 0; }

    static void SetString(String const& key, String const& text);
    static void SetInt(String const& key, int value) { SetString(key, Integer::ToString(value)); }
    static void SetBool(String const& key, bool value) { SetInt(key, value ? 1 : 0); }

    /// The string resource `id`, or `fallback` when there is none.
    static String GetResourceText(String const& id, String const& fallback = {});

    static double Abs(double value) { return value < 0 ? -value : value; }
    /// Along the great circle, in whole metres, between two places given in degrees.
    static std::int64_t GetDistance(double longitude1, double latitude1, double longitude2, double latitude2);
};

} // namespace compass
