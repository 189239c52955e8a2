#include "math/Scalar.h"
#include "samples/builders/Builder.h"
#include "tools/builder/part/EmitterLibrary.h"

#include <algorithm>
#include <cmath>

// The sample's two particle effects. Scripts create them by the prefixes "spark_burst" and "glow_trail".
namespace samples {
namespace {

using builder::EmitterDescription;

/// 1 at the centre, and smoothly down to 0 at a distance of 1.
float falloff(float x, float y) {
    float const inside = std::max(1 - std::hypot(x, y), 0.0f);
    return inside * inside * (3 - 2 * inside);
}

void paintAtlas(builder::AtlasBuilder& atlas) {
    atlas.addFrame("glow", 64, [](float x, float y) {
        return gfx::Color{1, 1, 1, std::pow(falloff(x, y), 1.5f)};
    });
    atlas.addFrame("spark", 48, [](float x, float y) { return gfx::Color{1, 1, 1, falloff(3 * x, y)}; });
}

/// A fifth of a second of sparks, which fly out in all directions, cool down and fall.
EmitterDescription sparks() {
    EmitterDescription emitter("spark_burst_sparks", "spark");
    emitter.playType = part::TimeController::Playing;
    emitter.playTo = 0.2f;
    emitter.intensity = 500;
    emitter.spread = -2 * math::pi;
    emitter.speed = 2;
    emitter.speedDisp = 2.5f;
    emitter.accel = EmitterDescription::constant(-2);
    emitter.gravity = 3;
    emitter.timeLife = 0.45f;
    emitter.timeLifeDisp = 0.4f;
    emitter.width = emitter.height = 0.3f;
    emitter.scaleMin = 0.6f;
    emitter.scaleParticles = true;
    emitter.orientOnSpeed = true;
    emitter.isAdditive = true;
    emitter.green = {{0, 0.95f}, {1, 0.35f}};
    emitter.blue = {{0, 0.7f}, {0.4f, 0.15f}, {1, 0}};
    emitter.alpha = {{0, 1}, {0.6f, 1}, {1, 0}};
    return emitter;
}

/// The soft light at the heart of the burst.
EmitterDescription flash() {
    EmitterDescription emitter("spark_burst_flash", "glow");
    emitter.playType = part::TimeController::Playing;
    emitter.playTo = 0.1f;
    emitter.intensity = 35;
    emitter.timeLife = 0.4f;
    emitter.width = emitter.height = 2;
    emitter.color = 0xA0FFC070;
    emitter.scaleParticles = true;
    emitter.isAdditive = true;
    emitter.scale = {{0, 0.4f}, {0.3f, 1}, {1, 1.1f}};
    emitter.alpha = {{0, 1}, {1, 0}};
    return emitter;
}

/// Runs until it is stopped, and leaves a fading streak behind a node that moves.
EmitterDescription glowTrail() {
    EmitterDescription emitter("glow_trail", "glow");
    emitter.intensity = 220;
    emitter.spread = -2 * math::pi;
    emitter.speed = 0.1f;
    emitter.speedDisp = 0.25f;
    emitter.gravity = -0.4f;
    emitter.timeLife = 0.5f;
    emitter.timeLifeDisp = 0.2f;
    emitter.width = emitter.height = 0.6f;
    emitter.scaleMin = 0.7f;
    emitter.color = 0x5860B0FF;
    emitter.scaleParticles = true;
    emitter.isAdditive = true;
    emitter.scale = {{0, 1}, {1, 0.25f}};
    emitter.alpha = {{0, 1}, {1, 0}};
    return emitter;
}

void buildEmitters(Folders const& folders) {
    builder::EmitterLibrary library;
    paintAtlas(library.atlas);
    library.emitters = {flash(), sparks(), glowTrail()};
    library.writeCompiled(folders.data);
}

Builder const emitters(buildEmitters);

} // namespace
} // namespace samples
