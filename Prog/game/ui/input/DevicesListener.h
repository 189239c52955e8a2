#pragma once

#include "cstl/WeakHandle.h"

#include <cstdint>

namespace ui::input {

/// Hears of controllers that come and go. On the phone none does.
class DevicesListener : public cstl::HandleTarget<DevicesListener> {
public:
    virtual ~DevicesListener() = default;
    virtual void onRealDeviceChange(uint32_t realDevice, bool isConnected) = 0;
};

} // namespace ui::input
