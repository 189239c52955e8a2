#pragma once

#include "tq/Pipe.h"
#include "tq/Record.h"

namespace tq::transport {

inline constexpr size_t cacheLineSize = 64;

/// One way of getting the records of all threads into a pipe. It allocates nothing. Its destructor delivers
/// what is still waiting, and must not run before the last `write` has returned.
class Mode {
public:
    virtual ~Mode() = default;

    /// Which of the two kinds of record header it writes.
    virtual uint8_t headerVariant() const = 0;

    /// False for a record that is too large. The stream goes on as if that had never been offered.
    virtual bool write(Record const& record) = 0;
};

} // namespace tq::transport
