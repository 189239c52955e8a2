#pragma once

#include "cstl/RefObject.h"

namespace swf {

/// Tells an event that has waited in a queue whether its controller still exists. The instance shares it with
/// those events, so it outlasts the instance. Only the UI thread touches the flag.
struct InstanceLife final : cstl::RefObject {
    bool isOver = false;
};

} // namespace swf
