/*
 * Builds a text from a language string by replacing its bracketed tags in one pass from left to
 * right. `expandText` hands each tag to `appendValue`, which takes `fb_` names from the user's
 * details and the others from the script's table. Inserted values aren't scanned again, so a
 * bracket inside a user's name stays as it is.
 */
#include "game/social/ExpandText.h"

#include "gprj/Language.h"
#include "lang/WideText.h"
#include "luax/Native.h"
#include "luax/Table.h"

namespace social {
namespace {

using utils::Utf16;
using utils::WideText;
using Units = std::vector<Utf16>;

constexpr size_t maxTagLength = 31;
constexpr Utf16 feminineEnding = 0x0430;

template <class Range>
void append(Units& output, Range const& text) {
    output.insert(output.end(), text.begin(), text.end());
}

/// In UTF-8, as scripts write their keys.
std::string tagName(WideText name) {
    Units terminated(name.begin(), name.end());
    terminated.push_back(0);
    // A UTF-16 unit needs at most three bytes in UTF-8, so 31 units fit in 93 bytes and the
    // terminator. `appendValue` must refuse longer tags before it calls this.
    char text[3 * maxTagLength + 1];
    utils::utf16Toutf8(terminated.data(), text, sizeof(text));
    return text;
}

void appendUserDetail(Units& output, std::string const& name, SocialNetworkUser const& user) {
    if (name == "fb_first_name") {
        append(output, user.first_name.view());
    } else if (name == "fb_last_name") {
        append(output, user.last_name.view());
    } else if (name == "fb_ru_verb_gender_fixup" && user.gender == FEMALE) {
        output.push_back(feminineEnding);
    }
}

/// False when the tag has no value.
bool appendValue(Units& output, WideText tag, luax::Table const& params, SocialNetworkUser const& user) {
    if (tag.size() > maxTagLength) {
        return false;
    }
    std::string const name = tagName(tag);
    if (name.starts_with("fb_")) {
        appendUserDetail(output, name, user);
        // True even if nothing was appended, so that an unknown `fb_` tag, or the verb ending for
        // a user who isn't female, vanishes instead of staying as written.
        return true;
    }
    luax::Object const value = params.get(name.c_str());
    if (Utf16 const* const wide = luax::toNative<Utf16>(value)) {
        append(output, utils::wideText(wide));
        return true;
    }
    if (value.type() == LUA_TSTRING) {
        append(output, std::string_view(value.toString().data()));
        return true;
    }
    return false;
}

} // namespace

cstl::StringDC<Utf16> expandText(char const* key, luax::Table const& params, SocialNetworkUser const& user) {
    if (!key) {
        return {};
    }
    Utf16 scratch[maxExpandedLength + 1];
    // A copy, because reading `params` may run a script that changes the language.
    Units text;
    append(text,
           utils::wideText(gprj::helpers::getLocalizedStringIfExists(key, scratch, std::size(scratch))));

    Units output;
    for (auto position = text.begin(); position != text.end() && output.size() < maxExpandedLength;
         ++position) {
        if (*position != '[') {
            output.push_back(*position);
            continue;
        }
        auto const open = position;
        position = std::find(open, text.end(), ']');
        if (position == text.end()) {
            // A bracket that is never closed drops the rest of the text: "Hi [name" gives "Hi ".
            break;
        }
        if (!appendValue(output, WideText(open + 1, position), params, user)) {
            append(output, WideText(open, position + 1));
        }
    }
    // The loop tests the length only between pieces, so one value can overshoot: 1020 units and a
    // name of 10 make 1030, which are cut to 1023.
    output.resize(std::min(output.size(), maxExpandedLength));
    output.push_back(0);
    return output.data();
}

} // namespace social
