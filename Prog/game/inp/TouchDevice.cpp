#include "game/inp/TouchDevice.h"

#include "game/inp/Manager.h"
#include "ovs/Log.h"

namespace inp {
namespace {

constexpr uint32_t button1Bit = 1;
constexpr uint32_t button2Bit = 2;

constexpr char const* keyNames[TouchDevice::KeyCount] = {"", "KEY_TOUCH_EARLIEST", "KEY_TOUCH_ANY",
                                                         "KEY_TOUCH_BUTTON_1", "KEY_TOUCH_BUTTON_2"};

} // namespace

TouchDevice::TouchDevice(Manager& manager) : DeviceBase(manager, KeyCount) {
    attach(&_calls);
}

char const* TouchDevice::getKeyName(int code) const {
    return code >= 0 && code < KeyCount ? keyNames[code] : "";
}

TouchDevice::TouchRecord const* TouchDevice::getTouch(uint32_t index) const {
    return index < _touches.size() ? &_touches[index] : nullptr;
}

TouchDevice::TouchRecord const* TouchDevice::findTouch(uint32_t id) const {
    TouchRecord const* const touch = std::ranges::find(_touches, id, &TouchRecord::id);
    return touch != _touches.end() ? touch : nullptr;
}

void TouchDevice::update(uint32_t) {
    _ageTouches();
    _swipes.fill(false);
    _calls.processCalls();
    _updateKeyValues();
}

void TouchDevice::_ageTouches() {
    auto const ended =
        std::ranges::remove_if(_touches, [](TouchRecord const& touch) { return !touch.isDown(); });
    _touches.resize(static_cast<uint32_t>(ended.begin() - _touches.begin()));
    for (TouchRecord& touch : _touches) {
        touch.prevX = touch.x;
        touch.prevY = touch.y;
        touch.prevDown = touch.down;
        touch.prevButtons = touch.buttons;
    }
}

void TouchDevice::_updateKeyValues() {
    _keyValues.fill(0);
    for (TouchRecord const& touch : _touches) {
        _keyValues[KeyAny] = std::max(_keyValues[KeyAny], touch.down);
        if (touch.buttons & button1Bit) {
            _keyValues[KeyButton1] = 1;
        }
        if (touch.buttons & button2Bit) {
            _keyValues[KeyButton2] = 1;
        }
    }
}

void TouchDevice::applyTouchAction(Action const& action) {
    auto* const touch = const_cast<TouchRecord*>(findTouch(action.id));
    if (action.type == Action::Begin) {
        _beginTouch(action, touch);
    } else if (touch && (action.type == Action::Move || action.type == Action::End)) {
        touch->x = action.x;
        touch->y = action.y;
        touch->buttons = action.buttons;
        touch->heldTime = action.time - touch->downTime;
        if (action.type == Action::End) {
            touch->down = 0;
        }
    }
}

void TouchDevice::_beginTouch(Action const& action, TouchRecord* listed) {
    TouchRecord* const touch = listed ? listed : _touches.emplace_back();
    if (!touch) {
        OVS_LOG_ERROR("TouchDevice") << "not enough place to store touches";
        return;
    }
    *touch = {
        .id = action.id,
        .x = action.x,
        .y = action.y,
        .down = 1,
        .buttons = action.buttons,
        .prevX = action.x,
        .prevY = action.y,
        .prevDown = 0,
        .prevButtons = action.buttons,
        .downTime = action.time,
        .heldTime = 0,
    };
}

void TouchDevice::applySwipeAction(SwipeAction const& action) {
    if (action.direction < SwipeDirectionCount) {
        _swipes[action.direction] = true;
    }
}

TouchDevice* findTouchDevice() {
    return dynamic_cast<TouchDevice*>(findDevice(TouchDevice::deviceName));
}

std::span<TouchDevice::TouchRecord const> currentTouches() {
    TouchDevice const* const device = findTouchDevice();
    return device ? device->getTouches() : std::span<TouchDevice::TouchRecord const>();
}

} // namespace inp
