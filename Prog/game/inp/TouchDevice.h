#pragma once

#include "cstl/VectorFixArray.h"
#include "game/inp/Device.h"
#include "game/inp/Finger.h"
#include "math/Vector.h"
#include "net/rpc/Addressable.h"
#include "net/rpc/groups/DeferredDirectCall.h"

#include <array>
#include <span>
#include <vector>

namespace inp {

/// The device "Touch": the fingers on the screen, in the order in which they came down.
///
/// Actions are posted, as `rpc_applyTouchAction(action)`, and applied together in `update`, so every reader
/// of a frame sees the same table. Posting never waits and loses nothing: what exceeds the device's own
/// buffer is queued in the default pool, and a finger that gets the id of one that has lifted in the same
/// frame comes down in the next. UI thread only.
class TouchDevice : public DeviceBase, public net::rpc::Addressable<TouchDevice> {
public:
    static constexpr char const* deviceName = "Touch";
    static constexpr uint32_t maxTouches = 32;

    enum Key : int { KeyNone, KeyEarliest, KeyAny, KeyButton1, KeyButton2, KeyCount };
    enum SwipeDirection : uint32_t { SwipeLeft, SwipeRight, SwipeUp, SwipeDown, SwipeDirectionCount };

    /// Positions are fractions of the screen, from its top left corner. A touch is listed from the frame of
    /// its press to that of its release, which may be the same.
    struct TouchRecord {
        math::Vector2 position() const { return {x, y}; }
        math::Vector2 previousPosition() const { return {prevX, prevY}; }
        bool isDown() const { return down > 0; }
        /// Whether the finger came down in this frame.
        bool isNew() const { return !(prevDown > 0); }
        /// Makes this frame the previous one.
        void age();

        uint32_t id;
        Finger finger;
        float x;
        float y;
        /// 1 until the release, then 0.
        float down;
        uint32_t buttons;
        // The same a frame ago. A new touch has its first position here, and was not down.
        float prevX;
        float prevY;
        float prevDown;
        uint32_t prevButtons;
        /// In the platform's seconds.
        float downTime;
        /// From the press to the latest action.
        float heldTime;
    };

    struct Action {
        enum Type : uint32_t { Begin, Move, End };

        Type type;
        uint32_t id;
        float time;
        float x;
        float y;
        uint32_t buttons;
    };

    struct SwipeAction {
        uint32_t direction;
    };

    explicit TouchDevice(Manager& manager);

    char const* getName() const override { return deviceName; }
    DeviceType getType() const override { return DeviceType::Touch; }
    void update(uint32_t frameNumber) override;
    float const* getKeyValues() const override { return _keyValues.data(); }
    uint32_t getKeyFlags(int) const override { return KeyIsButton; }
    char const* getKeyName(int code) const override;

    std::span<TouchRecord const> getTouches() const { return {_touches.data(), _touches.size()}; }
    uint32_t getTouchCount() const { return _touches.size(); }
    /// These give null when there is no such touch.
    TouchRecord const* getTouch(uint32_t index) const;
    TouchRecord const* findTouch(uint32_t id) const;
    TouchRecord const* findFinger(Finger finger) const;
    /// The last one that came down.
    Finger getLatestFinger() const { return _latestFinger; }

    /// Whether a swipe action was applied in this frame. The phone sends none.
    bool isSwiped(uint32_t direction) const { return direction < SwipeDirectionCount && _swipes[direction]; }

private:
    static constexpr size_t callBufferSize = 8192;

    void applyTouchAction(Action const& action);
    void applySwipeAction(SwipeAction const& action);

    TouchRecord const* _findBy(uint32_t TouchRecord::*number, uint32_t value) const;
    bool _mustWait(Action const& action) const;
    void _beginTouch(Action const& action, TouchRecord* listed);
    void _ageTouches();
    void _updateKeyValues();

    std::byte _callBuffer[callBufferSize];
    net::rpc::groups::DeferredDirectCall _calls{1, _callBuffer};
    cstl::VectorFixArray<TouchRecord, maxTouches> _touches;
    Finger _latestFinger = noFinger;
    /// For the next frame.
    std::vector<Action> _postponed;
    std::array<float, KeyCount> _keyValues{};
    std::array<bool, SwipeDirectionCount> _swipes{};

public:
    // Behind the group, so that they leave it before it goes.
    RPC_METHOD(applyTouchAction);
    RPC_METHOD(applySwipeAction);
};

/// The manager's device "Touch"; null while there is none.
TouchDevice* findTouchDevice();

/// Its touches in this frame; none without the device.
std::span<TouchDevice::TouchRecord const> currentTouches();

} // namespace inp
