#include "game/ui/TizenOnScreenKeyboardImpl.h"

#include "os/tizen/Tackle.h"
#include "ovs/Log.h"

#include <algorithm>

namespace ui {
namespace {

constexpr char const* logChannel = "ui";

} // namespace

void TizenOnScreenKeyboardImpl::show() {
    OVS_LOG_REPORT(logChannel) << "show() requested";
    int const screenWidth = static_cast<int>(inp::KeypadOverlay::screenBounds().width);
    auto field = inp::KeypadOverlay::createField({0, 0, screenWidth, 1});
    field->AddTextEventListener(*this);
    _overlay.show(std::move(field));
    OVS_LOG_REPORT(logChannel) << "show() finished";
}

void TizenOnScreenKeyboardImpl::hide() {
    OVS_LOG_REPORT(logChannel) << "hide() requested";
    _overlay.hide();
    OVS_LOG_REPORT(logChannel) << "hide() finished";
}

void TizenOnScreenKeyboardImpl::OnTextValueChanged(Tizen::Ui::Control const&) {
    OVS_LOG_REPORT(logChannel) << "OnTextValueChanged";
    if (!visible()) {
        return;
    }
    str::Prop const text = os::tizen::Tackle::unsafe_utf8String(_overlay.field()->GetText());
    if (!text.isNull()) {
        _applyText(text.view().substr(0, maxTextBytes));
    }
}

void TizenOnScreenKeyboardImpl::OnTextValueChangeCanceled(Tizen::Ui::Control const&) {
    OVS_LOG_REPORT(logChannel) << "OnTextValueChangeCanceled";
}

void TizenOnScreenKeyboardImpl::_applyText(std::string_view text) {
    size_t const kept = std::ranges::mismatch(_text, text).in1 - _text.begin();
    size_t const deleted = _text.size() - kept;
    _text = text;
    for (size_t count = 0; count < deleted; ++count) {
        _listener->onCharDelete();
    }
    for (char const added : text.substr(kept)) {
        _listener->onCharAdd(added);
    }
}

} // namespace ui
