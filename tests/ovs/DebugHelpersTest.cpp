#include "debug/Helper.h"
#include "debug/Indicator.h"
#include "tests/support/memory/PoolBalance.h"

#include <gtest/gtest.h>

TEST(DebugHelpers, GiveBackWhatTheyOwn) {
    support::PoolBalance balance;
    {
        debug::Helper const helper;
        EXPECT_EQ(debug::Helper::instance(), &helper);
        std::unique_ptr<debug::Indicator> const gauge = std::make_unique<debug::BaseIndicator>(16);
        EXPECT_EQ(balance.liveBlocks(), 3u) << balance.report();
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}
