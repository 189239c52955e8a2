/*
 * Builds solids by turning a profile of radius and height around the vertical axis. `lathe` makes
 * one flat face per side and profile section through `addFace`; `ball` and `crystal` only supply
 * profiles.
 */
#include "samples/builders/Lathe.h"

#include "math/Vector.h"

#include <cmath>
#include <numbers>

namespace samples {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

void addFace(builder::Triangles& solid, ProfilePoint low, ProfilePoint high, float from, float to) {
    float const rise = high.y - low.y;
    float const facing = (from + to) / 2;
    // Perpendicular to the section, at the angle of the face's middle: an upright wall gets a
    // level normal, and a section that runs inwards at one height points straight up. The two
    // points must differ, or there is no direction to normalise.
    math::Vector3 const normal = math::normalized(
        math::Vector3(rise * std::sin(facing), low.radius - high.radius, rise * std::cos(facing)));

    size_t const first = solid.vertices.size();
    // Anticlockwise seen from outside. The corners are not shared with neighbouring faces, which
    // keeps the edges sharp.
    for (auto const& [point, angle] : {std::pair{low, from}, {low, to}, {high, to}, {high, from}}) {
        solid.vertices.push_back({{point.radius * std::sin(angle), point.y, point.radius * std::cos(angle)},
                                  {normal.x, normal.y, normal.z},
                                  {0, 0}});
    }
    for (size_t corner : {0, 1, 2, 0, 2, 3}) {
        // Indices have 16 bits, so a solid can have at most 65536 / 4 = 16384 faces.
        solid.indices.push_back(static_cast<uint16_t>(first + corner));
    }
}

} // namespace

// The profile runs from bottom to top, and from the outside in where it is level; reversed, the
// faces would point inwards. Fewer than two points give an empty solid.
builder::Triangles lathe(std::vector<ProfilePoint> const& profile, int sides) {
    builder::Triangles solid;
    float const step = 2 * pi / sides;
    for (size_t ring = 0; ring + 1 < profile.size(); ++ring) {
        for (int side = 0; side < sides; ++side) {
            addFace(solid, profile[ring], profile[ring + 1], side * step, (side + 1) * step);
        }
    }
    return solid;
}

// The profile goes from pole to pole: ring 0 lies at `-radius`, ring 3 is the equator and ring 6
// the top. That makes 6 * 10 = 60 faces.
builder::Triangles ball(float radius) {
    constexpr int rings = 6;
    std::vector<ProfilePoint> profile;
    for (int ring = 0; ring <= rings; ++ring) {
        profile.push_back({radius * std::sin(pi * ring / rings), -radius * std::cos(pi * ring / rings)});
    }
    return lathe(profile, 10);
}

// Two five-sided pyramids base to base, centred on the origin, so a bone turns it about its own
// middle.
builder::Triangles crystal(float radius, float height) {
    return lathe({{0, -height / 2}, {radius, 0}, {0, height / 2}}, 5);
}

} // namespace samples
