#include "net/time/SyncCore.h"

#include "ovs/Log.h"

#include <algorithm>
#include <cstdio>

namespace net::time {
namespace {

constexpr size_t maxSelectedSamples = 10;

template <class... Pieces>
void report(Pieces const&... pieces) {
    ovs::LogMsgBody message(ovs::MSG_REPORT, "net::time::SyncCore");
    (message << ... << pieces);
    ovs::Log::trace(message);
}

} // namespace

SyncCore::SyncCore(uint32_t capacity, core::Clock clock)
    : _clock(clock), _history(mem::defaultPool(), std::max(capacity, 1u)) {}

void SyncCore::addSample(uint64_t sendTime, uint64_t receiveTime, uint64_t remoteTime) {
    auto const roundTrip = static_cast<uint32_t>(receiveTime - sendTime);
    Sample const sample{static_cast<int64_t>(remoteTime - receiveTime + roundTrip / 2), roundTrip};

    thread::ScopedLock lock(_lock);
    if (_history.empty()) {
        return;
    }
    if (!isSynchronised()) {
        std::ranges::fill(_history, sample);
        _offset = sample.offset;
        _referenceRoundTrip = roundTrip;
        return;
    }
    Sample const replaced = std::exchange(_history[_writeIndex], sample);
    if (std::min(replaced.roundTrip, roundTrip) <= _referenceRoundTrip) {
        _estimate();
    }
    _writeIndex = (_writeIndex + 1) % _history.size();
}

void SyncCore::_estimate() {
    // Sorted by round trip. The scan goes from the oldest sample on, so that of equal ones the newer stay.
    Sample best[maxSelectedSamples + 1];
    size_t count = 0;
    for (size_t step = 1; step <= _history.size(); ++step) {
        Sample const& sample = _history[(_writeIndex + step) % _history.size()];
        Sample* const place =
            std::ranges::lower_bound(best, best + count, sample.roundTrip, {}, &Sample::roundTrip);
        std::move_backward(place, best + count, best + count + 1);
        *place = sample;
        count = std::min(count + 1, maxSelectedSamples);
    }

    // Unsigned, because a peer's absurd times may overflow it.
    uint64_t sum = 0;
    for (Sample const& sample : std::span(best, count)) {
        sum += static_cast<uint64_t>(sample.offset);
    }
    _offset = static_cast<int64_t>(sum) / static_cast<int64_t>(count);
    _referenceRoundTrip = best[count - 1].roundTrip;
}

uint64_t SyncCore::now() {
    thread::ScopedLock lock(_lock);
    if (!isSynchronised()) {
        return 0;
    }
    _lastReportedTime =
        std::max(_lastReportedTime, static_cast<uint64_t>(_clock()) + static_cast<uint64_t>(_offset));
    return _lastReportedTime;
}

void SyncCore::dump() {
    thread::ScopedLock lock(_lock);
    auto const localTime = static_cast<uint64_t>(_clock());
    uint64_t const lastReportedTime = _lastReportedTime;
    uint64_t const reportedTime = now();
    if (!ovs::Log::isEnabled(ovs::MSG_REPORT)) {
        return;
    }
    report("~~~~~~ Dumping SyncCore state... ~~~~~");
    report("");
    report("Gained precision  : ", precision());
    report("Time delta        : ", _offset);
    report("Local time        : ", localTime);
    report("Now remote time   : ", localTime + static_cast<uint64_t>(_offset));
    report("Last reported time: ", lastReportedTime);
    report("Now reported time : ", reportedTime);
    report("");
    report("History capacity: ", _history.size());
    report("Current history entry index: ", _writeIndex);
    report("");
    _dumpHistory();
    report("");
    report("~~~~~~ Done dumping SyncCore state... ~~~~~");
}

void SyncCore::_dumpHistory() const {
    report("--> Dumping history from the newest entry to the oldest... <--");
    report("");
    for (size_t age = 1; age <= _history.size(); ++age) {
        size_t const index = (_writeIndex + _history.size() - age) % _history.size();
        Sample const& sample = _history[index];
        char line[80];
        std::snprintf(line, sizeof(line), "[%5zu]: RTT: %10u; Delta: %+22lld%s", index, sample.roundTrip,
                      static_cast<long long>(sample.offset),
                      sample.roundTrip <= precision() ? "; LOW_RTT" : "");
        report(line);
    }
}

} // namespace net::time
