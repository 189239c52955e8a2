#pragma once

#include "tq/Pipe.h"

#include <cstdio>

namespace tq::transport {

/// A capture file in the working folder, named after the device and its user.
class FilePipe final : public Pipe {
public:
    /// With `isTimeStamped` the name begins with the date and time. A file that can't be created is reported.
    explicit FilePipe(bool isTimeStamped);
    ~FilePipe() override;

    void write(cstl::Bytes bytes) override;
    void flush() override;

private:
    std::FILE* _file;
};

} // namespace tq::transport
