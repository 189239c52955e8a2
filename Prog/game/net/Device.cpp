/*
 * Reads the device name from the platform's settings.
 */
#include "game/net/Device.h"

#include "os/tizen/Tackle.h"
#include "platform/system/SettingInfo.h"

namespace net {

void getDeviceName(char* buffer, size_t size) {
    using Tizen::System::SettingInfo;
    Tizen::Base::String name;
    SettingInfo::GetValue(SettingInfo::DeviceName, name);
    // One byte stays free for the terminator: a size of 8 takes 7 bytes.
    size_t const length = os::tizen::Tackle::unsafe_utf8String(name).view().copy(buffer, size - 1);
    buffer[length] = '\0';
}

} // namespace net
