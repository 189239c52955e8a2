/*
 * Runs start-up steps forwards and backwards over one list, in which the entries below
 * `_startedCount` are the started ones.
 */
#include "crt/ext/InitTerm.h"

#include "ovs/Log.h"

namespace crt::ext {
namespace {

constexpr char const* logChannel = "crt.ext";

} // namespace

void InitTermController::add(char const* name, std::unique_ptr<InitTermBase> step) {
    _entries.push_back({name, std::move(step)});
}

bool InitTermController::init() {
    for (; _startedCount < _entries.size(); ++_startedCount) {
        char const* const name = _entries[_startedCount].name;
        OVS_LOG_INFO(logChannel) << "starting " << name;
        // A failed step isn't counted: if the third fails, the count stays 2, `term` stops the
        // second and then the first, and another `init` without `term` retries the third.
        if (!_entries[_startedCount].step->init()) {
            OVS_LOG_ERROR(logChannel) << "start-up step failed: " << name;
            return false;
        }
    }
    return true;
}

void InitTermController::term() {
    while (_startedCount > 0) {
        Entry const& entry = _entries[--_startedCount];
        OVS_LOG_INFO(logChannel) << "stopping " << entry.name;
        entry.step->term();
    }
}

void InitTermController::clear() {
    term();
    _entries = std::vector<Entry>();
}

} // namespace crt::ext
