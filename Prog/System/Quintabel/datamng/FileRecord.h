#pragma once

#include "cstl/ArrayPooled.h"
#include "datamng/ExtPtr.h"

#include <memory>

namespace datamng {

class SectionData;

/// What the file table knows under one name, whose data comes and goes. It lives at least as long as an
/// `ExtPtr` refers to it.
class FileRecord {
public:
    /// The name is copied into `namePool`; when that is exhausted, `name()` is null.
    FileRecord(char const* name, mem::PoolPtr const& namePool);
    ~FileRecord();

    char const* name() const { return _name.data(); }
    uint32_t refCount() const { return _refCount; }

    /// The record that the name stands for, after any redirects.
    FileRecord const& target() const {
        FileRecord const* record = this;
        while (FileRecord const* const next = record->_redirect.getRecord()) {
            record = next;
        }
        return *record;
    }

    /// The data that the name stands for, or null.
    SectionData* section() const { return target().ownSection(); }

    /// The data loaded under this very name, or null.
    SectionData* ownSection() const { return _section.get(); }

    /// Replaces the record's own data, which is unloaded. `section` may be null.
    void setSection(std::unique_ptr<SectionData> section);

    /// Makes the name stand for `target`'s data; for the record itself, for its own again. False for a cycle.
    bool redirect(FileRecord& target);

    void addRef() { ++_refCount; }

    /// The last reference drops the data and the redirect.
    void release();

private:
    friend class FileTable;

    void _dropData();

    cstl::ArrayPooled<char> _name;
    std::unique_ptr<SectionData> _section;
    ExtPointerData _redirect;
    uint32_t _refCount = 0;
    /// Set when references outlive the table: the last of them frees the record into this pool.
    mem::PoolPtr _orphanPool;
};

} // namespace datamng
