#include "fs/DrivePack.h"

#include "str/CString.h"

namespace fs {
namespace {

/// Only bits of the low byte, which describe the medium and route no operation.
constexpr uint32_t packFlags = 185;
constexpr uint32_t packVersion = 2404;

} // namespace

int DRIVE_PACK::AcceptsPath(char const* path) {
    return str::equalsI(std::string_view(path).substr(0, _name.size()), _name) ? 1 : 0;
}

bool DRIVE_PACK::GetInfo(uint32_t* flags, uint32_t* version) {
    *flags = packFlags;
    *version = packVersion;
    return true;
}

} // namespace fs
