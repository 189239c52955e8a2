/*
 * Checks that both helpers end with the scope that made them: the singleton, and a gauge deleted
 * through a base pointer, whose destructor clears the flag it refers to.
 */
#include "debug/Helper.h"
#include "debug/Indicator.h"

#include <gtest/gtest.h>

TEST(DebugHelpers, LiveAsLongAsTheirMakerWants) {
    struct Gauge final : debug::BaseIndicator {
        Gauge(size_t sampleCount, bool& isAlive) : BaseIndicator(sampleCount), isAlive(isAlive = true) {
            _samples.back() = 1;
        }
        ~Gauge() override { isAlive = false; }
        bool& isAlive;
    };
    bool isAlive = false;
    {
        cstl::ScopedSingleton<debug::Helper> const helper;
        std::unique_ptr<debug::Indicator> const gauge = std::make_unique<Gauge>(16, isAlive);
        EXPECT_TRUE(debug::Helper::instance() && isAlive);
    }
    EXPECT_FALSE(debug::Helper::instance() || isAlive);
}
