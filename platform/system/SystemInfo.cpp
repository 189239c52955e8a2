#include "platform/system/SystemInfo.h"

#include "platform/host/Environment.h"
#include "platform/io/Paths.h"

#include <array>
#include <cstdint>
#include <random>

namespace Tizen::System {
namespace {

std::array<std::uint32_t, 4> installationHash() {
    std::string const identity =
        platform::readWholeFile("/etc/machine-id").value_or("") + platform::environment::appRoot();
    std::array<std::uint32_t, 4> hash;
    std::seed_seq(identity.begin(), identity.end()).generate(hash.begin(), hash.end());
    return hash;
}

} // namespace

result SystemInfo::GetValue(Base::String const& key, int& value) {
    if (key == ScreenWidth) {
        value = platform::environment::screenSize().width;
    } else if (key == ScreenHeight) {
        value = platform::environment::screenSize().height;
    } else {
        return Result::ObjectNotFound;
    }
    return Result::Success;
}

result SystemInfo::GetValue(Base::String const& key, Base::String& value) {
    constexpr int maxLength = 32;
    auto const hash = installationHash();
    if (key == UniqueDeviceId) {
        value = Base::String::Format(maxLength, "%08x%08x%08x%08x", hash[0], hash[1], hash[2], hash[3]);
    } else if (key == WifiMacAddress) {
        // 02 marks an address that no manufacturer gave out.
        value = Base::String::Format(maxLength, "02:00:%02X:%02X:%02X:%02X", hash[0] & 0xFF, hash[1] & 0xFF,
                                     hash[2] & 0xFF, hash[3] & 0xFF);
    } else {
        return Result::ObjectNotFound;
    }
    return Result::Success;
}

} // namespace Tizen::System
