/*
 * Sets up the world that the particle tests run in: a reset random generator, a camera, and one
 * manager with a shared node. A test turns an emitter into params, adds a system, steps time, and
 * then reads particles, quads or the drawn picture.
 */
#include "tests/part/ParticleStage.h"

#include "gfx/tex/CommonTexture.h"

namespace part::test {

Screen::Screen() {
    // The generator is global, so without this reset the random values of a test would depend on
    // the tests run before it.
    getRandGen() = {};
    camera.setFov(math::pi / 2);
    camera.setAspect(1);
    camera.lookAt(math::vZero, -math::vUnitZ, math::vUnitY);
}

ParticleStage::ParticleStage() {
    manager.emplace(16, 256);
    place(node, math::translationMatrix({0, 0, -10}));
}

EmitterDescription ParticleStage::oneEachSecond() {
    EmitterDescription emitter("", "");
    // Slightly above 1, so that rounding cannot leave an update of one second just short of a
    // whole particle.
    emitter.intensity = 1.01f;
    emitter.timeLife = 100;
    return emitter;
}

AnimDirectionalParams& ParticleStage::makeParams(EmitterDescription const& emitter) {
    auto& params = image.add<AnimDirectionalParams>();
    builder::fillParams(image, params, emitter);
    params.texture.setPointer(
        gfx::tex::CommonTexture::instance()->createFilledTexture(8, 4, gfx::opaqueWhite, "w"));
    params.frames = &wholeTexture;
    params.frameCount = 1;
    return params;
}

AnimDirectionalParticleSystem& ParticleStage::add(AnimDirectionalParams const& params,
                                                  gfx::SceneNode* parent) {
    manager->createSystem(UINT32_MAX, params, parent ? parent : &node, nullptr, everyMaskBit);
    return *manager->systems().back();
}

void ParticleStage::place(gfx::SceneNode& target, math::Matrix43 const& matrix) {
    target.setLocalMatrix(matrix);
    target.updateWorldMatrix();
}

void ParticleStage::step(float dt, uint32_t mask) {
    screen.nextFrame();
    manager->beginFrame();
    manager->update(dt, mask);
}

std::vector<ParticleQuad> ParticleStage::quadsOf(AnimDirectionalParticleSystem const& system) const {
    std::vector<ParticleSortKey> keys(system.liveCount);
    std::vector<ParticleQuad> quads(system.liveCount);
    // The buffers are sized for every live particle, and the returned count cuts off what was not
    // filled.
    quads.resize(system.buildQuads(keys.data(), quads.data(), 0, camera));
    return quads;
}

support::Picture ParticleStage::draw() {
    manager->render(camera, everyMaskBit);
    return screen.capture();
}

} // namespace part::test
