#pragma once

#include "gfx/SceneNode.h"
#include "tests/anim/Fixtures.h"
#include "tools/builder/gfx/MeshBuilder.h"

namespace anim::test {

/// A mesh with a hip, an arm below it, and a material whose red is animated. Every clip lasts a second.
///
/// - "walk" moves the hip to X = 2, and "run" to X = 6, doubling its size.
/// - "wave" turns the arm by 90 degrees about Z, lifts the hip out of sight, and fades the red out.
///
/// The state "move" blends the first two by the parameter "speed", 0.25. "greet" adds the arm and the red of
/// "wave" to "walk"; it is mixed into over half a second, and returns by itself.
struct Puppet {
    static constexpr math::Vector3 armOffset{0, 1, 0};

    Puppet();

    /// Completes the mesh, which is the root of the image.
    builder::Image& finish();

    builder::Image image;
    builder::MeshBuilder mesh{image, "puppet"};
    builder::AnimationBuilder animation{image};
    uint32_t redOffset = mesh.parameterOffset("diffuseColor");
    Clip* walk;
    Clip* run;
    Clip* wave;
};

} // namespace anim::test
