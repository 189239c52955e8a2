/*
 * Tests sound output, the microphone, sensors and location without real hardware. Sound goes into
 * a WAV file or through SDL's disk driver, and recordings are then measured for pitch, length and
 * level. Input comes from files or from lines of an event file that are handed straight to the
 * session. The listeners are called while the loop runs, so each test starts something, runs the
 * loop until the result is there, and only then checks it.
 */
#include "platform/host/EventFile.h"
#include "platform/media/AudioIn.h"
#include "platform/media/Player.h"
#include "platform/sensors/LocationProvider.h"
#include "platform/sensors/SensorManager.h"
#include "tests/support/BuildPaths.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/installation/Installation.h"
#include "tests/support/program/Process.h"
#include "tests/support/recording/Recording.h"

#include <csignal>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace Tizen;
using namespace Tizen::Media;
using support::Recording;
using testing::HasSubstr;

namespace {

// The fixture is itself the listener of players and recorder. Its base class provides the root
// folder, which therefore exists before the constructor puts the output file there.
struct Devices : support::Installation, IPlayerEventListener, IAudioInEventListener {
    Devices() { setenv("OSP_AUDIO_OUT", root.path("out.wav").c_str(), true); }
    ~Devices() override { unsetenv("OSP_AUDIO_OUT"); }

    void OnPlayerEndOfClip() override { ++clipsEnded; }

    void OnAudioInBufferIsFilled(Base::ByteBuffer& buffer) override {
        // Samples are unsigned bytes in stereo, so every second one is the left channel. 128 is
        // silence: 192 becomes 0.5, and 0 becomes -1.
        for (int i = 0; i < buffer.GetLimit(); i += 2) {
            heard.push_back((buffer.GetPointer()[i] - 128) / 128.0f);
        }
        // The buffer goes back to the recorder, which has only two and would soon have none left
        // to fill.
        recorder.AddBuffer(buffer);
    }

    void runTool(std::vector<std::string> const& command) {
        // Tools run in the root folder, so file names in their commands are relative to it.
        EXPECT_EQ(support::Process(command, {}, root.path(), root.path("tool.log")).wait(), 0)
            << root.read("tool.log");
    }

    std::string encodeTone(double hertz, double seconds) {
        // Both files have fixed names, so a second tone replaces the first.
        Recording::sine(hertz, 0.8, seconds, 22050).save(root.path("tone.wav"));
        runTool({"oggenc", "-Q", "-q", "6", "tone.wav"});
        return root.path("tone.ogg");
    }

    void record() {
        // The order matters: the buffer size is asked for only once Prepare has set the format,
        // and the buffers are handed over before the start.
        recorder.Construct(*this);
        recorder.Prepare(AudioInputDevice::Microphone, AudioSampleType::Unsigned8, AudioChannelType::Stereo,
                         8000);
        for (Base::ByteBuffer& buffer : buffers) {
            buffer.Construct(recorder.GetMinBufferSize());
            recorder.AddBuffer(buffer);
        }
        recorder.Start();
    }

    void deliver(std::string const& lines) {
        auto const events = platform::readEventFile(root.write("test.events", lines));
        // The assertion leaves only this function. A test whose lines cannot be read goes on and
        // then fails because nothing arrives.
        ASSERT_TRUE(events);
        // The times are ignored: all events are delivered at once, in their order.
        for (auto const& [time, event] : *events) {
            platform::Session::instance().deliver(event);
        }
    }

    int clipsEnded = 0;
    std::vector<float> heard;
    Base::ByteBuffer buffers[2];
    // Declared after the buffers and so destroyed before them, while it may still refer to them.
    AudioIn recorder;
};

} // namespace

TEST_F(Devices, PlayerPlaysAFileAtItsPitchLengthAndVolume) {
    {
        Player player;
        player.Construct(*this);
        ASSERT_EQ(player.OpenFile(encodeTone(660, 0.4)), Result::Success);
        player.SetVolume(50);
        player.Play();
        // A clip cannot be closed while it is playing.
        EXPECT_EQ(player.Close(), Result::InvalidState);
        ASSERT_TRUE(runUntil([&] { return clipsEnded == 1; }));
        EXPECT_EQ(player.GetState(), PlayerState::EndOfClip);
    }
    // The file is read only after the player is gone.
    auto const sounds = Recording::load(root.path("out.wav"), 1).sounds();
    ASSERT_EQ(sounds.size(), 1u);
    EXPECT_NEAR(support::cents(sounds[0].pitch(), 660), 0, 2);
    EXPECT_NEAR(sounds[0].duration(), 0.4, 0.01);
    // An amplitude of 0.8 at volume 50 gives 0.4. The level of a sine is its amplitude divided by
    // the root of two, about 0.283.
    EXPECT_NEAR(sounds[0].level(), 0.4 / std::sqrt(2), 0.01);
    // Python reads the header independently: two channels, two bytes per sample, 44100 Hz.
    runTool({support::python, "-c",
             "import wave; w = wave.open('out.wav'); assert w.getparams()[:3] == (2, 2, 44100)"});
}

