#pragma once

#include <cstdint>
#include <memory>

namespace sound2 {

class PlatformDevice;
class SoundInstance;
struct SoundInstanceParams;

/// The sound system's life cycle and its frame. It has no thread: whoever starts it updates and stops it.
///
/// The game must run without sound, so starting never fails. Without usable banks nothing is started; without
/// a device events are still processed, but no voice plays. Either is logged, and `initialized` is false.
class SoundEngine {
public:
    /// What tests replace.
    struct Surroundings {
        std::unique_ptr<PlatformDevice> device;
        uint64_t (*milliseconds)();
    };

    /// Updates for `warmUpMs` before it returns, so that the streamer has the sounds' beginnings at hand.
    static void init(char const* chunksPath, char const* headersPath, char const* projectPath,
                     unsigned warmUpMs);
    static void init(char const* chunksPath, char const* headersPath, char const* projectPath,
                     unsigned warmUpMs, Surroundings surroundings);

    /// These two are harmless when nothing was started.
    static void update();
    static void term();

    /// For the time in the background: the sound stops at once and, with all fades and delays, goes on from
    /// the same place. Updates do nothing meanwhile.
    static void suspend();
    static void resume();

    static bool initialized();

    /// The milliseconds at the start of the update, without those of suspensions, against which all fades,
    /// delays and pauses are measured.
    static uint32_t currentFrameTime() { return _currentFrameTime; }

    /// Null unless the engine is running.
    static PlatformDevice* device();

    /// A voice for a sound of the installed bank, or null.
    static SoundInstance* createInstance(uint32_t headerIndex, SoundInstanceParams const& params);

private:
    static inline uint32_t _currentFrameTime = 0;
};

} // namespace sound2
