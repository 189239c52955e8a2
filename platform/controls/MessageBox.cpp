/*
 * Holds a message box's texts, style and time limit, and runs a dialog that shows them.
 * `Construct` only stores its arguments, so `ShowAndWait` builds a new dialog from them on each
 * call. It then translates the dialog's outcome into the answer that fits the buttons on show.
 */
#include "platform/controls/MessageBox.h"

#include "platform/base/Log.h"
#include "platform/host/Dialog.h"
#include "platform/host/Session.h"

namespace Tizen::Ui::Controls {

result MessageBox::Construct(Base::String const& title, Base::String const& text, MessageBoxStyle style,
                             int timeoutMilliseconds) {
    // A negative time is refused before any field changes, so the values of an earlier call stay
    // in force.
    if (timeoutMilliseconds < 0) {
        return Result::InvalidArgument;
    }
    _title = title;
    _text = text;
    _style = style;
    _timeoutMilliseconds = timeoutMilliseconds;
    return Result::Success;
}

result MessageBox::ShowAndWait(MessageBoxResult& answer) {
    using platform::Dialog;
    // A headless run shows the box to nobody.
    platform::log(platform::logTag, "message box \"%s\": %s", _title.ToUtf8().c_str(),
                  _text.ToUtf8().c_str());

    bool const asks = _style == MessageBoxStyle::YesNo;
    Dialog dialog(_title, _text,
                  asks ? std::vector<Base::String>{"Yes", "No"} : std::vector<Base::String>{"OK"});
    auto const timeout = std::chrono::milliseconds(_timeoutMilliseconds);
    // A limit of 0 is replaced by `forever`; passed on as it is, it would be a wait of no length.
    switch (dialog.run(_timeoutMilliseconds > 0 ? timeout : platform::Session::forever)) {
    case Dialog::Outcome::Confirmed:
        answer = asks ? MessageBoxResult::Yes : MessageBoxResult::Ok;
        break;
    case Dialog::Outcome::Cancelled:
        answer = asks ? MessageBoxResult::No : MessageBoxResult::Closed;
        break;
    case Dialog::Outcome::Abandoned:
        answer = MessageBoxResult::Closed;
        break;
    }
    return Result::Success;
}

} // namespace Tizen::Ui::Controls
