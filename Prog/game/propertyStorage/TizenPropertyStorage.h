#pragma once

#include "game/propertyStorage/PropertyStorage.h"

#include <string>

namespace propertyStorage {

/// Keeps the properties in the registry of the platform application, which must exist.
class TizenPropertyStorage final : public PropertyStorage {
public:
    char const* getProperty(char const* name) override;
    void setProperty(char const* name, char const* value) override;

private:
    std::string _result;
};

} // namespace propertyStorage
