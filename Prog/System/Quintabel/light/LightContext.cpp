#include "light/LightContext.h"

#include "cam/Camera.h"
#include "ovs/Log.h"

namespace light {

using gfx::light::Lighting;
using gfx::light::LightSource;

namespace {

void addTo(Lighting& lighting, LightSource const& light, math::Matrix43 const& view) {
    math::Vector3 const color(light.color.r, light.color.g, light.color.b);
    if (light.kind == LightSource::Ambient) {
        lighting.ambient += math::withW(color, 0);
        return;
    }
    math::Matrix43 const seen = light.node->getWorldMatrix() * view;
    bool const isPoint = light.kind == LightSource::Point;
    lighting.places[lighting.count] =
        isPoint ? math::withW(seen.translation(), 1) : math::withW(seen.rows[2], 0);
    lighting.colors[lighting.count] = math::withW(color, isPoint && light.range > 0 ? 1 / light.range : 0);
    ++lighting.count;
}

} // namespace

bool LightContext::addLights(Lights const* lights) {
    if (!lights) {
        return true;
    }
    uint32_t const sizeBefore = _lights.size();
    for (LightSource const* light : lights->items) {
        if (std::ranges::count(_lights, light) == 0 && !_lights.push_back(light)) {
            _lights.resize(sizeBefore);
            OVS_LOG_ERROR("light") << "Lights buffer is full!";
            return false;
        }
    }
    return true;
}

void LightContext::removeLights(Lights const* lights) {
    if (!lights) {
        return;
    }
    for (LightSource const* light : lights->items) {
        if (auto const found = std::ranges::find(_lights, light); found != _lights.end()) {
            _lights.erase(found);
        }
    }
}

void LightContext::apply(cam::Camera const* camera) const {
    Lighting lighting;
    if (!_lights.empty()) {
        lighting.ambient = math::v4Zero;
    }
    for (LightSource const* light : _lights) {
        addTo(lighting, *light, camera->getViewMatrix());
    }
    Lighting::current() = lighting;
}

} // namespace light
