/*
 * Keeps a pointer to the running application and takes it through its life. Execute opens the
 * session, lets the factory make the application, initialises it and runs the session, then tears
 * everything down in a fixed order. Terminate only asks the session to end, so the teardown
 * happens in Execute after the session's run has returned.
 */
#include "platform/app/App.h"

#include "platform/app/AppResource.h"
#include "platform/controls/Frame.h"
#include "platform/host/Environment.h"
#include "platform/host/EventLoop.h"
#include "platform/host/Session.h"
#include "platform/ui/Scene.h"

#include <atomic>

namespace Tizen::App {
namespace {

// Atomic, so that other threads can read it. It doesn't own the application, which Execute holds.
std::atomic<App*> runningApp = nullptr;

} // namespace

App::App() {
    runningApp = this;
}

App::~App() {
    runningApp = nullptr;
}

App* App::GetInstance() {
    return runningApp;
}

Base::String App::GetAppRootPath() {
    return platform::environment::appRoot();
}

Base::String App::GetAppDataPath() {
    return GetAppRootPath() + "data/";
}

Base::String App::GetAppResourcePath() {
    return GetAppRootPath() + "res/";
}

AppResource* App::GetAppResource() {
    // Made on first use, so an application that asks for no resource never reads the strings file.
    if (!_resource) {
        _resource = std::make_unique<AppResource>();
    }
    return _resource.get();
}

result App::Terminate() {
    platform::Session::instance().requestEnd();
    return Result::Success;
}

UiApp::UiApp() = default;

UiApp::~UiApp() {
    RemoveFrame();
}

UiApp* UiApp::GetInstance() {
    return dynamic_cast<UiApp*>(App::GetInstance());
}

result UiApp::Execute(Factory factory, Base::Collection::ArrayList const* arguments) {
    platform::Session& session = platform::Session::instance();
    if (!factory) {
        return Result::InvalidArgument;
    }
    if (result const opened = session.open(); IsFailed(opened)) {
        return opened;
    }

    std::unique_ptr<UiApp> app(factory());
    // Items that aren't strings are skipped. The copies are made before the first notice, so
    // OnAppInitializing can already read them.
    for (int i = 0; arguments && i < arguments->GetCount(); ++i) {
        if (auto const* argument = arguments->GetAt<Base::String>(i)) {
            app->_arguments.Add(*argument);
        }
    }
    // When OnAppInitializing returns false, OnAppInitialized isn't called.
    bool const isInitialized = app->OnAppInitializing(*app->GetAppRegistry()) && app->OnAppInitialized();
    if (isInitialized) {
        session.run();
        app->OnAppWillTerminate();
    }
    app->OnAppTerminating(*app->GetAppRegistry(), false);
    app->RemoveFrame();
    // Saving comes after OnAppTerminating, so settings changed there are kept, and before the
    // reset, because the registry is a member of the application.
    app->GetAppRegistry()->Save();
    app.reset();
    session.close();
    return isInitialized ? Result::Success : Result::InvalidState;
}

void UiApp::RemoveFrame() {
    if (_frame) {
        // The scene holds a plain pointer, so it must let go before the frame is given away.
        platform::Scene::instance().setFrame(nullptr);
        platform::EventLoop::instance().dispose(std::move(_frame));
    }
}

void UiApp::_setFrame(std::unique_ptr<Ui::Controls::Frame> frame) {
    RemoveFrame();
    _frame = std::move(frame);
    platform::Scene::instance().setFrame(_frame.get());
}

} // namespace Tizen::App
