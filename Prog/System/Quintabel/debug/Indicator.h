#pragma once

#include <vector>

namespace debug {

/// The base of on-screen gauges that a developer adds while hunting a fault. No module has one.
class Indicator {
public:
    virtual ~Indicator() = default;
};

/// An indicator with room for a history of values.
class BaseIndicator : public Indicator {
public:
    explicit BaseIndicator(std::size_t sampleCount) : _samples(sampleCount) {}

protected:
    std::vector<float> _samples;
};

} // namespace debug
