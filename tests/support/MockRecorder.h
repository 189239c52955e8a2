/*
 * Lets a test state, as gmock expectations, which recorder events the code it runs must raise.
 * Construction installs the mock as the recorder and destruction installs none, so events from
 * outside its life don't reach it.
 */
#pragma once

#include "trace/Recorder.h"

#include <gmock/gmock.h>

namespace support {

/// Hears the profiler's events for as long as it lives.
class MockRecorder : public tq::Recorder {
public:
    MockRecorder() { install(this); }
    // The mock is uninstalled before the members behind its mocked methods are destroyed. Null is
    // installed, not an earlier recorder, so the lives of two mocks must not overlap.
    ~MockRecorder() { install(nullptr); }

    MOCK_METHOD(void, enter, (void const*), (override));
    MOCK_METHOD(void, enterNamed, (char const*, uintptr_t, uint64_t), (override));
    MOCK_METHOD(void, leave, (), (override));
    MOCK_METHOD(void, writeThreadName, (char const*, uintptr_t, uint8_t), (override));
    MOCK_METHOD(void, writeThreadEnd, (), (override));
    MOCK_METHOD(void, onAlloc, (void const*, uint32_t, void const*, size_t), (override));
    MOCK_METHOD(void, onRealloc, (void const*, uint32_t, void const*, size_t, void const*), (override));
    MOCK_METHOD(void, onFree, (void const*, uint32_t, void const*), (override));
    MOCK_METHOD(void, onSizedFree, (void const*, uint32_t, void const*, size_t), (override));
    MOCK_METHOD(void, onPoolCreated, (uint32_t, uint32_t, void const*, size_t, char const*, char const*),
                (override));
    MOCK_METHOD(void, onWrappingPoolCreated, (uint32_t, uint32_t, uint32_t, char const*, char const*),
                (override));
    MOCK_METHOD(void, onUnboundedPoolCreated,
                (uint32_t, uint32_t, void const*, size_t, char const*, char const*), (override));
    MOCK_METHOD(void, onPoolDestroyed, (uint32_t), (override));
};

} // namespace support
