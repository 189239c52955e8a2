#pragma once

#include "cstl/StringDC.h"
#include "str/Utf.h"

namespace net::proto {

/// Tells the user that the server can't be reached. The UI thread makes it, since the language tables are
/// that thread's; any thread may show it.
class ConnectionLostDialog {
public:
    ConnectionLostDialog();

    /// Blocks until it is closed. Confirming it asks for the application's end.
    void show() const;

private:
    cstl::StringDC<utils::Utf16> _title;
    cstl::StringDC<utils::Utf16> _text;
    cstl::StringDC<utils::Utf16> _button;
};

/// Makes the dialog and shows it, on the UI thread.
inline void showConnectionLost() {
    ConnectionLostDialog().show();
}

} // namespace net::proto
