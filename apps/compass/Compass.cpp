/*
 * Keeps the last twenty headings in a ring and works out a reading only when asked. AddReading
 * stores a sample and tells the listener; GetCurrentReading then decides whether to follow a pan
 * or average a rest, and Interpolate carries its result forward in time. Asking is not without
 * effect: both calls update the pan state and the lag, and the end of a pan empties the ring.
 */
#include "apps/compass/Compass.h"

#include "apps/compass/Tools.h"
#include "platform/system/SystemTime.h"

#include <cmath>
#include <numeric>
#include <utility>

namespace compass {

using namespace Tizen::Uix::Sensor;
using Tizen::System::SystemTime;

namespace {

constexpr int sampleMilliseconds = 50;
constexpr double fullCircle = 360;
/// Fewer headings than this tell nothing about rate or noise.
constexpr int fewestToFilter = 3;
constexpr int panWindow = 6;
// In degrees per sample, so 1.0 at 50 ms is 20 degrees a second.
constexpr double panBeginRate = 1.0;
/// Well below the other, or noise would end and begin a slow pan again and again.
constexpr double panEndRate = 0.5;
/// What is left of the smoothing's lag with each sample of a pan.
constexpr double lagDecay = 0.8;
/// With less noise than this, the tilt sensor's newest heading is as good as a mean.
constexpr double negligibleDeviation = 0.5;
constexpr long long shortestInterpolation = 6;

/// The shorter way from one heading to another, from -180 to 180.
double turnBetween(double from, double to) {
    return std::remainder(to - from, fullCircle);
}

float valueOf(SensorData const& data, SensorDataKey key) {
    float value = 0;
    data.GetValue(key, value);
    return value;
}

} // namespace

void Compass::Construct() {
    _sensors.Construct();
    _lastSampleTick = SystemTime::GetTicks();
    CreateSensor();
}

bool Compass::CreateSensor() {
    if (!_sensors.IsAvailable(SensorType::Magnetic)) {
        AppLogException("Magnetic sensor is not available.");
        return false;
    }
    // Both sensors are listened to whatever useMagnetic says, so OnDataReceived can change over
    // without registering again.
    if (IsFailed(_sensors.AddSensorListener(*this, SensorType::Magnetic, sampleMilliseconds, false))) {
        return false;
    }
    if (!_sensors.IsAvailable(SensorType::Tilt)) {
        AppLogException("Tilt sensor is not available.");
        return false;
    }
    return !IsFailed(_sensors.AddSensorListener(*this, SensorType::Tilt, sampleMilliseconds, false));
}

void Compass::OnDataReceived(SensorType type, SensorData const& data, result) {
    if (type == SensorType::Magnetic && useMagnetic) {
        // Y goes in as x and X as y; putting them in order would mirror the heading.
        AddReading(
            HeadingFromXY(valueOf(data, SensorDataKey::MagneticY), valueOf(data, SensorDataKey::MagneticX)));
    } else if (type == SensorType::Tilt && !useMagnetic) {
        // The sensor counts from the south.
        AddReading(valueOf(data, SensorDataKey::TiltAzimuth) + 180.0f);
    }
}

void Compass::AddReading(double heading) {
    _lastSampleTick = SystemTime::GetTicks();
    _currentReading = heading;
    _history[_writeIndex] = heading;
    _writeIndex = (_writeIndex + 1) % historyCapacity;
    _count = std::min(_count + 1, historyCapacity);
    // At rest GetCurrentReading sets the lag anew; in a pan it only shrinks, as from 5 degrees to
    // 4 and then 3.2.
    _lag *= lagDecay;
    if (_listener) {
        _listener->OnNewHeading(heading);
    }
}

void Compass::ResetHistory() {
    _count = 0;
    _writeIndex = 0;
    _lag = 0;
    _history.fill(0);
}

std::vector<double> Compass::GetHistoryN(int& count) const {
    count = std::min(count, _count);
    std::vector<double> headings;
    for (int age = 0; age < count; ++age) {
        headings.push_back(_recent(age));
    }
    return headings;
}

double Compass::GetPanRate() const {
    return _count >= fewestToFilter && UsePanningDetection ? _meanStep(std::min(_count, panWindow)) : 0.0;
}

double Compass::GetCurrentReading() {
    if (_count < fewestToFilter) {
        return Normalize(_currentReading);
    }
    double const rate = GetPanRate();
    // Between the two rates the state stays as it is: 0.7 keeps a pan going but begins none.
    if (Tools::Abs(rate) >= (_isPanning ? panEndRate : panBeginRate)) {
        if (!std::exchange(_isPanning, true)) {
            AppLog("Pan! %f > %f", rate, _currentReading);
        }
    } else if (_isPanning) {
        _isPanning = false;
        AppLog("Pan over!");
        // Headings from the turn would pull the mean back, so the next ones are returned raw until
        // there are three.
        ResetHistory();
    } else {
        _lag = UseNormalization ? _smoothingOffset() : 0;
    }
    return Normalize(_currentReading + _lag);
}

double Compass::Interpolate(long long now) {
    // This may empty the history, so it has to come before the check of _count; _meanStep would
    // otherwise work on cleared slots.
    double const reading = GetCurrentReading();
    long long const elapsed = now - _lastSampleTick;
    if (elapsed < shortestInterpolation || !UseInterpolation || _count < fewestToFilter) {
        return reading;
    }
    return Normalize(reading + _meanStep(fewestToFilter) / sampleMilliseconds * static_cast<double>(elapsed));
}

String Compass::GetHeadingText(double heading, int withDirection) {
    // The sixteen points, and north again. Each letter stands for its string resource.
    constexpr std::string_view points[] = {"N",  "N NE", "NE", "E NE", "E",  "E SE",
                                           "SE", "S SE", "S",  "S SW", "SW", "W SW",
                                           "W",  "W NW", "NW", "N NW", "N"};
    constexpr double degreesPerPoint = 22.5;

    String text = Integer::ToString(static_cast<int>(heading)) + "°";
    if (withDirection < 1) {
        return text;
    }
    text.Append(" ");
    // Half a point is added to centre each on its direction: 30 gives 41.25 / 22.5, so index 1, N
    // NE, and 350 gives 16, the second N.
    int const point = static_cast<int>((heading + degreesPerPoint / 2) / degreesPerPoint);
    for (char const letter : point >= 0 && point < std::ssize(points) ? points[point] : "") {
        char const* const id = letter == 'N'   ? "IDS_NORTH"
                               : letter == 'E' ? "IDS_EAST"
                               : letter == 'S' ? "IDS_SOUTH"
                                               : "IDS_WEST";
        text.Append(letter == ' ' ? " " : Tools::GetResourceText(id));
    }
    return text;
}

float Compass::HeadingFromXY(float x, float y) {
    constexpr double degreesPerRadian = 57.2957795130823;
    // atan2 gives -180 to 180, so the extra full circle in 540 keeps this positive, from 360 to
    // 720.
    auto const heading = static_cast<float>(540.0 - std::atan2(double{y}, double{x}) * degreesPerRadian);
    return static_cast<float>(Normalize(heading));
}

double Compass::Normalize(double angle) {
    double const rest = std::fmod(angle, fullCircle);
    // The second remainder is for a rest so small that adding rounds it to the full circle.
    return rest < 0 ? std::fmod(rest + fullCircle, fullCircle) : rest;
}

// Needs a count of at least 2 and no more than _count. Step by step the seam does no harm: 358, 0,
// 2 gives a mean of 2.
double Compass::_meanStep(int count) const {
    double sum = 0;
    for (int age = 1; age < count; ++age) {
        sum += turnBetween(_recent(age), _recent(age - 1));
    }
    return sum / (count - 1);
}

double Compass::_smoothingOffset() const {
    // Headings on both sides of a seam lie together when they are counted from the newest one.
    std::array<double, historyCapacity> storage;
    std::span const offsets = std::span(storage).first(_count);
    for (int i = 0; i < _count; ++i) {
        // Slots fill from 0 after a reset, so the first _count are the valid ones. With 359 newest
        // after 1 and 3, the offsets are 0, 2 and 4.
        offsets[i] = turnBetween(_currentReading, _history[i]);
    }

    double const mean = std::accumulate(offsets.begin(), offsets.end(), 0.0) / _count;
    double squares = 0;
    for (double const offset : offsets) {
        squares += (mean - offset) * (mean - offset);
    }
    double const deviation = std::sqrt(squares / _count);
    if (!useMagnetic && Tools::Abs(mean) < deviation && deviation < negligibleDeviation) {
        return 0;
    }

    int inliers = 0;
    double inlierSum = 0;
    // Strays are left out of a second mean: offsets 0, 0, 0, 0 and 5 have mean 1 and deviation 2,
    // so the 5 goes and the result is 0.
    for (double const offset : offsets) {
        if (Tools::Abs(mean - offset) <= deviation) {
            ++inliers;
            inlierSum += offset;
        }
    }
    return inliers >= fewestToFilter ? inlierSum / inliers : mean;
}

} // namespace compass
