#pragma once

#include "platform/app/AppRegistry.h"
#include "platform/base/ArrayList.h"

#include <memory>

/// Every program's entry point, which the `main` of the library `platform_main` calls.
extern "C" int OspMain(int argc, char** argv);

namespace Tizen::Ui::Controls {
class Frame;
}

namespace Tizen::App {

class AppResource;

/// The running application: its folders and settings, and the notices of its life cycle. A process has one at
/// a time. The notices arrive on the UI thread, which is the one that called `UiApp::Execute`.
class App {
public:
    App(App const&) = delete;
    App& operator=(App const&) = delete;
    virtual ~App();

    /// Null while there is none.
    static App* GetInstance();

    // Absolute paths that end with a slash.
    static Base::String GetAppRootPath();
    static Base::String GetAppDataPath();
    static Base::String GetAppResourcePath();

    AppRegistry* GetAppRegistry() { return &_registry; }
    AppResource* GetAppResource();

    /// Asks for the end, which comes once the running callback has returned. Any thread.
    result Terminate();

    /// False from either ends the application, through `OnAppTerminating`, and fails `Execute`.
    virtual bool OnAppInitializing(AppRegistry&) { return true; }
    virtual bool OnAppInitialized() { return true; }
    virtual bool OnAppWillTerminate() { return true; }
    virtual bool OnAppTerminating(AppRegistry&, bool /*forcedTermination*/) { return true; }
    /// The two alternate, starting with the foreground.
    virtual void OnForeground() {}
    virtual void OnBackground() {}
    /// A desktop sends neither.
    virtual void OnLowMemory() {}
    virtual void OnBatteryLevelChanged(int /*level*/) {}

protected:
    App();

private:
    AppRegistry _registry;
    std::unique_ptr<AppResource> _resource;
};

/// An application with a screen.
class UiApp : public App {
public:
    using Factory = UiApp* (*)();

    UiApp();
    ~UiApp() override;

    static UiApp* GetInstance();

    /// Opens the screen, makes the application with `factory`, runs it until it ends and deletes it.
    static result Execute(Factory factory, Base::Collection::ArrayList const* arguments);
    /// The strings that `Execute` was given.
    Base::Collection::ArrayListT<Base::String> const& GetAppArguments() const { return _arguments; }

    /// Takes the application's one frame and initialises it. Returns it.
    template <typename FrameClass>
    FrameClass* AddFrame(std::unique_ptr<FrameClass> frame) {
        FrameClass* const added = frame.get();
        _setFrame(std::move(frame));
        return added;
    }
    /// Terminates and destroys the frame. One that is left goes after `OnAppTerminating`.
    void RemoveFrame();
    /// Null while there is none.
    Ui::Controls::Frame* GetAppFrame() const { return _frame.get(); }

private:
    void _setFrame(std::unique_ptr<Ui::Controls::Frame> frame);

    Base::Collection::ArrayListT<Base::String> _arguments;
    std::unique_ptr<Ui::Controls::Frame> _frame;
};

} // namespace Tizen::App
