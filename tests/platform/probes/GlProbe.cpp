// Uses the platform as a game does: GL frames from a timer, red above and blue below. The argument adds one
// thing:
//   keyboard   an edit field over the picture, whose action key removes it
//   request    the back key blocks the UI thread on a thread that shows a message box
//   loading    the back key has a second thread draw a frame in green, after which the frames stop
//   sound      a tone of 441 Hz through OpenAL

#include "platform/app/App.h"
#include "platform/base/Log.h"
#include "platform/base/Timer.h"
#include "platform/controls/EditField.h"
#include "platform/controls/Frame.h"
#include "platform/controls/MessageBox.h"
#include "platform/graphics/GlSurface.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <GLES2/gl2.h>

#include <cmath>
#include <numbers>
#include <thread>

// The tag lets a test tell these lines from other output.
#define REPORT(...) platform::log("probe", __VA_ARGS__)

namespace {

using namespace Tizen;
using namespace Tizen::Ui;
using namespace Tizen::Ui::Controls;

class Tone {
public:
    Tone() {
        // One period of 100 samples at 44,100 a second gives 441 Hz. Sample 25 is the peak, 16000,
        // about half of what 16 bits allow. The sample after the last would be the first again, so
        // the loop has no jump.
        constexpr int period = 100;
        ALshort samples[period];
        for (int i = 0; i < period; ++i) {
            samples[i] = static_cast<ALshort>(16000 * std::sin(2 * std::numbers::pi * i / period));
        }
        // The al calls below act on the current context, so this has to come first.
        alcMakeContextCurrent(_context);
        alGenBuffers(1, &_buffer);
        // OpenAL copies the samples, so the array may end with the constructor.
        alBufferData(_buffer, AL_FORMAT_MONO16, samples, sizeof samples, 44100);
        alGenSources(1, &_source);
        alSourcei(_source, AL_BUFFER, static_cast<ALint>(_buffer));
        alSourcei(_source, AL_LOOPING, AL_TRUE);
        alSourcePlay(_source);
        REPORT("sound device: %s", _device ? alcGetString(_device, ALC_ALL_DEVICES_SPECIFIER) : "none");
    }

