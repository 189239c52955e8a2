#pragma once

namespace propertyStorage {

/// Named UTF-8 texts that outlast the run. Failures are only logged. UI thread only.
class PropertyStorage {
public:
    virtual ~PropertyStorage() = default;

    /// Null when the property is missing or empty. The text lasts until the next call of this method.
    virtual char const* getProperty(char const* name) = 0;
    /// A null value removes the property. The change is on disk when this returns.
    virtual void setProperty(char const* name, char const* value) = 0;
};

} // namespace propertyStorage
