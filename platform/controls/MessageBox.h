#pragma once

#include "platform/base/String.h"

namespace Tizen::Ui::Controls {

enum class MessageBoxStyle { Ok = 1, YesNo = 4 };
enum class MessageBoxResult { Closed = 0, Ok = 1, Yes = 3, No = 4 };

/// A question over everything else on the screen, the GL picture included. For any thread.
class MessageBox {
public:
    /// A `timeoutMilliseconds` of 0 means none.
    result Construct(Base::String const& title, Base::String const& text, MessageBoxStyle style,
                     int timeoutMilliseconds = 0);

    /// Blocks until the box is closed. On the UI thread, timers and other events go on arriving meanwhile;
    /// any other thread serves the box by itself and needs nothing of the UI thread, which may well be
    /// waiting for it. Cancelling answers `No` where there is such a button, and otherwise `Closed`, as does
    /// the application's end.
    result ShowAndWait(MessageBoxResult& answer);

private:
    Base::String _title;
    Base::String _text;
    MessageBoxStyle _style = MessageBoxStyle::Ok;
    int _timeoutMilliseconds = 0;
};

} // namespace Tizen::Ui::Controls