TEST_F(Devices, StoppingThePlayerNeitherClicksNorReportsAnEnd) {
    Player player;
    player.Construct(*this);
    // The clip is far longer than the five rounds together, so an end that is reported could come
    // only from Stop.
    ASSERT_EQ(player.OpenFile(encodeTone(110, 20)), Result::Success);
    for (int i = 0; i < 5; ++i) {
        player.Play();
        runFor(30);
        player.Stop();
        runFor(30);
    }
    EXPECT_EQ(clipsEnded, 0);
    Recording const output = Recording::load(root.path("out.wav"));
    EXPECT_GT(output.peak(), 0.3);
    // At 110 Hz and 44100 samples per second even a full 0.8 sine changes by only 0.013 from one
    // sample to the next. A larger step means that the sound was cut off and not faded.
    EXPECT_LT(output.largestStep(), 0.05);
}

TEST_F(Devices, TheSoundDeviceIsOpenOnlyForSoundsAndIsOpenedAgainOnceItWasLost) {
    // SDL's stand-in for a device writes to a file. Here its other end is the sound server.
    struct Server {
        explicit Server(std::string const& path) {
            mkfifo(path.c_str(), 0600);
            setenv("SDL_DISKAUDIOFILE", path.c_str(), true);
            // Without O_NONBLOCK this would hang until somebody opens the pipe for writing.
            _pipe = open(path.c_str(), O_RDONLY | O_NONBLOCK);
        }
        ~Server() { close(_pipe); }

        /// What it has received since the last call; 0 without a client.
        ssize_t receive() {
            char bytes[1 << 16];
            // On a pipe 0 means that nobody has it open for writing. A client that has sent
            // nothing yet gives -1, so anything but 0 is a client.
            return read(_pipe, bytes, sizeof bytes);
        }

        int _pipe;
    };
    unsetenv("OSP_AUDIO_OUT");
    setenv("OSP_HEADLESS", "0", true);
    setenv("SDL_AUDIODRIVER", "disk", true);
    // Writing to a pipe whose reader is gone would otherwise kill the whole test program.
    std::signal(SIGPIPE, SIG_IGN);
    auto server = std::make_unique<Server>(root.path("server"));
    // It has to receive often, or the pipe is full and the device hangs.
    auto const hasClient = [&] {
        runFor(10);
        return server->receive() != 0;
    };

    Player player;
    player.Construct(*this);
    ASSERT_EQ(player.OpenFile(encodeTone(440, 0.2)), Result::Success);
    // Opening a file must not open the device yet.
    EXPECT_FALSE(hasClient());
    // The second round shows that the device can be opened again after it was closed.
    for (int i = 0; i < 2; ++i) {
        player.Play();
        EXPECT_TRUE(hasClient());
        EXPECT_TRUE(support::waitUntil([&] { return !hasClient(); })) << "it is closed after the sound";
    }

    player.Play();
    EXPECT_TRUE(hasClient());
    // The new server is complete, and the variable names its pipe, before the old one is
    // destroyed. Then the player's device is lost, as when a sound server restarts.
    server = std::make_unique<Server>(root.path("restarted"));
    testing::internal::CaptureStderr();
    // The loss shows only when something is written, so playing is tried again until the new
    // server has a client.
    EXPECT_TRUE(support::waitUntil([&] {
        player.Stop();
        player.Play();
        return hasClient();
    }));
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("sound device has gone away"));
}

TEST_F(Devices, TheDesktopsMicrophoneIsHeard) {
    // Raw samples without a header. A steady value makes the expected peak independent of the
    // moment at which recording starts.
    std::vector<float> const steady(8000 * 60, 0.5f);
    std::string const bytes(reinterpret_cast<char const*>(steady.data()), steady.size() * sizeof(float));
    // The variables have to be set before the recorder looks for its device.
    setenv("SDL_DISKAUDIOFILEIN", root.write("in.raw", bytes).c_str(), true);
    setenv("OSP_HEADLESS", "0", true);
    setenv("SDL_AUDIODRIVER", "disk", true);
    record();
    EXPECT_TRUE(runUntil([&] { return Recording(8000, heard).peak() > 0; }));
    EXPECT_NEAR(Recording(8000, heard).peak(), 0.5, 0.01);
}

