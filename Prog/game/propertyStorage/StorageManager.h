#pragma once

#include "cstl/Singleton.h"
#include "game/propertyStorage/TizenPropertyStorage.h"

#include <memory>

namespace propertyStorage {

/// The game's one `PropertyStorage`. A start-up step owns it. UI thread only.
class StorageManager : public cstl::Singleton<StorageManager> {
public:
    char const* getProperty(char const* name) { return _storage->getProperty(name); }
    void setProperty(char const* name, char const* value) { _storage->setProperty(name, value); }

private:
    std::unique_ptr<PropertyStorage> const _storage = std::make_unique<TizenPropertyStorage>();
};

} // namespace propertyStorage
