#pragma once

#include "cstl/Event.h"
#include "cstl/Singleton.h"
#include "str/Prop.h"

#include <string>

namespace Tizen::App {
class App;
}
namespace Tizen::Base {
class String;
}
namespace Tizen::Ui::Controls {
class Frame;
}

namespace os::tizen {

/// The arguments that the launcher gave to the program's entry point.
inline int mainArgc = 0;
inline char** mainArgv = nullptr;

/// Fired on the UI thread when the back key goes down.
extern cstl::Event0<cstl::PolicyMultithreadCriticalSection> hardwareKeyDownEvent;
/// Fired on the UI thread when a local notification's alarm goes off.
extern cstl::Event0<cstl::PolicyMultithreadCriticalSection> alarmWentOffEvent;

/// The engine's hold on the platform. The shell keeps the one instance from before the program's init
/// callback until after its term callback. UI thread only, except for reading the data path.
class Tackle : public cstl::Singleton<Tackle> {
public:
    struct Configuration {
        /// The name under which the application keeps its properties.
        wchar_t const* appName;
        /// Null while the platform application doesn't exist.
        Tizen::App::App* app;
    };

    struct Touch {
        enum Action : uint32_t { Pressed, Released, Moved, Cancelled };

        uint32_t pointId;
        Action action;
        /// Fractions of the control's width and height.
        float x;
        float y;
        /// In seconds.
        float time;
    };

    static inline Configuration configuration{L"OVSApp", nullptr};

    Tackle();

    /// The application's data folder, in UTF-8; it ends with a separator.
    std::string const& dataPath() const { return _dataPath; }

    /// Null while there is none.
    Tizen::Ui::Controls::Frame* frame() const { return _frame; }
    void setFrame(Tizen::Ui::Controls::Frame* frame) { _frame = frame; }

    /// The text in UTF-8, or the null string (logged) when it has no such form. Unsafe in that it interns the
    /// text, which only the UI thread may do.
    static str::Prop unsafe_utf8String(Tizen::Base::String const& text);

    cstl::Event1<Touch const&> touchEvent;

private:
    std::string _dataPath;
    Tizen::Ui::Controls::Frame* _frame = nullptr;
};

} // namespace os::tizen
