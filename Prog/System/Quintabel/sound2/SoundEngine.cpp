/*
 * Runs the sound system between init and term, with all its state in one session object. init
 * loads and checks the banks before it creates the session; without a session, update, suspend,
 * resume and term do nothing. Each update takes the time once, less all suspensions, and gives it
 * to the event processor between the device's and the streamer's updates.
 */
#include "sound2/SoundEngine.h"

#include "datamng/LoadFile.h"
#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/core/openal/OpenALDevice.h"
#include "sound2/data/SoundData.h"
#include "sound2/data/SoundProject.h"
#include "sound2/objects/EventProcessor.h"
#include "sound2/streamer/StreamerCommon.h"
#include "thread/Clock.h"
#include "thread/Thread.h"
#include "trace/Tracer.h"

namespace sound2 {
namespace {

constexpr unsigned warmUpPassMs = 10;

/// What exists between `init` and `term`.
struct Session {
    // The device and the millisecond clock, which a caller of the longer init can replace.
    SoundEngine::Surroundings surroundings;
    datamng::ExtPtr<SoundHeaders> headers;
    datamng::ExtPtr<SoundProject> project;

    // Holds a value just while the engine is suspended.
    std::optional<uint64_t> suspendedAt;
    uint64_t suspendedMs = 0; ///< in all earlier suspensions
};

std::unique_ptr<Session> session;

bool holdsAllSounds(char const* chunksPath, SoundHeaders const& headers) {
    auto const& chunks = StreamerCommon::instance()->loader();
    // A file that didn't open is refused without this message; init logs the general one.
    if (chunks.isOpen() && chunks.fileSize() < headers.chunksFileSizeNeeded()) {
        OVS_LOG_ERROR(engineChannel) << "Sound chunks file is too short for its sounds: " << chunksPath;
        return false;
    }
    return chunks.isOpen();
}

} // namespace

void SoundEngine::init(char const* chunksPath, char const* headersPath, char const* projectPath,
                       unsigned warmUpMs) {
    init(chunksPath, headersPath, projectPath, warmUpMs,
         {std::make_unique<OpenALDevice>(), timer::getMilliseconds});
}

void SoundEngine::init(char const* chunksPath, char const* headersPath, char const* projectPath,
                       unsigned warmUpMs, Surroundings surroundings) {
    tq::trace::NamedScope const profile("sound2::SoundEngine::init");
    // Lets init be called again: the old session is closed before its shared parts are set up
    // anew.
    term();
    // Comes before the checks, because holdsAllSounds asks its loader about the file.
    StreamerCommon::init(chunksPath);
    auto const headers = datamng::loadFile<SoundHeaders>(headersPath);
    auto const project = datamng::loadFile<SoundProject>(projectPath);
    // The order matters: both banks are tested for null before use, and the project is installed
    // only once the chunks file has passed.
    if (headers.isNull() || project.isNull() || !holdsAllSounds(chunksPath, *headers.get()) ||
        !project->install(headers->sounds.size())) {
        OVS_LOG_ERROR(engineChannel) << "The sound banks can't be used: there will be no sound";
        // Has to happen here, since term returns at once when there is no session.
        StreamerCommon::term();
        return;
    }
    headers->install();
    EventProcessor::createInstance();
    // Must exist before the calls below, because device() and update go through it.
    session.reset(new Session{std::move(surroundings), headers, project, {}});
    _currentFrameTime = static_cast<uint32_t>(session->surroundings.milliseconds());

    // If the device fails, the session stays and initialized() tells false.
    if (device()->init()) {
        // Whole passes only: 95 ms makes 9 passes, and less than 10 ms makes none.
        for (unsigned pass = 0; pass < warmUpMs / warmUpPassMs; ++pass) {
            thread::sleep(warmUpPassMs);
            update();
        }
    }
}

void SoundEngine::suspend() {
    if (session && !session->suspendedAt) {
        session->suspendedAt = session->surroundings.milliseconds();
        device()->suspend();
    }
}

void SoundEngine::resume() {
    if (session && session->suspendedAt) {
        // Suspended at 5000 and resumed at 8000 adds 3000, so an update at 8016 sees 5016 and
        // fades go on where they stopped.
        session->suspendedMs += session->surroundings.milliseconds() - *session->suspendedAt;
        session->suspendedAt.reset();
        device()->resume();
    }
}

void SoundEngine::update() {
    if (session && !session->suspendedAt) {
        // The cast wraps after about 49 days; differences of two times, as in
        // RunningFade::elapsed, stay right across the wrap.
        _currentFrameTime =
            static_cast<uint32_t>(session->surroundings.milliseconds() - session->suspendedMs);
        device()->update();
        EventProcessor::instance()->processEvents(_currentFrameTime);
        StreamerCommon::instance()->update();
    }
}

void SoundEngine::term() {
    if (!session) {
        return;
    }
    // One last pass over the events, which does nothing if the engine is suspended.
    update();
    EventProcessor::destroyInstance();
    device()->term();
    SoundProject::uninstall();
    session->headers->uninstall();
    StreamerCommon::term();
    // Goes last, since device() and the headers above are reached through it.
    session.reset();
}

bool SoundEngine::initialized() {
    return session && device()->isInitialized();
}

PlatformDevice* SoundEngine::device() {
    return session ? session->surroundings.device.get() : nullptr;
}

SoundInstance* SoundEngine::createInstance(uint32_t headerIndex, SoundInstanceParams const& params) {
    // Needs a session, as device() is null without one, and an index within the installed headers.
    SoundInstance* const voice = device()->createInstance(*SoundHeaders::s_headers[headerIndex], params);
    // The device may have no voice to give; the caller then gets null.
    if (voice) {
        device()->busyVoices.push_back(*voice);
    }
    return voice;
}

} // namespace sound2
