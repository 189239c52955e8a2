#pragma once

#include "cstl/Singleton.h"

namespace input {

/// While it exists, what the screen keyboard signals is posted to the scripts' network listeners, who hear of
/// it in the network manager's next update.
class KeyboardManager : public cstl::Singleton<KeyboardManager> {
public:
    KeyboardManager();
    ~KeyboardManager();
};

} // namespace input
