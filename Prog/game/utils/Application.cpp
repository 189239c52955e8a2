/*
 * Converts the texts for the platform, waits for the user's answer and turns a confirmation into a
 * request for a successful end.
 */
#include "game/utils/Application.h"

#include "platform/controls/MessageBox.h"
#include "shell/Main.h"

#include <cstdlib>

namespace utils {
namespace {

/// A longer text is cut.
Tizen::Base::String toPlatformText(Utf16 const* text) {
    char utf8[1024] = {};
    utf16Toutf8(text, utf8, sizeof(utf8));
    return utf8;
}

} // namespace

void showMessageAndTerminate(Utf16 const* title, Utf16 const* text, Utf16 const*) {
    using namespace Tizen::Ui::Controls;
    MessageBox box;
    box.Construct(toPlatformText(title), toPlatformText(text), MessageBoxStyle::Ok);
    // Preset so that without an Ok from the box, no end is requested.
    MessageBoxResult answer = MessageBoxResult::Closed;
    box.ShowAndWait(answer);
    if (answer == MessageBoxResult::Ok) {
        crt::ext::main::requestTermination(EXIT_SUCCESS);
    }
}

} // namespace utils
