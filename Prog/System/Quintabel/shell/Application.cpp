#include "shell/Application.h"

#include "os/tizen/CommonInputListener.h"
#include "ovs/Log.h"
#include "platform/controls/Frame.h"
#include "platform/host/Environment.h"
#include "shell/LoopHandler.h"

#include <clocale>
#include <cstring>

namespace crt::ext::main::detail {
namespace {

using os::tizen::Tackle;

class GameFrame final : public Tizen::Ui::Controls::Frame {
    result OnInitializing() override {
        _input.attach();
        return Tizen::Result::Success;
    }

    os::tizen::CommonInputListener _input{*this};
};

/// Scripts and data files write numbers with a point, and the platform's libraries may set any locale at any
/// time.
void forceCLocale() {
    // Setting it is not safe beside other threads, so that is done only when it has changed.
    if (std::strcmp(std::setlocale(LC_ALL, nullptr), "C") != 0) {
        std::setlocale(LC_ALL, "C");
    }
}

} // namespace

Application::Application(LoopHandler& loop) : _loop(loop) {
    Tackle::configuration.app = this;
}

Application::~Application() {
    Tackle::configuration.app = nullptr;
}

bool Application::OnAppInitializing(Tizen::App::AppRegistry&) {
    forceCLocale();
    auto newFrame = std::make_unique<GameFrame>();
    newFrame->Construct();
    GameFrame* const frame = AddFrame(std::move(newFrame));
    Tackle::createInstance()->setFrame(frame);
    _frameTimer.Construct(*this);

    _loop.start({
        .width = frame->GetWidth(),
        .height = frame->GetHeight(),
        .aspect = frame->GetBoundsF().width / frame->GetBoundsF().height,
    });
    return true;
}

bool Application::OnAppTerminating(Tizen::App::AppRegistry&, bool) {
    _frameTimer.Cancel();
    _loop.stop();
    Tackle::destroyInstance();
    RemoveFrame();
    return true;
}

void Application::OnForeground() {
    _loop.enterForeground();
    _frameTimer.Start(0);
}

void Application::OnBackground() {
    _frameTimer.Cancel();
    _loop.enterBackground();
}

void Application::OnLowMemory() {
    OVS_LOG_WARNING(logChannel) << "the system is low on memory";
}

void Application::OnBatteryLevelChanged(int level) {
    OVS_LOG_REPORT(logChannel) << "battery level: " << level;
}

void Application::OnTimerExpired(Tizen::Base::Runtime::Timer&) {
    _frameTimer.Start(_shortestFrameMilliseconds());
    forceCLocale();
    _loop.runFrame();
}

int Application::_shortestFrameMilliseconds() const {
    // Beside a render thread our frames don't present, and so nothing else makes them wait.
    return _loop.hasRenderThread() && !platform::environment::isUnpaced() ? 1 : 0;
}

} // namespace crt::ext::main::detail
