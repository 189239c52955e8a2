#pragma once

#include "cstl/Singleton.h"

#include <cstdint>
#include <memory>

namespace debug {

/// A scratch word that a developer can watch and change from a debugger. No module uses it.
class Helper : public cstl::Singleton<Helper> {
private:
    std::unique_ptr<uint32_t> _scratch = std::make_unique<uint32_t>();
};

} // namespace debug
