#pragma once

#include "cam/Camera.h"
#include "gfx/SceneNode.h"
#include "gfx/rhw/Device.h"
#include "part/ParticleRandom.h"
#include "part/ParticlesManager.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tools/builder/Image.h"
#include "tools/builder/part/EmitterLibrary.h"

#include <gmock/gmock.h>

#include <optional>

namespace part::test {

using builder::EmitterDescription;

/// A screen of 64 by 64 pixels, a data folder, and a camera at the origin that looks along -Z. At a depth of
/// 10 it shows 20 units across. The particles' generator starts afresh.
class Screen : public testing::Test {
protected:
    static constexpr int side = 64;

    Screen();

    support::LogCapture log{ovs::MSG_REPORT};
    support::DataFolder data;
    support::GlScreen screen{side, side};
    cam::Camera camera;
};

/// That, with a manager whose systems hang on one node at a depth of 10.
class ParticleStage : public Screen {
protected:
    ParticleStage();

    /// A source of one particle in an update of a second, which lives for long.
    static EmitterDescription oneEachSecond();

    /// A record with a white texture of 8 by 4 texels as its one frame.
    AnimDirectionalParams& makeParams(EmitterDescription const& emitter);
    AnimDirectionalParticleSystem& add(AnimDirectionalParams const& params, gfx::SceneNode* parent = nullptr);
    AnimDirectionalParticleSystem& add(EmitterDescription const& emitter, gfx::SceneNode* parent = nullptr) {
        return add(makeParams(emitter), parent);
    }

    static void place(gfx::SceneNode& target, math::Matrix43 const& matrix);
    void step(float dt, uint32_t mask = everyMaskBit);
    std::vector<ParticleQuad> quadsOf(AnimDirectionalParticleSystem const& system) const;
    support::Picture draw();

    builder::Image image;
    AnimDirectionalParticleFrame const wholeTexture{0, 0, 8, 4, 0, 0, 0, 0};
    gfx::SceneNode node;
    std::optional<ParticlesManager> manager;
};

} // namespace part::test
