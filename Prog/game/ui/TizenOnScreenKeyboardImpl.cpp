/*
 * Derives typing from an edit field by comparing its whole text with the copy kept since the last
 * change. Each change replaces the copy, trims it if it has grown too long, and then goes to the
 * listener byte by byte. A new field starts with the kept copy.
 */
#include "game/ui/TizenOnScreenKeyboardImpl.h"

#include "os/tizen/Tackle.h"
#include "ovs/Log.h"

#include <algorithm>

namespace ui {
namespace {

constexpr char const* logChannel = "ui";

/// The field never empties by itself, also when the script has sent its text. So it forgets its beginning,
/// and always has room for as much again.
constexpr size_t keptBytes = 2000;
constexpr int fieldLength = 2 * keptBytes;

// In UTF-8 the second and later bytes of a character have the form 10xxxxxx.
bool isInsideCharacter(char utf8Byte) {
    return (utf8Byte & 0xC0) == 0x80;
}

} // namespace

void TizenOnScreenKeyboardImpl::show() {
    OVS_LOG_REPORT(logChannel) << "show() requested";
    int const screenWidth = static_cast<int>(inp::KeypadOverlay::screenBounds().width);
    auto field = inp::KeypadOverlay::createField({0, 0, screenWidth, 1}, fieldLength);
    // Set before the listener is added, so that restoring the old text can't be heard as typing.
    field->SetText(_text);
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
        std::string const oldText = std::exchange(_text, text.view());
        // First, since the listener may hide the field.
        _makeRoom();
        // Takes the untrimmed text, because a beginning cut from `_text` would otherwise be
        // reported as deletions.
        _reportChange(oldText, text.view());
    }
}

void TizenOnScreenKeyboardImpl::OnTextValueChangeCanceled(Tizen::Ui::Control const&) {
    OVS_LOG_REPORT(logChannel) << "OnTextValueChangeCanceled";
}

// Keeps the common beginning, deletes the rest and adds what is new: "cat" to "car" keeps 2 bytes,
// deletes one and adds 'r'.
void TizenOnScreenKeyboardImpl::_reportChange(std::string_view from, std::string_view to) const {
    size_t const kept = std::ranges::mismatch(from, to).in1 - from.begin();
    for (size_t count = kept; count < from.size(); ++count) {
        _listener->onCharDelete();
    }
    for (char const added : to.substr(kept)) {
        _listener->onCharAdd(added);
    }
}

void TizenOnScreenKeyboardImpl::_makeRoom() {
    if (_text.size() <= keptBytes) {
        return;
    }
    // With 2001 bytes the cut starts at 1, and moves on if that is the middle of a character, so
    // slightly less than the limit may remain.
    size_t start = _text.size() - keptBytes;
    while (isInsideCharacter(_text[start])) {
        ++start;
    }
    _text.erase(0, start);
    // The field must hold the same text as the copy, or the next comparison would start from a
    // wrong beginning.
    _overlay.field()->SetText(_text);
}

} // namespace ui
