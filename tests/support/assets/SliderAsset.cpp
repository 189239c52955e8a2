/*
 * Builds a complete asset in memory and returns it as the bytes of a data file. All parts go into
 * one `image`: node, submesh and camera, then the optional light and effect links. `finish` has to
 * come before `animate`, which needs the mesh that it returns, and the image becomes a file only
 * when everything is in it.
 */
#include "tests/support/assets/SliderAsset.h"

#include "tools/builder/DataFile.h"
#include "tools/builder/anim/AnimationBuilder.h"
#include "tools/builder/asset/AssetBuilder.h"

namespace support {
namespace {

void animate(builder::Image& image, gfx::SceneNode& block, mesh::Mesh& mesh) {
    builder::AnimationBuilder animation(image);
    animation.addBone("block", block);
    builder::BoneMotion const end = {.offset = {2, 0, 0}};
    auto& rest = animation.addClip("rest", {.frameRate = 2});
    // The block reaches x = 2 at 0.2 s, frame 2 at 10 frames per second, and the clip runs for
    // another 0.2 s without a further key. The event's span begins on arrival and ends 0.1 s
    // before the clip does.
    auto& slide =
        animation.addClip("slide", {.duration = 0.4f,
                                    .bones = {{"block", builder::keyframes({{0, {}}, {0.2f, end}})}},
                                    .events = {{"arrived", {{0.2f, 0.3f}}}},
                                    .frameRate = 10});
    auto& machine = animation.stateMachine();
    animation.addState(machine, "rest", &animation.loop(rest));
    animation.addState(machine, "slide", &animation.play(slide));
    // No transition leads back to "rest".
    animation.addTransition(machine, "rest", "slide");
    animation.finish(machine, mesh);
}

} // namespace

builder::Bytes sliderAsset(std::string const& path, SliderOptions const& options) {
    builder::Image image;
    builder::AssetBuilder slider(image, "slider");
    gfx::SceneNode& block = slider.addNode("block", slider.root());
    slider.addSubMesh("face", block, builder::rectangle(1, 1), {.color = {1, 0, 0, 1}});

    gfx::camera::SceneCamera camera(slider.addNode("eye", slider.root(), math::translationMatrix({0, 0, 10})),
                                    1, 1);
    camera.projection = camera.Orthographic;
    // Eight units across, seen from x = 0, reach from -4 to 4, so the block is in view at both
    // ends of its slide.
    camera.size = 8;
    slider.addCamera("front", camera);

    if (options.hasLight) {
        slider.addLight("green", {gfx::light::LightSource::Ambient, slider.root(), {0, 1, 0, 1}});
    }
    if (options.hasEffects) {
        slider.addVfxLink("block", block, "fire_big");
        slider.addVfxLink("block", block, "smoke");
        slider.addVfxLink("root", slider.root(), "fire_small");
    }
    mesh::Mesh& mesh = slider.finish();
    if (options.isAnimated) {
        animate(image, block, mesh);
    }
    return builder::dataFile(path, image);
}

} // namespace support
