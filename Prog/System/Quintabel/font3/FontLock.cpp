/*
 * Guards the fonts with one mutex, and keeps beside it a flag that each lock saves on entry and
 * restores on exit, both while it holds the mutex.
 */
#include "font3/FontLock.h"

#include "rend/FastHUDRenderer.h"
#include "thread/CriticalSection.h"

namespace font3 {
namespace {

constinit thread::CriticalSection mutex;
/// Whether the holder of the mutex is drawing.
constinit bool isDrawing = false;

} // namespace

FontLock::FontLock(Purpose purpose) {
    mutex.lock();
    _wasDrawing = isDrawing;
    // A `Layout` lock nested in a `Drawing` one leaves the flag set.
    isDrawing |= purpose == Drawing;
}

FontLock::~FontLock() {
    isDrawing = _wasDrawing;
    mutex.unlock();
}

bool FontLock::flushPendingGlyphs() const {
    if (isDrawing) {
        rend::FastHUDRenderer::instance()->flush();
    }
    return isDrawing;
}

} // namespace font3
