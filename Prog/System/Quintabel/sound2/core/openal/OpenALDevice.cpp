/*
 * Opens the default device and hands out a fixed set of voices, each paired with a source while it
 * plays; both come back through releaseInstance() when the voice ends. A null context stands for
 * having no device. Each update looks at the connection before the voices do their work: a lost
 * device is torn down with term(), and init() is then tried again at intervals until it succeeds.
 */
#include "sound2/core/openal/OpenALDevice.h"

#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/core/openal/CheckALError.h"
#include "thread/Clock.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <future>
#include <thread>

namespace sound2 {
namespace {

constexpr uint64_t searchPauseMs = 2000;

/// OpenAL's null output follows the system's clock, and once that has been set its thread may never end. So
/// nobody waits for long.
void close(ALCcontext* context) {
    // Both threads share the promise, because a detached closer outlives this call.
    auto const closed = std::make_shared<std::promise<void>>();
    std::thread closer([context, closed] {
        // The device is found through the context, so it must be asked for before that is
        // destroyed.
        ALCdevice* const device = alcGetContextsDevice(context);
        alcDestroyContext(context);
        alcCloseDevice(device);
        closed->set_value();
    });
    if (closed->get_future().wait_for(std::chrono::seconds(2)) == std::future_status::ready) {
        // Its last memory must be free before the program ends, and the heap with it.
        closer.join();
    } else {
        OVS_LOG_WARNING(openAlChannel) << "The sound device doesn't close, and is left behind";
        closer.detach();
    }
}

} // namespace

bool OpenALDevice::init() {
    ALCdevice* const device = alcOpenDevice(nullptr);
    if (!device) {
        OVS_LOG_ERROR(openAlChannel) << "Can't create OpenAL device";
        return false;
    }
    _context = alcCreateContext(device, nullptr);
    if (!_context) {
        OVS_LOG_ERROR(openAlChannel) << "Can't create OpenAL context";
        alcCloseDevice(device);
        return false;
    }
    // OpenAL calls act on the current context, so this comes before anything that makes sources.
    alcMakeContextCurrent(_context);
    checkALError();

    _sourceProvider.init();
    // The loop ends when the array is full and gives null. Every voice starts out free.
    while (SoundInstanceOAL* const voice = _voices.emplace_back(*this)) {
        _freeVoices.push_back(voice);
    }
    return true;
}

void OpenALDevice::update() {
    // Without a context this stays true, so a loss is handled once and not in every frame.
    ALCint isConnected = ALC_TRUE;
    if (_context) {
        alcGetIntegerv(alcGetContextsDevice(_context), ALC_CONNECTED, 1, &isConnected);
    }
    if (!isConnected) {
        // A source would count whatever it is given as played at once, in every frame.
        OVS_LOG_ERROR(openAlChannel) << "The sound device is gone, and is opened again when it is back";
        term();
        // A device lost at 10000 ms is first looked for in the first update from 12000 ms on.
        _nextSearch = timer::getMilliseconds() + searchPauseMs;
    } else if (_nextSearch && timer::getMilliseconds() >= *_nextSearch) {
        _search();
    }
    PlatformDevice::update();
}

void OpenALDevice::_search() {
    _searchLog.next();
    ovs::LogMute const muteRepetitions(_searchLog, true);
    // Cleared before the attempt, so that success leaves no search due.
    _nextSearch.reset();
    if (!init()) {
        _nextSearch = timer::getMilliseconds() + searchPauseMs;
    }
}

void OpenALDevice::term() {
    if (!_context) {
        return;
    }
    // Stopping voices delete their buffers and give back their sources, which needs the context,
    // so that goes last. An idle voice ignores the call.
    for (SoundInstanceOAL& voice : _voices) {
        voice.stop();
    }
    _freeVoices.clear();
    _voices.clear();
    _sourceProvider.term();

    // The context is released by this thread before another one destroys it.
    alcMakeContextCurrent(nullptr);
    close(std::exchange(_context, nullptr));
}

void OpenALDevice::suspend() {
    if (_context) {
        alcDevicePauseSOFT(alcGetContextsDevice(_context));
    }
}

void OpenALDevice::resume() {
    if (_context) {
        alcDeviceResumeSOFT(alcGetContextsDevice(_context));
    }
}

SoundInstance* OpenALDevice::createInstance(SoundData& header, SoundInstanceParams const& params) {
    if (_freeVoices.empty()) {
        OVS_LOG_ERROR(openAlChannel) << "Can't create sound instance: out of free instances.";
        return nullptr;
    }
    // The source comes first, so that there is nothing to undo without one.
    ALuint const source = _sourceProvider.acquireSource();
    if (source == invalidSource) {
        return nullptr;
    }
    SoundInstanceOAL* const voice = _freeVoices.back();
    // The voice freed last is reused first.
    _freeVoices.pop_back();
    voice->init(params, header, source);
    return voice;
}

void OpenALDevice::releaseInstance(SoundInstanceOAL& voice, ALuint source) {
    _sourceProvider.releaseSource(source);
    _freeVoices.push_back(&voice);
}

} // namespace sound2
