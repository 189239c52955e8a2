#include "apps/compass/CompassForm.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <gmock/gmock.h>

#include <sstream>

TEST(Qibla, BearingAndDistanceMatchPythons) {
    // Berlin, Jakarta, New York, Cape Town, Sydney, Lima, Tokyo, Anchorage, the Gulf of Guinea and the Kaaba
    // itself.
    std::vector<std::string> const places = {
        "52.52,13.405",  "-6.2,106.8167", "40.71,-74.01", "-33.92,18.42", "-33.87,151.21",
        "-12.05,-77.04", "35.68,139.69",  "61.22,-149.9", "0,0",          "21.4225,39.8261"};
    support::PythonPeer oracle("tests/compass/qibla.py", places);
    compass::CompassForm form;
    for (std::string const& place : places) {
        double bearing = 0;
        double distance = 0;
        ASSERT_TRUE(std::istringstream(oracle.readLine()) >> bearing >> distance);
        EXPECT_EQ(form.ComputeQibla(std::stod(place), std::stod(place.substr(place.find(',') + 1))), bearing)
            << place;
        EXPECT_NEAR(static_cast<double>(form.GetQiblaDistance()), distance, 2) << place;
    }
    form.ComputeQibla(-21.4225, 39.8261 - 180);
    EXPECT_NEAR(static_cast<double>(form.GetQiblaDistance()), 180 * 60 * 1852, 2)
        << "the far side of the earth";
}
