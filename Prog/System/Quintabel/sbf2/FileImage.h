#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "datamng/AsyncFileLoader.h"
#include "sbf2/Status.h"

#include <span>

namespace sbf2 {

/// The bytes of one file, read through the data manager and kept while the object lives. Importers change
/// them in place, so no two of these may hold the same bytes.
class FileImage : public cstl::ExclusiveBidirectionalList<FileImage>::Item {
public:
    /// Starts the read. A null `allocatorMap` stands for the default one.
    FileImage(std::string path, datamng::IAllocatorMap* allocatorMap);
    ~FileImage();

    /// Reads on until the read ends or the millisecond clock reaches the deadline.
    void advance(uint64_t deadline);

    /// In progress, success or failure.
    SBF_RC status() const { return _status; }
    /// Empty unless the read has succeeded.
    std::span<std::byte> bytes() const { return _bytes; }

private:
    void _finishIfRead();
    bool _takeBytes();
    void _logSecondCopy() const;

    std::string _path;
    datamng::ExtPtr<> _file;
    std::unique_ptr<datamng::AsyncFileLoader> _loader;
    std::span<std::byte> _bytes;
    SBF_RC _status = SBF_RC_FAIL;
};

} // namespace sbf2
