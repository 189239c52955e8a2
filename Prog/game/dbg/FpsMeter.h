#pragma once

#include "cstl/Singleton.h"
#include "thread/Clock.h"

namespace gmd {
class Text;
}

namespace dbg {

/// Takes the times of the latest update and render. The render pair belongs to whichever thread draws, the
/// rest to the UI thread.
class FpsMeter : public cstl::Singleton<FpsMeter> {
public:
    FpsMeter();
    FpsMeter(FpsMeter const&) = delete;
    FpsMeter& operator=(FpsMeter const&) = delete;
    ~FpsMeter();

    void beginUpdate(float elapsed) {
        _frameSeconds = elapsed;
        _update.begin();
    }
    void endUpdate() { _update.end(); }

    void beginRender() { _render.begin(); }
    void endRender() { _render.end(); }

    float frameSeconds() const { return _frameSeconds; }
    int64_t updateMicroseconds() const { return _update.duration; }
    int64_t renderMicroseconds() const { return _render.duration; }

    /// Hiding empties the text.
    void setVisible(bool visible);
    bool isVisible() const { return _visible; }

private:
    struct Measurement {
        void begin() { start = timer::getMicroseconds(); }
        void end() { duration = timer::getMicroseconds() - start; }

        int64_t start = 0;
        int64_t duration = 0;
    };

    float _frameSeconds = 0;
    Measurement _update;
    Measurement _render;
    /// Owned; null without debug drawing. This build writes nothing into it, and doesn't show it.
    gmd::Text* _text;
    bool _visible = true;
};

/// Switches the meter and the debug drawing's render set "MessageTracer".
void setDebugInfoVisibility(bool visible);

} // namespace dbg
