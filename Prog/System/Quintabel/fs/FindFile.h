#pragma once

namespace fs {

/// Walks the files that match a wildcard pattern, starting on the first. The caller deletes it.
class FIND_FILE {
public:
    virtual ~FIND_FILE() = default;

    /// The current file's name, with its extension and without its folder.
    virtual char const* GetName() = 0;
    /// Moves on; false after the last match.
    virtual bool Next() = 0;
};

} // namespace fs
