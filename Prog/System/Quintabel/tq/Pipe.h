#pragma once

#include "cstl/ByteReader.h"

namespace tq::transport {

/// Where the stream goes. One thread writes at a time. A pipe that has failed swallows everything.
class Pipe {
public:
    virtual ~Pipe() = default;
    virtual void write(cstl::Bytes bytes) = 0;
    virtual void flush() {}
};

} // namespace tq::transport
