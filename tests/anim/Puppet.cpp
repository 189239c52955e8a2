/*
 * Builds the test figure in two stages. The constructor makes the bones, the hand and three clips
 * of one second; finish adds the filters, blends and state machine that play them, and completes
 * the mesh at the end. The image it returns is a member of the Puppet, so a caller must not keep
 * the reference longer than the Puppet.
 */
#include "tests/anim/Puppet.h"

namespace anim::test {

using builder::BoneMotion;

Puppet::Puppet() {
    auto& hip = mesh.addNode("hip", mesh.root());
    auto& arm = mesh.addNode("arm", hip, math::translationMatrix(armOffset));
    animation.addBone("hip", hip);
    animation.addBone("arm", arm);
    animation.addAttribute("red", mesh.addSubMesh("hand", arm, builder::box(1, 1, 1)), redOffset);

    auto const walking = [](float t) { return BoneMotion{.offset = {2 * t, 0, 0}}; };
    auto const running = [](float t) {
        return BoneMotion{.offset = {6 * t, 0, 0}, .scale = math::Vector3(1, 1, 1) * (1 + t)};
    };
    // At Y = 100 the hip gives away a filter that lets the wrong channel of "wave" through.
    auto const lifted = [](float) { return BoneMotion{.offset = {0, 100, 0}}; };
    auto const waving = [](float t) { return BoneMotion{.rotation = builder::turn(math::vUnitZ, 90 * t)}; };
    walk = &animation.addClip("walk", {.bones = {{"hip", walking}}, .frameRate = 4, .isQuantized = true});
    run = &animation.addClip("run", {.bones = {{"hip", running}}, .frameRate = 4, .isQuantized = true});
    wave = &animation.addClip("wave", {.bones = {{"hip", lifted}, {"arm", waving}},
                                       .extras = {{"red", [](float t) { return 1 - t; }}},
                                       .events = {{"done", {{1, 1}}}},
                                       .frameRate = 8,
                                       .isQuantized = true});
}

builder::Image& Puppet::finish() {
    auto const speed = animation.addParameter("speed", 0.25f);
    auto& layer = animation.filter(animation.play(*wave), {"arm", "red"});
    auto& body = animation.filter(animation.loop(*walk), {"hip"});
    auto& machine = animation.stateMachine();
    animation.addState(machine, "move", &animation.blend(animation.loop(*walk), animation.loop(*run), speed));
    // The filters have no channel in common, so the weight of 0.5 halves nothing: a channel found
    // in one pose alone passes unweighted.
    animation.addState(machine, "greet", &animation.blend(body, layer, 0.5f));
    animation.addTransition(machine, "move", "greet", {.mixTime = 0.5f});
    animation.addTransition(machine, "greet", "move", {.event = "done", .isAutomatic = true});
    animation.finish(machine, mesh.finish());
    return image;
}

} // namespace anim::test
