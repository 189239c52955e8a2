#pragma once

#include "platform/base/ArrayListT.h"
#include "platform/base/String.h"

#include <map>

namespace Tizen::Io {

/// A text file of "[section]" lines and "key=value" lines, held in memory until `Flush`. Any text can be a
/// value, and any but the empty one a name.
class Registry {
public:
    /// Reads the file. Damaged lines are logged and dropped; the rest is kept.
    result Construct(Base::String const& path, bool createIfMissing);

    Base::Collection::ArrayListT<Base::String> GetAllSectionNamesN() const;
    result AddSection(Base::String const& section);

    // These answer `ObjectNotFound` without the section. All but `AddValue` answer `KeyNotFound` without the
    // key.
    result GetValue(Base::String const& section, Base::String const& key, Base::String& value) const;
    result SetValue(Base::String const& section, Base::String const& key, Base::String const& value);
    result AddValue(Base::String const& section, Base::String const& key, Base::String const& value);
    result RemoveValue(Base::String const& section, Base::String const& key);

    /// Replaces the file atomically, if anything has changed.
    result Flush();

private:
    using Section = std::map<std::string, std::string>;

    void _parse(std::string_view text);

    std::string _path;
    std::map<std::string, Section> _sections;
    bool _isChanged = false;
};

} // namespace Tizen::Io
