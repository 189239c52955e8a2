#pragma once

#include "game/ap/ActionPoint.h"

namespace ap::generator {

/// Always ready. The point appears at its first update.
class InstantGenerator final : public IGenerator {
public:
    ComponentCode getCode() const override { return PG_INSTANT; }
    void reset() override { _started = false; }
    bool isReady() const override { return true; }

    void update(float) override {
        if (!std::exchange(_started, true)) {
            _point->startAppearing();
        }
    }

private:
    bool _started = false;
};

} // namespace ap::generator
