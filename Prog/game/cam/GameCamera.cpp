/*
 * Holds the camera that the game is drawn with and lays the shaking over it anew on every update.
 * While the camera is shaken, `_rest` keeps the unshaken matrix, which is put back or dropped
 * before the place changes, so displacements don't pile up. An update ends with a copy under the
 * lock, and that copy is what other threads read.
 */
#include "game/cam/GameCamera.h"

#include "gfx/camera/SceneCamera.h"
#include "gfx/rhw/Device.h"
#include "ovs/Log.h"

namespace cam {
namespace {

constexpr math::Vector3 defaultPosition(0, 0, -10);

/// Without a device, one of the shape that a new camera has.
gfx::rhw::Viewport currentViewport() {
    gfx::rhw::Device const* const device = gfx::rhw::Device::instance();
    return device ? device->getViewport() : gfx::rhw::Viewport{.width = 4, .height = 3};
}

} // namespace

GameCamera::GameCamera() {
    gfx::rhw::Viewport const viewport = currentViewport();
    _camera.setAspect(static_cast<float>(viewport.width) / static_cast<float>(viewport.height));
    set(nullptr);
    // Gives `snapshot` a valid camera before the first update.
    _snapshot = _camera;
}

Camera GameCamera::snapshot() const {
    thread::ScopedLock const lock(_snapshotLock);
    return _snapshot;
}

void GameCamera::set(gfx::camera::SceneCamera const* sceneCamera) {
    // Dropped and not restored: the next update would otherwise put the old place back over the
    // new one.
    _rest.reset();
    if (sceneCamera) {
        sceneCamera->applyTo(_camera, currentViewport());
    } else {
        _camera.lookAt(defaultPosition, math::vZero, math::vUnitY);
    }
}

void GameCamera::setPos(math::Vector3 const& position) {
    // Empties `_rest` as well, so that the next update doesn't undo the new position.
    _returnToRest();
    _camera.setPosition(position);
}

ShakingEffect* GameCamera::startShaker(ShakingEffectParams const& params) {
    if (_shakers.full()) {
        OVS_LOG_ERROR("GameCamera") << "shaker list is full!";
        return nullptr;
    }
    return _shakers.emplace_back(std::make_unique<ShakingEffect>(params))->get();
}

void GameCamera::stopShaker(ShakingEffect const* effect) {
    auto const found = std::ranges::find(_shakers, effect, &std::unique_ptr<ShakingEffect>::get);
    if (found != _shakers.end()) {
        _shakers.erase(found);
    }
    // While other effects run, the camera stays displaced until the next update works it out
    // again.
    if (_shakers.empty()) {
        _returnToRest();
    }
}

void GameCamera::stopAllShake() {
    _shakers.clear();
    _returnToRest();
}

void GameCamera::update(float dt) {
    // The free camera starts from the unshaken place too. While it is active the effects don't
    // advance, and they carry on afterwards.
    _returnToRest();
    if (freeCamera && freeCamera->isActive()) {
        freeCamera->update(dt, _camera);
    } else {
        _shake(dt);
    }
    thread::ScopedLock const lock(_snapshotLock);
    _snapshot = _camera;
}

void GameCamera::_shake(float dt) {
    for (auto shaker = _shakers.begin(); shaker != _shakers.end();) {
        (*shaker)->advance(dt);
        // A finished effect goes before its displacement is asked for, which would divide by zero
        // for a `time` of 0.
        shaker = (*shaker)->isFinished() ? _shakers.erase(shaker) : shaker + 1;
    }
    if (_shakers.empty()) {
        return;
    }
    _rest = _camera.getWorldMatrix();
    math::Matrix43 shaken = *_rest;
    for (auto const& shaker : _shakers) {
        // The displacement is in the camera's own space, so it stands to the left of the matrix
        // that leads into the world.
        shaken = shaker->displacement() * shaken;
    }
    _camera.setTransform(shaken);
}

void GameCamera::_returnToRest() {
    if (_rest) {
        _camera.setTransform(*_rest);
        _rest.reset();
    }
}

} // namespace cam
