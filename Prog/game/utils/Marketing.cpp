/*
 * Answers each marketing or store request with a single log line and no other effect.
 */
#include "game/utils/Marketing.h"

#include "ovs/Log.h"

namespace utils {
namespace {

// Null stays null, so the log can tell a missing key from a hidden one.
char const* masked(char const* key) {
    return key ? "***" : nullptr;
}

} // namespace

void gotoAppStore(char const* url) {
    // Logged as an error, unlike the reports below, so it also appears at a level that holds
    // reports back.
    OVS_LOG_ERROR("utils") << "go to AppStore is called with url: " << url;
}

void adtrack::initAndReport(char const* key) {
    OVS_LOG_REPORT("utils::adtrack") << "initAndReport with key " << masked(key);
}

void adwords::initAndReport(char const* conversionId, char const* label, char const* value) {
    OVS_LOG_REPORT("utils::adwords") << "initAndReport with conversionId " << conversionId << " label "
                                     << label << " value " << value;
}

void mat::init(char const* id, char const* key) {
    OVS_LOG_REPORT("utils::mat") << "init  mobile app tracker with id " << id << " and key " << masked(key);
}

// Neither the amount nor the text reaches the log.
void mat::reportPurchase(float, char const*) {
    OVS_LOG_REPORT("utils::mat") << "reporting purchase to mat";
}

} // namespace utils
