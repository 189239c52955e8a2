#pragma once

#include <cstddef>
#include <cstdint>

namespace datacompile {

/// Where the bytes of an image go.
class IWriter {
public:
    virtual ~IWriter() = default;

    virtual void write(void const* data, size_t size) = 0;
    virtual uint32_t getPosition() = 0;
    /// Only to a place that has been written, or to the end.
    virtual void setPosition(uint32_t position) = 0;
};

} // namespace datacompile
