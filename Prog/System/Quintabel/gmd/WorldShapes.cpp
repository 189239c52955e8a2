/*
 * Turns shapes into line vertices, which are appended to the caller's wire and not yet drawn. The
 * upright shapes and the ellipsoid take their circles from the angle table, where `stepsPerTurn`
 * steps make a turn; the ball and the capsule compute arcs from two perpendicular vectors. A strip
 * can't be interrupted, so its points are ordered to end each part where the next can go on, while
 * a list spends two vertices on each line. A whole shape must fit in `Wire::capacity`.
 */
#include "gmd/WorldShapes.h"

#include "gmd/AngleTable.h"

namespace gmd {
namespace {

using math::Vector3;

constexpr int capsuleSides = 8;
constexpr float capsuleSideAngle = 2 * math::pi / capsuleSides;
/// Of a meridian, from the equator to a pole.
constexpr int capSegments = 4;
constexpr float capSegmentAngle = math::pi / 2 / capSegments;
// Compared with a squared length, so ends closer than about 0.0001 count as one point.
constexpr float leastSquaredCapsuleLength = 9.999999e-9f;

Vector3 onLevelCircle(Vector3 const& centre, float radius, int step) {
    return centre + Vector3(cosineOfStep(step), 0, sineOfStep(step)) * radius;
}

/// Turns from `first` towards `second`, which are perpendicular and of one length.
Vector3 turned(Vector3 const& first, Vector3 const& second, float angleStep, int steps) {
    float const angle = angleStep * static_cast<float>(steps);
    // No steps give `first`, a quarter turn gives `second`; with four steps to the quarter, two
    // give about 0.707 of each.
    return first * std::cos(angle) + second * std::sin(angle);
}

/// Meridians and parallels around the z axis.
void addBallLines(Wire& wire, Vector3 const& centre, float radius) {
    auto const point = [&](int side, int segment) {
        Vector3 const outward = turned(math::vUnitX, math::vUnitY, capsuleSideAngle, side);
        return centre + turned(math::vUnitZ, outward, capSegmentAngle, segment) * radius;
    };
    for (int side = 0; side < capsuleSides; ++side) {
        // Segment 0 is the pole at +z, 4 the equator and 8 the other pole. The loops add 8 * 8 * 4
        // = 256 vertices.
        for (int segment = 0; segment < 2 * capSegments; ++segment) {
            Vector3 const crossing = point(side, segment);
            // From each crossing one line follows the parallel and one the meridian. At the first
            // pole the parallel's line has no length.
            wire.add({point(side + 1, segment), crossing, crossing, point(side, segment + 1)});
        }
    }
}

void addQuarterArcLines(Wire& wire, Vector3 const& centre, Vector3 const& start, Vector3 const& end) {
    Vector3 previous = centre + start;
    for (int segment = 1; segment <= capSegments; ++segment) {
        Vector3 const point = centre + turned(start, end, capSegmentAngle, segment);
        wire.add({point, previous});
        previous = point;
    }
}

} // namespace

void addBoxLines(Wire& wire, math::Matrix43 const& transform, Vector3 const& halfExtents) {
    // Around a face that is square to the x axis.
    constexpr int cornerCount = 4;
    // Neighbouring corners differ in one coordinate, so the lines are edges and not diagonals. The
    // remainder in `corner` leads from index 3 back to 0.
    constexpr float ys[cornerCount] = {-1, -1, 1, 1};
    constexpr float zs[cornerCount] = {-1, 1, 1, -1};
    auto const corner = [&](float x, int index) {
        index %= cornerCount;
        return math::transformPoint(Vector3(x, ys[index], zs[index]) * halfExtents, transform);
    };
    for (float const x : {-1.0f, 1.0f}) {
        for (int index = 0; index < cornerCount; ++index) {
            wire.add({corner(x, index), corner(x, index + 1)});
        }
    }
    for (int index = 0; index < cornerCount; ++index) {
        wire.add({corner(-1, index), corner(1, index)});
    }
}

void addEllipsoidStrip(Wire& wire, Vector3 const& centre, Vector3 const& radii) {
    for (int azimuth = 0; azimuth < stepsPerTurn; ++azimuth) {
        for (int polar = 0; polar <= stepsPerTurn / 2; ++polar) {
            // Polar step 0 is the top, where the circle has radius 0. Stretching by the radii
            // comes last, while the point is still relative to the centre.
            Vector3 const unit = onLevelCircle({0, cosineOfStep(polar), 0}, sineOfStep(polar), azimuth);
            wire.add(centre + unit * radii);
        }
    }
}

void addCylinderStrip(Wire& wire, Vector3 const& base, float radius, float height) {
    Vector3 const up(0, height, 0);
    for (int step = 1; step <= stepsPerTurn; ++step) {
        Vector3 const previous = onLevelCircle(base, radius, step - 1);
        Vector3 const current = onLevelCircle(base, radius, step);
        // Along the base, up, back along the top, then diagonally down to `current`, where the
        // next step begins.
        wire.add({previous, current, current + up, previous + up, current});
    }
}

void addConeStrip(Wire& wire, Vector3 const& base, float radius, float height) {
    Vector3 const apex = base + Vector3(0, height, 0);
    for (int step = 1; step <= stepsPerTurn; ++step) {
        Vector3 const current = onLevelCircle(base, radius, step);
        // The line to the apex is drawn twice, since the strip must return to the rim for the next
        // step.
        wire.add({onLevelCircle(base, radius, step - 1), current, apex, current});
    }
}

void addCapsuleLines(Wire& wire, Vector3 const& from, Vector3 const& to, float radius) {
    // Ends that coincide give no direction to normalize.
    if (math::lengthSquared(to - from) < leastSquaredCapsuleLength) {
        addBallLines(wire, from, radius);
        return;
    }
    // Row 1 is the direction of the capsule; rows 0 and 2 span the plane of its rims.
    math::Matrix43 const frame = math::rotationFromTo(math::vUnitY, math::normalized(to - from));
    Vector3 const pole = frame.rows[1] * radius;
    for (int side = 0; side < capsuleSides; ++side) {
        Vector3 const rim = turned(frame.rows[0], frame.rows[2], capsuleSideAngle, side) * radius;
        Vector3 const nextRim = turned(frame.rows[0], frame.rows[2], capsuleSideAngle, side + 1) * radius;
        wire.add({from + rim, to + rim, from + rim, from + nextRim, to + rim, to + nextRim});
        addQuarterArcLines(wire, to, rim, pole);
        // The negated pole makes this cap bulge away from the other end. Each side takes 6 + 2 * 8
        // = 22 vertices, 176 in all.
        addQuarterArcLines(wire, from, rim, -pole);
    }
}

} // namespace gmd
