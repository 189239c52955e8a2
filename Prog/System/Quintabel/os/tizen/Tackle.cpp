#include "os/tizen/Tackle.h"

#include "ovs/Log.h"
#include "platform/app/App.h"

namespace os::tizen {

cstl::Event0<cstl::PolicyMultithreadCriticalSection> hardwareKeyDownEvent;
cstl::Event0<cstl::PolicyMultithreadCriticalSection> alarmWentOffEvent;

Tackle::Tackle() : _dataPath(Tizen::App::App::GetAppDataPath().ToUtf8()) {}

str::Prop Tackle::unsafe_utf8String(Tizen::Base::String const& text) {
    std::string const utf8 = text.ToUtf8();
    // The conversion replaces an unpaired surrogate, which shows on the way back.
    if (Tizen::Base::String(utf8) != text) {
        OVS_LOG_ERROR("os.tizen.Tackle") << "unsafe_utf8String() failed";
        return {};
    }
    return utf8.c_str();
}

} // namespace os::tizen
