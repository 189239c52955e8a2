/*
 * Lays a platform edit field over the game and turns what is typed there into a signal. Activating
 * the device shows the field and deactivating it hides it. The send key and the setEnter signal
 * end in the same method, which empties the field and emits its text. The name prefix outlives the
 * field: it can be set while nothing is shown, and the next field starts with it.
 */
#include "game/input/TizenExtScreenKeyboardDevice.h"

#include "game/input/LogChannel.h"

#include <cstring>

namespace input {
namespace {

using Tizen::Base::ByteBuffer;
using Tizen::Base::String;
using EditField = inp::KeypadOverlay::EditField;

constexpr int unitBytes = sizeof(unsigned short);
constexpr size_t maxNameUnits = 512;

/// In fractions of the screen.
struct FieldLayout {
    float x;
    double y;
    float width;
    float height;
};

constexpr float wideAspect = 1.415f;
constexpr FieldLayout narrowLayout{0.104f, 0.016 + 0.385, 0.638f, 0.069f};
constexpr FieldLayout wideLayout{0.085f, 0.011 + 0.385, 0.576f, 0.08f};

// Tells the first half of a surrogate pair by its top six bits: 0xD83D gives 0xD800 and counts,
// 0xDE00 gives 0xDC00 and doesn't.
bool isLeadingSurrogate(unsigned short unit) {
    return (unit & 0xFC00) == 0xD800;
}

} // namespace

TizenExtScreenKeyboardDevice::TizenExtScreenKeyboardDevice(inp::Manager& manager)
    : DeviceBase(manager, keyCount) {
    input::setPlayerName.connect(this, &TizenExtScreenKeyboardDevice::setPlayerName);
    input::setEnter.connect(this, &TizenExtScreenKeyboardDevice::setEnter);
}

TizenExtScreenKeyboardDevice::~TizenExtScreenKeyboardDevice() {
    // The field has this device as its listener, so it goes before the device does.
    _overlay.hide();
    input::setPlayerName.disconnect(this, &TizenExtScreenKeyboardDevice::setPlayerName);
    input::setEnter.disconnect(this, &TizenExtScreenKeyboardDevice::setEnter);
}

bool TizenExtScreenKeyboardDevice::activate(bool on) {
    on ? show() : hide();
    return DeviceBase::activate(on);
}

Tizen::Graphics::Rectangle TizenExtScreenKeyboardDevice::fieldBounds(float screenWidth, float screenHeight) {
    // A screen of 1280 by 720 has an aspect of 1.78 and takes the wide layout: x is 108, y 285,
    // the width 737 and the height 57, all cut down to whole pixels. At 1024 by 768 the aspect is
    // 1.33, and the narrow layout applies.
    FieldLayout const& layout = screenWidth / screenHeight < wideAspect ? narrowLayout : wideLayout;
    return {static_cast<int>(layout.x * screenWidth), static_cast<int>(layout.y * screenHeight),
            static_cast<int>(layout.width * screenWidth), static_cast<int>(layout.height * screenHeight)};
}

void TizenExtScreenKeyboardDevice::show() {
    // A second request keeps the field that is there, with what has been typed into it.
    if (_overlay.isShown()) {
        return;
    }
    OVS_LOG_REPORT(logChannel) << "show() requested";
    auto field = inp::KeypadOverlay::createField(fieldBounds(_screenBounds.width, _screenBounds.height));
    field->SetText(_prefix);
    field->SetKeypadAction(Tizen::Ui::KeypadAction::Send);
    field->AddTextEventListener(*this);
    field->AddKeypadEventListener(*this);
    _overlay.show(std::move(field));
    OVS_LOG_REPORT(logChannel) << "show() finished";
}

void TizenExtScreenKeyboardDevice::hide() {
    OVS_LOG_REPORT(logChannel) << "hide() requested";
    _overlay.hide();
    OVS_LOG_REPORT(logChannel) << "hide() finished";
}

void TizenExtScreenKeyboardDevice::setEnter() {
    EditField* const field = _overlay.field();
    if (!field || field->GetTextLength() < 1) {
        return;
    }
    // Length and bytes are both taken before the field is cleared, since they come from its
    // current text.
    size_t const length = field->GetTextLength();
    std::unique_ptr<ByteBuffer> const bytes = _encoding->GetBytesN(field->GetText());
    // Before the signal, whose listeners may hide the field.
    field->Clear();
    field->Invalidate(false);
    // The name was part of the text just sent, so the next field starts empty unless a new name is
    // set.
    _prefix.Clear();

    KeyboardText text;
    if (unsigned short* const units = bytes ? text.allocate(length) : nullptr) {
        std::memcpy(units, bytes->GetPointer(), length * unitBytes);
        // The copy covers just the text's own units, so the terminator is added by hand.
        units[length] = 0;
        onSendPressed.emit(text);
    }
    inp::restoreDrawingContext();
}

void TizenExtScreenKeyboardDevice::setPlayerName(KeyboardText name) {
    // The new name is stored even without a field, for show() to use. The old one is needed below
    // to find where the player's own text begins.
    String const oldPrefix = std::exchange(_prefix, _decodeName(name));
    EditField* const field = _overlay.field();
    if (!field) {
        return;
    }
    String const& text = field->GetText();
    // With the old name "Ann: " and the new one "Bob: ", a field of "Ann: hi" yields "hi" and
    // becomes "Bob: hi". If the player has edited the old name, the whole text counts as the
    // message and is kept. It is copied out before the field is cleared.
    String const message = text.StartsWith(oldPrefix) ? text.SubString(oldPrefix.GetLength()) : text;
    field->Clear();
    field->InsertTextAtCursorPosition(_prefix);
    field->InsertTextAtCursorPosition(message);
    field->Invalidate(false);
}

String TizenExtScreenKeyboardDevice::_decodeName(KeyboardText const& name) const {
    size_t length = name.length();
    if (length > maxNameUnits) {
        // A cut after a leading surrogate would separate it from its other half, so that unit is
        // dropped too and 511 remain.
        length = isLeadingSurrogate(name.c_str()[maxNameUnits - 1]) ? maxNameUnits - 1 : maxNameUnits;
    }
    ByteBuffer bytes;
    // Lengths here are in bytes. The cut above keeps them within the capacity of 1024.
    bytes.Construct(name.c_str(), 0, static_cast<int>(length) * unitBytes, maxNameUnits * unitBytes);
    String decoded;
    _encoding->GetString(bytes, decoded);
    return decoded;
}

void TizenExtScreenKeyboardDevice::OnKeypadActionPerformed(Control&, Tizen::Ui::KeypadAction action) {
    if (action == Tizen::Ui::KeypadAction::Send) {
        setEnter();
    }
}

void TizenExtScreenKeyboardDevice::OnTextValueChanged(Control const&) {
    // Changes are only logged, because the text is read from the field when it is sent.
    OVS_LOG_REPORT(logChannel) << "OnTextValueChanged";
}

void TizenExtScreenKeyboardDevice::OnTextValueChangeCanceled(Control const&) {
    OVS_LOG_REPORT(logChannel) << "OnTextValueChangeCanceled";
}

void TizenExtScreenKeyboardDevice::OnKeypadWillOpen(Control&) {
    OVS_LOG_REPORT(logChannel) << "OnKeypadWillOpen";
}

void TizenExtScreenKeyboardDevice::OnKeypadOpened(Control&) {
    OVS_LOG_REPORT(logChannel) << "OnKeypadOpened";
}

void TizenExtScreenKeyboardDevice::OnKeypadClosed(Control&) {
    OVS_LOG_REPORT(logChannel) << "OnKeypadClosed";
}

} // namespace input
