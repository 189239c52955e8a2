#pragma once

// Advertising reports and the way to the application store. This platform has none of these services, so each
// call is only logged, without its key. Any text may be null.
namespace utils {

void gotoAppStore(char const* url);

namespace adtrack {
void initAndReport(char const* key);
}

namespace adwords {
void initAndReport(char const* conversionId, char const* label, char const* value);
}

namespace mat {
void init(char const* id, char const* key);
void reportPurchase(float amount, char const* text);
} // namespace mat

} // namespace utils
