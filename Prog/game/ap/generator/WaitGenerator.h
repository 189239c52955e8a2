#pragma once

#include "game/ap/generator/IGenerator.h"

namespace ap::generator {

/// Ready once more than its time has passed.
class WaitGenerator final : public IGenerator {
public:
    explicit WaitGenerator(float waitTime) : _waitTime(waitTime) {}

    ComponentCode getCode() const override { return PG_WAIT; }
    void update(float dt) override;
    void reset() override;
    bool isReady() const override { return _ready; }

private:
    float _waitTime;
    float _elapsed = 0;
    bool _ready = false;
};

} // namespace ap::generator
