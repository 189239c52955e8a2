/*
 * Answers two keys, the screen's width and height, by asking the environment for the screen size
 * on each call; nothing is cached here.
 */
#include "platform/system/SystemInfo.h"

#include "platform/host/Environment.h"

namespace Tizen::System {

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

} // namespace Tizen::System