TEST_F(Devices, MissingFilesAndDevicesAreReported) {
    setenv("OSP_HEADLESS", "0", true);
    // There is no driver of this name, so neither output nor input can be opened.
    setenv("SDL_AUDIODRIVER", "none", true);
    testing::internal::CaptureStderr();
    Player player;
    player.Construct(*this);
    EXPECT_EQ(player.OpenFile("/Res/none.ogg"), Result::FileNotFound);
    EXPECT_EQ(player.OpenFile(root.write("bad.ogg", "OggS and nothing sensible")), Result::InvalidFormat);
    // No file was opened successfully, so there is nothing to play.
    EXPECT_EQ(player.Play(), Result::InvalidState);
    record();
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                testing::AllOf(HasSubstr("no sound device"), HasSubstr("no microphone"),
                               HasSubstr("none.ogg: file not found"), HasSubstr("bad.ogg: invalid format")));

    // From here on a device could be opened. The missing file at the end proves that nobody tried,
    // while the clip still comes to its end.
    setenv("SDL_AUDIODRIVER", "disk", true);
    setenv("SDL_DISKAUDIOFILE", root.path("device").c_str(), true);
    player.OpenFile(encodeTone(440, 0.05));
    player.Play();
    EXPECT_TRUE(runUntil([&] { return clipsEnded == 1; })) << "time passes without a device too";
    EXPECT_EQ(access(root.path("device").c_str(), F_OK), -1) << "nobody looks for one again";
}

TEST_F(Devices, AnInjectedWavReachesTheMicrophoneListener) {
    // Written by somebody else, in the other sample format: 250 Hz at half of full scale.
    runTool({support::python, "-c",
             "import math, wave; w = wave.open('in.wav', 'w'); w.setparams((1, 1, 16000, 0, 'NONE', ''));"
             "w.writeframes(bytes(round(128 + 64 * math.sin(i * math.pi / 32)) for i in range(960000)))"});
    record();
    // Buffers are filled before anything is injected too, and hold silence.
    ASSERT_TRUE(runUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(Recording(8000, heard).peak(), 0);

    deliver("0 mic in.wav");
    ASSERT_TRUE(runUntil([&] { return Recording(8000, heard).peak() > 0; }));
    // Drop the silence from before the injection, which would disturb the measurement. 2000
    // samples are a quarter of a second, or about 62 periods.
    heard.clear();
    ASSERT_TRUE(runUntil([&] { return heard.size() >= 2000; }));
    EXPECT_NEAR(Recording(8000, heard).pitch(), 250, 2);
    EXPECT_NEAR(Recording(8000, heard).peak(), 0.5, 0.02);
}

TEST_F(Devices, SensorsAndLocationReportWhatTheEventsSet) {
    using namespace Uix::Sensor;
    struct Listener : ISensorEventListener, Locations::ILocationProviderListener {
        void OnDataReceived(SensorType type, SensorData const& data, result) override {
            // Each kind of data has only one of the two keys, and the failed call leaves the value
            // alone. Indexing creates the entry, so two entries mean that both sensors have
            // reported.
            data.GetValue(SensorDataKey::MagneticY, values[type]);
            data.GetValue(SensorDataKey::TiltAzimuth, values[type]);
        }
        void OnLocationUpdated(Locations::Location const& location) override {
            position = location.GetCoordinates();
        }

        std::map<SensorType, float> values;
        Locations::Coordinates position;
    } listener;

    SensorManager sensors;
    // The surroundings are shared by the whole program, so they are reset first. In that state
    // there are no sensors and listening is refused.
    platform::Surroundings::instance() = {};
    EXPECT_EQ(sensors.AddSensorListener(listener, SensorType::Tilt, 5, false), Result::DeviceUnavailable);
    platform::Surroundings::instance().hasSensors = true;
    sensors.AddSensorListener(listener, SensorType::Tilt, 5, false);
    sensors.AddSensorListener(listener, SensorType::Magnetic, 5, false);
    Locations::LocationProvider provider;
    provider.Construct(listener);
    // The interval is so long that a new position has to be reported when it is set and not when
    // the interval is over.
    provider.StartLocationUpdatesByInterval(3600);

    deliver("0 tilt 10 20 30\n0 magnetic 1 2.5 3\n0 location 52.52 -13.405");
    ASSERT_TRUE(
        runUntil([&] { return listener.values.size() == 2 && listener.position.longitude == -13.405; }));
    // The azimuth is the first number of "tilt", and the Y value the second of "magnetic".
    EXPECT_EQ(listener.values[SensorType::Tilt], 10);
    EXPECT_EQ(listener.values[SensorType::Magnetic], 2.5);

    sensors.RemoveSensorListener(listener, SensorType::Tilt);
    // The location serves as a marker: it is set after the tilt, so once it has arrived, a tilt
    // still on its way to the listener would have arrived as well.
    deliver("0 tilt 11 0 0\n0 location 1 2");
    ASSERT_TRUE(runUntil([&] { return listener.position.longitude == 2; }));
    EXPECT_EQ(listener.values[SensorType::Tilt], 10);
}
