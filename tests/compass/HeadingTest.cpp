/*
 * Feeds sensor samples or plain readings to the compass and checks the heading it shows under the
 * different filter settings. Samples pass through the sensor callback into the compass's history,
 * from which the current reading is smoothed or, during a pan, taken raw, and then interpolated
 * for a chosen moment. The moments are computed from the tick of the last sample, so no test has
 * to wait. Angles are compared round the circle wherever a seam may lie between them.
 */
#include "apps/compass/Compass.h"
#include "tests/support/installation/Installation.h"

#include <cmath>
#include <random>

using namespace compass;
using namespace Tizen::Uix::Sensor;

namespace {

// The filter switches are static and outlive a test, so the constructor turns them all on again.
// Its body runs after the compass has been constructed, so the strings are written only then.
struct Heading : support::Installation {
    Heading() {
        root.write("res/strings.ini", "[Strings]\nIDS_NORTH=N\nIDS_EAST=E\nIDS_SOUTH=S\nIDS_WEST=W\n");
        useFilters(true, true, true);
    }

    static void useFilters(bool interpolation, bool normalization, bool panningDetection) {
        Compass::UseInterpolation = interpolation;
        Compass::UseNormalization = normalization;
        Compass::UsePanningDetection = panningDetection;
    }

    void store(std::vector<double> const& headings) {
        compass.ResetHistory();
        for (double const heading : headings) {
            compass.AddReading(heading);
        }
    }

    /// As the tilt sensor reports it.
    void face(double heading) {
        // The azimuth is half a turn away from the heading: 10 is sent as 190. Adding 3600 keeps
        // the operand of fmod positive for the negative headings used here, so -310 becomes 3470
        // and then 230.
        auto const azimuth = static_cast<float>(std::fmod(heading + 180 + 3600, 360));
        compass.OnDataReceived(SensorType::Tilt, {SensorType::Tilt, {azimuth, 0, 0}}, Result::Success);
    }

    double readAfter(int milliseconds) {
        return compass.Interpolate(compass.GetLastSampleTick() + milliseconds);
    }
    // The remainder lies between -180 and 180, so 359 and 1 are 2 apart rather than 358.
    static double between(double a, double b) { return std::abs(std::remainder(a - b, 360)); }

    UiApp app;
    Compass compass;
};

} // namespace

TEST_F(Heading, AFullTurnNeverJumpsUnderAnyFilterSetting) {
    testing::internal::CaptureStderr();
    // The three bits of the counter run through all eight combinations of the filters.
    for (int filters = 0; filters < 8; ++filters) {
        for (double const step : {0.7, -0.7, 3.0, -3.0}) {
            SCOPED_TRACE(testing::Message() << "filters " << filters << ", step " << step);
            useFilters(filters & 1, filters & 2, filters & 4);
            compass.ResetHistory();
            double previous = 90;
            // More than a full turn either way from 90, so the heading crosses both 0 and 180,
            // where the azimuth wraps.
            for (double heading = 90; std::abs(heading - 90) < 400; heading += step) {
                face(heading);
                for (int const elapsed : {0, 20, 40}) {
                    double const reading = readAfter(elapsed);
                    ASSERT_TRUE(reading >= 0 && reading < 360) << reading;
                    ASSERT_LE(between(reading, previous), 1.5 * std::abs(step)) << "at " << heading;
                    ASSERT_LE(between(reading, heading), 10 * std::abs(step))
                        << "an average lags half the history";
                    // A text ending in a space has no direction name, so every reading has to fall
                    // into a named sector.
                    ASSERT_FALSE(Compass::GetHeadingText(reading, 1).EndsWith(" ")) << reading;
                    previous = reading;
                }
            }
        }
    }
    testing::internal::GetCapturedStderr();
}

TEST_F(Heading, ASlowNoisyTurnNeverLeapsUnderAnyFilterSetting) {
    constexpr double noise = 0.25;
    constexpr int samplesAtRest = 40;
    testing::internal::CaptureStderr();
    for (int filters = 0; filters < 8; ++filters) {
        for (double const step : {0.9, -0.9, 1.0}) {
            SCOPED_TRACE(testing::Message() << "filters " << filters << ", step " << step);
            useFilters(filters & 1, filters & 2, filters & 4);
            compass.ResetHistory();
            // Seeded anew for each setting, so all of them meet the same noise.
            std::minstd_rand random(1);
            std::normal_distribution<double> error(0, noise);
            double previous = 0;
            for (int i = 0; i < 400; ++i) {
                // The heading rests for 40 samples, so that the history holds only noise when the
                // turn begins.
                face(std::max(i - samplesAtRest, 0) * step + error(random));
                for (int const elapsed : {0, 20, 40}) {
                    double const reading = readAfter(elapsed);
                    ASSERT_LE(between(reading, previous), 4) << "sample " << i;
                    previous = reading;
                }
            }
        }
    }
    testing::internal::GetCapturedStderr();
}

