#pragma once

#include "crt/Component.h"
#include "thread/ClockSentinel.h"

namespace tq {

namespace transport {

/// Switch the profiler's transport on, if the command line asks for it, and off. They run before the default
/// pool is built and after it has gone, too early for anything to have registered itself. So the core has
/// weak, empty definitions, which the profiler's replace in a program that links it.
void start();
void stop();

/// The first core component to start and the last to stop. It keeps the clock running for the records' times.
class Sentinel : public crt::Component<Sentinel> {
public:
    static constexpr char const* componentName = "Sentinel";

private:
    friend Component;
    Sentinel() { start(); }
    ~Sentinel() { stop(); }

    crt::ComponentUse<timer::Sentinel> _clock;
};

} // namespace transport

namespace profile {

/// The last core component to start and the first to stop. Thread and memory records need no set-up of their
/// own.
class Sentinel : public crt::Component<Sentinel> {
public:
    static constexpr char const* componentName = "Sentinel";

private:
    friend Component;
    Sentinel() = default;
};

} // namespace profile
} // namespace tq
