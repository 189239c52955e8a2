/*
 * Manages the meter's text object and switches debug output on and off. Either singleton may be
 * absent, and the switch then reaches only the other.
 */
#include "game/dbg/FpsMeter.h"

#include "gmd/Manager.h"
#include "gmd/Text.h"

namespace dbg {

FpsMeter::FpsMeter() : _text(gmd::Text::create()) {}

FpsMeter::~FpsMeter() {
    gmd::destroyPrimitive(_text);
}

void FpsMeter::setVisible(bool visible) {
    _visible = visible;
    // The text is null without debug drawing, but the flag is kept regardless.
    if (!visible && _text) {
        _text->text("");
    }
}

void setDebugInfoVisibility(bool visible) {
    constexpr char const* renderSet = "MessageTracer";

    // The scripts' `main` runs before the meter's start-up step.
    if (FpsMeter* const meter = FpsMeter::instance()) {
        meter->setVisible(visible);
    }
    if (gmd::Manager* const manager = gmd::Manager::instance()) {
        visible ? manager->addRenderSet(renderSet) : manager->remRenderSet(renderSet);
    }
}

} // namespace dbg
