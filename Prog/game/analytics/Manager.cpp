/*
 * Turns script events into log lines, and passes configuration, start and stop on to a component
 * that does nothing with them itself. Logging does not touch that component, so events are written
 * before `init` and after `term` too. The helper functions at the end join configuring and
 * starting into one call.
 */
#include "game/analytics/Manager.h"

#include "crt/Component.h"
#include "lua/bind/Arguments.h"
#include "luax/TableIterator.h"
#include "ovs/Log.h"

namespace analytics {
namespace {

constexpr char const* logChannel = "analytics";

/// Apart from the manager, whose handles must outlive a `term`.
class Backend final : public crt::ConfigurableComponent<Backend, Manager::Configuration> {
public:
    static constexpr char const* componentName = "Manager";
};

// Numbers get six decimals, so 3 becomes "3.000000". Tables, functions and other types share the
// fallback text.
std::string describe(luax::Object const& value) {
    switch (value.type()) {
    case LUA_TNIL:
        return "NIL";
    case LUA_TBOOLEAN:
        return value.toBool() ? "True" : "False";
    case LUA_TNUMBER:
        return std::to_string(value.toFloat());
    case LUA_TSTRING:
        return value.toString().data();
    default:
        return "Invalid Object type";
    }
}

} // namespace

void Manager::configure(Configuration const& configuration) {
    Backend::configure(configuration);
}

void Manager::init() {
    Backend::componentInit();
}

void Manager::term() {
    Backend::componentTerm();
}

Manager* Manager::instance() {
    // Made at the first call and kept until the program exits, so the pointer stays the same
    // across `term` and a new `init`.
    static Manager manager;
    return &manager;
}

void Manager::logEvent(char const* name) {
    OVS_LOG_REPORT(logChannel) << "LogEvent : " << name;
}

void Manager::logEventWithParams(char const* name, luax::Table const& params) {
    std::string pairs;
    for (luax::TableIterator pair(params); !pair.isEnd(); pair.next()) {
        // A table with `score` set to 3 adds " Param score Value 3.000000".
        pairs += " Param " + describe(pair.key()) + " Value " + describe(pair.value());
    }
    OVS_LOG_REPORT(logChannel) << "LogEvent : " << name << " Params : " << pairs;
}

} // namespace analytics

void analyticsHelper::init(char const* configuration) {
    // Null becomes an empty text, because a `std::string` must not be built from a null pointer.
    analytics::Manager::configure({configuration ? configuration : ""});
    analytics::Manager::init();
}

void analyticsHelper::term() {
    analytics::Manager::term();
}
