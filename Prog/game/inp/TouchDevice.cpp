/*
 * Keeps the table of touches and derives the key values from it. Posted actions wait in `_calls`
 * until `update`, which first ages the table, then applies the actions left over from the last
 * frame, then the newly posted ones, and last computes the keys. An id is listed at most once: a
 * press whose id still belongs to a touch that ended in this frame waits in `_postponed`, together
 * with all later actions of that id.
 */
#include "game/inp/TouchDevice.h"

#include "game/inp/Manager.h"
#include "ovs/Log.h"

namespace inp {
namespace {

constexpr uint32_t button1Bit = 1;
constexpr uint32_t button2Bit = 2;

// Indexed by `Key`, so the order must follow that enum.
constexpr char const* keyNames[TouchDevice::KeyCount] = {"", "KEY_TOUCH_EARLIEST", "KEY_TOUCH_ANY",
                                                         "KEY_TOUCH_BUTTON_1", "KEY_TOUCH_BUTTON_2"};

} // namespace

void TouchDevice::TouchRecord::age() {
    prevX = x;
    prevY = y;
    prevDown = down;
    prevButtons = buttons;
}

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
    return _findBy(&TouchRecord::id, id);
}

TouchDevice::TouchRecord const* TouchDevice::findFinger(Finger finger) const {
    return _findBy(&TouchRecord::finger, finger);
}

TouchDevice::TouchRecord const* TouchDevice::_findBy(uint32_t TouchRecord::*number, uint32_t value) const {
    TouchRecord const* const touch = std::ranges::find(_touches, value, number);
    return touch != _touches.end() ? touch : nullptr;
}

void TouchDevice::update(uint32_t) {
    // Goes first, so that a release stays visible for the whole frame in which it was applied.
    _ageTouches();
    _swipes.fill(false);
    // The list is emptied before its actions are applied. Otherwise each would find its own id in
    // it and be postponed again without end.
    for (Action const& action : std::exchange(_postponed, {})) {
        applyTouchAction(action);
    }
    _calls.processCalls();
    _updateKeyValues();
}

void TouchDevice::_ageTouches() {
    auto const ended =
        std::ranges::remove_if(_touches, [](TouchRecord const& touch) { return !touch.isDown(); });
    // The touches that are still down keep their order, and the ended ones are cut off the end.
    _touches.resize(static_cast<uint32_t>(ended.begin() - _touches.begin()));
    for (TouchRecord& touch : _touches) {
        touch.age();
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

bool TouchDevice::_mustWait(Action const& action) const {
    TouchRecord const* const touch = findTouch(action.id);
    // Say one frame brings Begin, End, Begin, End for id 7. The first two are applied; the second
    // Begin waits for the listed touch to go, and the last End waits behind it, so that it can't
    // overtake its press.
    return (action.type == Action::Begin && touch && !touch->isDown()) ||
           std::ranges::find(_postponed, action.id, &Action::id) != _postponed.end();
}

void TouchDevice::applyTouchAction(Action const& action) {
    if (_mustWait(action)) {
        _postponed.push_back(action);
        return;
    }
    auto* const touch = const_cast<TouchRecord*>(findTouch(action.id));
    if (action.type == Action::Begin) {
        _beginTouch(action, touch);
    } else if (touch && (action.type == Action::Move || action.type == Action::End)) {
        touch->x = action.x;
        touch->y = action.y;
        touch->buttons = action.buttons;
        touch->heldTime = action.time - touch->downTime;
        if (action.type == Action::End) {
            // The record stays listed until the next update ages the table.
            touch->down = 0;
        }
    }
}

void TouchDevice::_beginTouch(Action const& action, TouchRecord* listed) {
    // A listed touch is still down here, since a press after a release has been postponed. Its
    // record starts over in place, as a new finger.
    TouchRecord* const touch = listed ? listed : _touches.emplace_back();
    // Without a record, the later moves and the release of this finger find no touch and are
    // ignored.
    if (!touch) {
        OVS_LOG_ERROR("TouchDevice") << "not enough place to store touches";
        return;
    }
    *touch = {
        .id = action.id,
        .finger = ++_latestFinger,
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
    // The direction comes with the posted action, so it is checked before it is used as an index.
    if (action.direction < SwipeDirectionCount) {
        _swipes[action.direction] = true;
    }
}

TouchDevice* findTouchDevice() {
    // The cast gives null both for no device and for one of another class with this name.
    return dynamic_cast<TouchDevice*>(findDevice(TouchDevice::deviceName));
}

std::span<TouchDevice::TouchRecord const> currentTouches() {
    TouchDevice const* const device = findTouchDevice();
    return device ? device->getTouches() : std::span<TouchDevice::TouchRecord const>();
}

} // namespace inp
