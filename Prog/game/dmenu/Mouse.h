#pragma once

#include "gmp/Handlers.h"
#include "math/Vector.h"

#include <array>
#include <memory>

// The pointers that work a menu. Those that are kernel handlers keep themselves up to date. UI thread only.
namespace dmenu {

class Mouse {
public:
    using Buttons = std::array<bool, 3>;

    virtual ~Mouse() = default;

    /// Whether the platform draws a cursor for it.
    virtual bool hasSystemCursor() const = 0;
    virtual Buttons getButtons() const = 0;
    /// In pixels.
    virtual math::Vector2 getPosition() const = 0;
    /// In the units of its source.
    virtual math::Vector2 getRawPosition() const = 0;
};

/// The input manager's pointer, which starts in the middle of the screen.
class InternalMouse final : public Mouse, private gmp::HDL_TIMER {
public:
    InternalMouse();

    bool hasSystemCursor() const override { return false; }
    Buttons getButtons() const override { return _buttons; }
    math::Vector2 getPosition() const override { return {_raw.x * _screen.x, _raw.y * _screen.y}; }
    /// In fractions of the screen.
    math::Vector2 getRawPosition() const override { return _raw; }

    void update(float elapsed);

private:
    void OnTimer(float elapsed) override { update(elapsed); }

    math::Vector2 _raw = {0.5f, 0.5f};
    math::Vector2 const _screen;
    Buttons _buttons = {};
};

/// The pointer of a window system. The phone sends no window messages, so it stays just off the screen.
class WindowsMouse final : public Mouse, private gmp::HDL_WND_MESSAGE {
public:
    WindowsMouse();

    bool hasSystemCursor() const override { return true; }
    Buttons getButtons() const override { return {}; }
    math::Vector2 getPosition() const override { return {_raw.x / _screen.x, _raw.y / _screen.y}; }
    math::Vector2 getRawPosition() const override { return _raw; }

private:
    math::Vector2 const _raw = {-1, -1};
    math::Vector2 const _screen;
};

/// The input manager's pointer if it has one, or else the window system's.
class AutoMouse final : public Mouse {
public:
    AutoMouse();

    bool hasSystemCursor() const override { return _source->hasSystemCursor(); }
    Buttons getButtons() const override { return _source->getButtons(); }
    math::Vector2 getPosition() const override { return _source->getPosition(); }
    math::Vector2 getRawPosition() const override { return _source->getRawPosition(); }

private:
    std::unique_ptr<Mouse> _source;
};

/// Shows each press of another mouse for one frame, however long the button is held.
class SingleFrontMouse final : public Mouse, private gmp::HDL_TIMER {
public:
    /// The source outlives it.
    explicit SingleFrontMouse(Mouse const* source) : _source(*source) {}

    bool hasSystemCursor() const override { return _source.hasSystemCursor(); }
    Buttons getButtons() const override { return _front; }
    math::Vector2 getPosition() const override { return _source.getPosition(); }
    math::Vector2 getRawPosition() const override { return _source.getRawPosition(); }

    void update(float elapsed);

private:
    void OnTimer(float elapsed) override { update(elapsed); }

    Mouse const& _source;
    Buttons _front = {};
    Buttons _previous = {};
};

/// An arrow for a mouse that has no cursor of the platform's.
struct MouseCursor {
    void draw() const;

    Mouse const* mouse;
    bool visible = true;
};

} // namespace dmenu
