/*
 * Translates the texts once, in the constructor, and keeps them, so that `show` needs no language
 * tables.
 */
#include "game/net/proto/ConnectionLostDialog.h"

#include "game/utils/Application.h"
#include "lang/StringTranslator.h"

namespace net::proto {
namespace {

cstl::StringDC<utils::Utf16> translate(char const* key) {
    constexpr unsigned initialCapacity = 128;
    cstl::StringTranslator translator(initialCapacity, mem::defaultPool());
    translator.appendLoc(key);
    return translator.getText();
}

} // namespace

// The English texts are the translator's keys, so a change here needs the same change in the
// language tables.
ConnectionLostDialog::ConnectionLostDialog()
    : _title(translate("Connection lost")),
      _text(
          translate("Server connection lost!!!\n Check your internet connection\n and restart application.")),
      _button(translate("Ok")) {}

void ConnectionLostDialog::show() const {
    utils::showMessageAndTerminate(_title.c_str(), _text.c_str(), _button.c_str());
}

} // namespace net::proto
