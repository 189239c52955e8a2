/*
 * Polls variables through pointers and checks the figures that come out, first as single values,
 * then as a text table, then as pixels. `valuesOf` reads one `Statistic` column by column. The
 * fixture's tests register `draws` and `time` through `add`. Samples are read from the variables
 * themselves, so a test must set a variable before the `sample` or `update` that is to see it.
 */
#include "stats/StatManager.h"

#include "font3/FontLibrary.h"
#include "tests/support/gl/GlScreen.h"

using namespace stats;
using testing::ElementsAre;

namespace {

std::vector<std::string> valuesOf(IStatistic const& statistic) {
    std::vector<std::string> texts;
    for (Flag const column : {ColumnCurrent, ColumnAverage, ColumnMin, ColumnMax, ColumnDiff}) {
        // Eight bytes hold seven characters and the terminator, so longer values arrive cut:
        // 2000000000 becomes "2000000".
        char text[8];
        statistic.getText(text, column);
        texts.push_back(text);
    }
    return texts;
}

TEST(Statistic, AveragesTheLastTenSamplesAndRemembersTheExtremesUntilItIsCleared) {
    int value = 100;
    Statistic<int> statistic("name", &value, AllColumns, "%d");
    EXPECT_THAT(valuesOf(statistic), testing::Each("-"));
    statistic.sample();
    EXPECT_THAT(valuesOf(statistic), ElementsAre("100", "100", "100", "100", "-"));
    for (value = -1; value >= -10; --value) {
        statistic.sample();
    }
    // After eleven samples, 100 has left the average but is still the maximum. The last ten add up
    // to -55, and -55 / 10 is -5 in whole numbers. The difference is -10 - -9 = -1.
    EXPECT_THAT(valuesOf(statistic), ElementsAre("-10", "-5", "-10", "100", "-1"));

    statistic.clear();
    // Two of these add up to 4,000,000,000, more than a 32-bit `int` holds, so the average also
    // shows that the sum doesn't overflow.
    value = 2'000'000'000;
    statistic.sample();
    statistic.sample();
    EXPECT_THAT(valuesOf(statistic), ElementsAre("2000000", "2000000", "2000000", "2000000", "0"));
}

class Statistics : public testing::Test {
protected:
    template <class T>
    IStatistic* add(char const* group, char const* name, T& variable, uint32_t flags,
                    char const* format = "%u") {
        // The manager takes ownership. A null result means that it refused the statistic.
        return manager.add(group, std::make_unique<Statistic<T>>(name, &variable, flags, format));
    }

    /// The table's rows, from its left edge.
    std::vector<std::string> table() const {
        std::vector<std::string> rows;
        manager.layOut([&](int column, int row, std::string_view text, gfx::Argb) {
            if (row >= Table::top) {
                // With `Table::top` at 1, text in row 3 goes to index 2 and needs three rows,
                // which is what a size of `row` gives.
                rows.resize(std::max<size_t>(rows.size(), row), std::string(Table::width, ' '));
                rows[row - Table::top].replace(column - Table::left, text.size(), text);
            }
        });
        return rows;
    }

    support::GlScreen screen{1000, 840};
    StatManager manager;
    unsigned draws = 0;
    float time = 1.5f;
};

TEST_F(Statistics, AreSampledEverySecondAndShownInGroups) {
    add("", "a name that is too long for its column", time, ColumnCurrent, "%.2f ms");
    add("Render", "draws", draws, AllColumns | ResetAfterSample);
    add("RENDER", "time", time, ColumnMin | ColumnMax, "%g");
    // Every second update takes a sample. The first sees 1 + 2 = 3 and resets `draws` to 0, the
    // next sees 3 + 4 = 7, and the last frame's 5 is not sampled. Hence the average 5 and the
    // difference 4.
    for (unsigned frame = 1; frame <= 5; ++frame) {
        draws += frame;
        manager.update(0.5f);
    }
    EXPECT_THAT(table(), testing::IsEmpty());

    // This touch makes the table appear. "Render" and "RENDER" are one group under the first
    // spelling, the empty group has no heading, and a statistic with only a current value has it
    // centred across all value columns.
    manager.touch({0.02f, 0.02f});
    EXPECT_THAT(
        table(),
        ElementsAre(
            "+----------------------------------------------------------------------------------------+",
            "!            Title            !  Current  !  Average  !    Min    !    Max    !   Diff   !",
            "!a name that is too long for i!                         1.50 ms                          !",
            "!Render                                                                                  !",
            "!draws                        !     7     !     5     !     3     !     7     !    4     !",
            "!time                         !     -     !     -     !    1.5    !    1.5    !    -     !",
            "+----------------------------------------------------------------------------------------+"));

    manager.touch({0.98f, 0.02f});
    EXPECT_THAT(valuesOf(*manager.find(&draws)), testing::Each("-"));
}

TEST_F(Statistics, AreLimitedAndAnEmptyGroupMakesRoom) {
    // One statistic in each group uses up the groups. All of them watch `draws`, so `find` returns
    // one of these, and removing it empties its group and frees a place for "more".
    for (size_t index = 0; index < StatManager::maxGroups; ++index) {
        ASSERT_TRUE(add(std::to_string(index).c_str(), "", draws, AllColumns));
    }
    EXPECT_FALSE(add("more", "", time, AllColumns));
    manager.remove(manager.find(&draws));
    for (size_t index = 0; index < StatManager::maxStatisticsInGroup; ++index) {
        ASSERT_TRUE(add("more", "", time, AllColumns));
    }
    EXPECT_FALSE(add("more", "", time, AllColumns));
}

TEST_F(Statistics, AreDrawnInCellsOfTheScreen) {
    font3::FontLibrary::instance()->setViewport(screen.device().getViewport());
    add("Render", "draws", draws, AllColumns);
    manager.setVisible(true);
    manager.render();

    support::Picture const picture = screen.capture();
    auto const inkInRow = [&](int row, support::Rgb color) {
        return picture.count(color, {50, row * 20, 900, 20}, 100);
    };
    EXPECT_GT(inkInRow(1, {255, 255, 0}), 90);
    EXPECT_GT(inkInRow(2, {255, 255, 255}), 30);
    EXPECT_GT(inkInRow(3, {255, 0, 0}), 6);
    EXPECT_EQ(inkInRow(3, {255, 255, 255}), 0);
    // One group with one statistic makes five rows, borders included. From row 1 on they end at y
    // = 6 * 20 = 120, and everything below must stay black.
    EXPECT_EQ(picture.count({0, 0, 0}, {0, 120, 1000, 100}), 1000 * 100);
}

} // namespace