TEST_F(Heading, NormalizationSteadiesANoisyRestingHeadingAlsoOnTheSeams) {
    for (double const resting : {0.0, 77.0, 180.0}) {
        auto const worstError = [&](bool normalization) {
            useFilters(false, normalization, true);
            compass.ResetHistory();
            std::minstd_rand random(1);
            double worst = 0;
            for (int i = 0; i < 200; ++i) {
                face(resting + std::uniform_real_distribution(-2.0, 2.0)(random));
                // The first 20 samples are left out of the worst error, as the history is still
                // filling.
                worst = i < 20 ? 0 : std::max(worst, between(readAfter(0), resting));
            }
            return worst;
        };
        // Shows that the noise of up to 2 degrees does come through unfiltered; otherwise the next
        // check would prove little.
        EXPECT_GT(worstError(false), 1.9);
        EXPECT_LT(worstError(true), 1.1) << resting;
    }
}

TEST_F(Heading, SmoothingDropsOutliersAndReducesEveryResult) {
    // Readings may exceed a full turn, and the results are reduced: 410 is shown as 50. With two
    // readings the newest counts, 530 - 360 = 170. In the last case 539 stands for 179, so the
    // mean with 181 is 180.
    std::pair<std::vector<double>, double> const cases[] = {
        {{}, 0},
        {{100, 530}, 170},
        {{100, 100, 100, 130}, 100},
        {{400, 410, 420}, 50},              // Too few inliers: the plain mean.
        {{100, 100.4, 99.6, 100.1}, 100.1}, // Hardly any noise: the newest.
        {{539, 181, 539, 181, 539, 181}, 180},
    };
    useFilters(true, true, false);
    for (auto const& [headings, reading] : cases) {
        store(headings);
        EXPECT_NEAR(compass.GetCurrentReading(), reading, 1e-9) << testing::PrintToString(headings);
    }
    store({539.75, 180.25, 539.75, 180.25});
    // The tolerance admits the newest reading, 180.25, as well as the mean.
    EXPECT_NEAR(compass.GetCurrentReading(), 180, 0.25);
}

TEST_F(Heading, APanIsFollowedRawAndItsEndEmptiesTheHistory) {
    store({359, 1, 3});
    // The rate is the mean change between neighbours, taken round the circle: 359 to 1 and 1 to 3
    // are 2 each.
    EXPECT_DOUBLE_EQ(compass.GetPanRate(), 2);
    EXPECT_DOUBLE_EQ(readAfter(5), 3);
    // During the pan the reading runs on beyond the newest sample, here by 0.8.
    EXPECT_DOUBLE_EQ(readAfter(20), 3.8);

    compass.AddReading(3);
    compass.AddReading(3);
    int count = 2;
    EXPECT_THAT(compass.GetHistoryN(count), testing::ElementsAre(3, 3));
    // The changes are now 2, 2, 0 and 0, so the mean is 1, and the pan still goes on.
    EXPECT_DOUBLE_EQ(compass.GetPanRate(), 1);
    compass.AddReading(3);
    EXPECT_DOUBLE_EQ(compass.GetCurrentReading(), 3);
    EXPECT_EQ(compass.GetHistoryN(count).size(), 2u) << "it ends well below the rate that began it";
    compass.AddReading(3);
    compass.AddReading(3.5);
    // The newest reading is shown even as the history is emptied, so the heading doesn't fall
    // back.
    EXPECT_DOUBLE_EQ(compass.GetCurrentReading(), 3.5);
    EXPECT_TRUE(compass.GetHistoryN(count).empty());
    // The count is passed by reference and comes back as the number of readings delivered.
    EXPECT_EQ(count, 0);
}

TEST_F(Heading, OnlyTheSelectedSensorCounts) {
    SensorData const field(SensorType::Magnetic, {30, 0, -40});
    face(10);
    compass.OnDataReceived(SensorType::Magnetic, field, Result::Success);
    EXPECT_DOUBLE_EQ(compass.GetCurrentReading(), 10);
    compass.useMagnetic = true;
    // The same sample that was ignored above now counts, while the tilt that follows it no longer
    // does.
    compass.OnDataReceived(SensorType::Magnetic, field, Result::Success);
    face(20);
    EXPECT_DOUBLE_EQ(compass.GetCurrentReading(), 90);
}

TEST_F(Heading, TextShowsTheAngleAsGiven) {
    // Fractions are cut off, not rounded. The sector of N starts at 348.75 and ends just before
    // 371.25, and since the angle isn't reduced, -5 still has a name and 371.25 has none.
    std::pair<double, char const*> const cases[] = {{30, "30° N NE"},   {95.7, "95° E"}, {247, "247° W SW"},
                                                    {348.75, "348° N"}, {-5, "-5° N"},   {371.25, "371° "}};
    for (auto const& [heading, text] : cases) {
        EXPECT_EQ(Compass::GetHeadingText(heading, 1).ToUtf8(), text);
    }
    EXPECT_EQ(Compass::GetHeadingText(30, 0).ToUtf8(), "30°");
}
