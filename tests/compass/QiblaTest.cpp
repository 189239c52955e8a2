/*
 * Checks the bearing and distance to the Qibla against a Python script and at two places where the
 * distance is known. The script is given all places at once and answers with a line for each in
 * the same order.
 */
#include "apps/compass/CompassForm.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <gmock/gmock.h>

#include <cmath>
#include <sstream>

TEST(Qibla, PointsAlongTheGreatCircleNearAndFar) {
    // Mina, Arafat, Jeddah, Taif, Medina, Berlin, Jakarta, New York, Cape Town, Sydney, Lima, Tokyo,
    // Anchorage and the Gulf of Guinea.
    std::vector<std::string> const places = {
        "21.4133,39.8933", "21.3549,39.9841", "21.5433,39.1728", "21.27,40.42",  "24.47,39.61",
        "52.52,13.405",    "-6.2,106.8167",   "40.71,-74.01",    "-33.92,18.42", "-33.87,151.21",
        "-12.05,-77.04",   "35.68,139.69",    "61.22,-149.9",    "0,0"};
    support::PythonPeer oracle("tests/compass/qibla.py", places);
    compass::CompassForm form;
    for (std::string const& place : places) {
        double bearing = 0;
        double distance = 0;
        ASSERT_TRUE(std::istringstream(oracle.readLine()) >> bearing >> distance);
        double const shown =
            form.ComputeQibla(std::stod(place), std::stod(place.substr(place.find(',') + 1)));
        EXPECT_LE(std::abs(std::remainder(shown - bearing, 360)), 1) << place;
        EXPECT_NEAR(static_cast<double>(form.GetQiblaDistance()), distance, 2) << place;
    }
}

TEST(Qibla, HasItsDistanceAtBothEndsOfTheEarth) {
    compass::CompassForm form;
    form.ComputeQibla(21.4225, 39.8261);
    EXPECT_EQ(form.GetQiblaDistance(), 0);
    // The opposite point of the globe is half a circle away: 180 degrees of 60 nautical miles of
    // 1852 metres, or 20003760 metres.
    form.ComputeQibla(-21.4225, 39.8261 - 180);
    EXPECT_NEAR(static_cast<double>(form.GetQiblaDistance()), 180 * 60 * 1852, 2);
}
