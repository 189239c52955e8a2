#pragma once

#include "crt/Component.h"

namespace timer {

/// The component that sets the clock's zero. The runtime holds a use from its start-up to its end.
class Sentinel : public crt::Component<Sentinel> {
public:
    static constexpr char const* componentName = "Sentinel";

private:
    friend Component;
    Sentinel();
};

} // namespace timer
