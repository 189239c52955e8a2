#pragma once

#include <cstdint>

namespace swf {

/// Where one instance of a timeline stands, and where it is going.
struct Playback {
    /// Steps one frame for each whole `frameDuration` that has been exceeded, and carries the rest. The work
    /// is bounded whatever the numbers are.
    void advance(float seconds);

    /// 1 or -1.
    int direction() const { return from <= to ? 1 : -1; }

    uint32_t frame;
    /// Both ends are played. The range may run backwards, and `frame` may lie outside it.
    uint32_t from;
    uint32_t to;
    float frameDuration;
    /// Towards the next step.
    float time;
    bool isCycled;
    bool isPlaying;
    bool isInitialised;

private:
    void _step();
    void _end();
    void _leap();
};

} // namespace swf
