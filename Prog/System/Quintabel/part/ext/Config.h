#pragma once

#include "crt/Component.h"
#include "mem/Pool.h"

namespace part::ext {

struct ConfigSettings {
    /// Null stands for the default pool.
    mem::PoolPtr pool;
};

/// Holds the pool of the emitter library. Configure it before the library starts: a later change is reported,
/// and waits for the next start, because what was allocated must go back to the same pool.
class Config final : public crt::ConfigurableComponent<Config, ConfigSettings> {
public:
    static constexpr char const* componentName = "Config";

    static void setConfiguration(Configuration const& settings) { configure(settings); }
    static mem::PoolPtr const& getPool();

private:
    friend Component;

    Config();
    ~Config() = default;

    mem::PoolPtr _pool;
};

} // namespace part::ext