    ~Tone() {
        // The source goes first, because a buffer cannot be deleted while a source uses it.
        // Likewise the context is given up before it is destroyed, and the device is closed last.
        alDeleteSources(1, &_source);
        alDeleteBuffers(1, &_buffer);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(_context);
        alcCloseDevice(_device);
    }

private:
    // Members are initialized in the order of their declaration, and the context needs the device,
    // so these two must not be swapped.
    ALCdevice* _device = alcOpenDevice(nullptr);
    ALCcontext* _context = alcCreateContext(_device, nullptr);
    ALuint _buffer = 0;
    ALuint _source = 0;
};

class ProbeApp final : public App::UiApp,
                       Base::Runtime::ITimerEventListener,
                       IKeyEventListener,
                       ITouchEventListener,
                       IKeypadEventListener {
    bool OnAppInitializing(Tizen::App::AppRegistry&) override {
        Frame* const frame = AddFrame(std::make_unique<Frame>());
        frame->Construct();
        frame->AddKeyEventListener(*this);
        frame->AddTouchEventListener(*this);
        _timer.Construct(*this);
        _surface = platform::GlSurface::create();
        if (_isMode("keyboard")) {
            _showKeyboard(*frame);
        } else if (_isMode("sound")) {
            _tone = std::make_unique<Tone>();
        }
        // Without a surface the start fails, so the drawing code can use it unchecked.
        return _surface != nullptr;
    }

    void OnForeground() override { _timer.Start(0); }

    void OnTimerExpired(Base::Runtime::Timer&) override {
        // Each expiry starts the timer anew, which keeps the frames coming. With a delay of 0 the
        // next is due as soon as the UI thread is free.
        _timer.Start(0);
        _drawFrame(1, 0);
    }

    void OnKeyPressed(Control const&, KeyCode) override {
        if (_isMode("request")) {
            // The join holds the UI thread until the box is answered. No timer event can draw
            // meanwhile, so the box has to be shown and answered without this thread's event loop.
            std::thread(_askFromAnotherThread).join();
        } else if (_isMode("loading")) {
            // Cancelled first, or the next expiry would paint red over the green frame.
            _timer.Cancel();
            _drawOnAnotherThread();
        }
    }

    void OnTouchReleased(Control const&, Graphics::Point const&, TouchEventInfo const& info) override {
        REPORT("released %u", info.GetPointId());
    }

    void OnKeypadActionPerformed(Control& field, KeypadAction) override {
        REPORT("sent %s", static_cast<EditField&>(field).GetText().ToUtf8().c_str());
        // Removes the whole form, and with it the field whose callback is running, so the text is
        // read before.
        GetAppFrame()->RemoveControl(*field.GetParent());
    }

    bool _isMode(char const* mode) const {
        // Index 0 is the program's name, because OspMain passes on all of argv. Without an
        // argument no mode matches and only the frames are drawn.
        Base::String const* const argument = GetAppArguments().GetAt(1);
        return argument && *argument == mode;
    }

    void _showKeyboard(Frame& frame) {
        Form* const form = frame.AddControl(std::make_unique<Form>());
        form->Construct(FormStyle::Normal);
        // An opaque form would hide the GL picture beneath it.
        form->SetBackgroundColor(Graphics::Colors::Transparent);
        // The form lies over the frame, so it needs the listener as well for touches to be
        // reported.
        form->AddTouchEventListener(*this);
        frame.SetCurrentForm(*form);
        EditField* const field = form->AddControl(std::make_unique<EditField>());
        field->Construct({108, 285, 737, 57});
        field->AddKeypadEventListener(*this);
        field->ShowKeypad();
    }

    void _drawFrame(float red, float green) {
        auto const [width, height] = _surface->size();
        // The upper half is cleared with alpha 0 and the lower with 1, so the two would differ in
        // more than color if alpha counted on the screen.
        glClearColor(red, green, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT);
        glEnable(GL_SCISSOR_TEST);
        // GL counts rows from the bottom, so this is the lower half: rows 0 to 359 of 720. glClear
        // keeps to the scissor box, which is why the test is switched off again before the next
        // frame clears everything.
        glScissor(0, 0, width, height / 2);
        glClearColor(0, 0, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glDisable(GL_SCISSOR_TEST);
        _surface->present();
    }

    void _drawOnAnotherThread() {
        _surface->makeUploadContextCurrent();
        GLuint texture = 0;
        glGenTextures(1, &texture);
        // A name from glGenTextures becomes a texture only when it is bound; without this
        // glIsTexture would be false even with sharing.
        glBindTexture(GL_TEXTURE_2D, texture);
        // Hands the commands to GL before the other thread asks about the texture from its own
        // context.
        glFlush();
        std::thread([&] {
            bool const isCurrent = _surface->makeCurrent();
            REPORT("texture is shared: %d", isCurrent && glIsTexture(texture));
            _drawFrame(0, 1);
            // A context can be current in one thread at a time, so this thread has to let go
            // before the UI thread takes it back below.
            _surface->releaseCurrent();
        }).join();
        REPORT("context is back: %d", _surface->makeCurrent());
    }

    // Static, so the second thread touches nothing of the app while the UI thread waits for it.
    static void _askFromAnotherThread() {
        MessageBox box;
        box.Construct("Connection lost", "Check your connection\n and start again.", MessageBoxStyle::Ok);
        MessageBoxResult answer{};
        box.ShowAndWait(answer);
        REPORT("answer %d", static_cast<int>(answer));
    }

    Base::Runtime::Timer _timer;
    std::unique_ptr<platform::GlSurface> _surface;
    std::unique_ptr<Tone> _tone;
};

} // namespace

int OspMain(int argc, char** argv) {
    Base::Collection::ArrayList arguments;
    for (int i = 0; i < argc; ++i) {
        // The list lives until Execute returns, so GetAppArguments can be used throughout the run.
        arguments.Add(std::make_unique<Base::String>(argv[i]));
    }
    // Like a game that only logs a failed start.
    App::UiApp::Execute([]() -> App::UiApp* { return new ProbeApp; }, &arguments);
    return 0;
}
