/*
 * Gives scripts a mixed set of helpers: platform queries, file reading, text conversion and
 * fitting, logging, marketing calls and a few engine functions. Results reach scripts in different
 * ways: file contents as an object with its own `destroy`, wide text in one shared buffer, and
 * narrow text as a separate string.
 */
#include "cstl/ByteReader.h"
#include "font3/BaseFont.h"
#include "fs/async/FileHandle.h"
#include "game/bugReport/BugReport.h"
#include "game/stringUtils/TextFitting.h"
#include "game/utils/Application.h"
#include "game/utils/Marketing.h"
#include "lua/bind/Memory.h"
#include "lua/bind/Namespace.h"
#include "ovs/Log.h"

using namespace lua::bind;

namespace utils {
namespace {

// The values count up from 0, so `PLATFORM_TIZEN` is 3 and `PLATFORM_LAST` is 4, the number of
// platforms before it. A new platform belongs in front of `PLATFORM_LAST`.
enum Platform { PLATFORM_WIN32, PLATFORM_IOS, PLATFORM_ANDROID, PLATFORM_TIZEN, PLATFORM_LAST };

/// Of a conversion's result, with its terminator.
constexpr size_t conversionUnits = 256;

/// A whole file in memory.
struct String {
    // Counts all bytes, including zero bytes and whatever follows them, so it can exceed the
    // length of `asString()`.
    size_t length() const { return bytes.size(); }

    /// Up to the first zero byte.
    std::string_view asString() const {
        // For the bytes "ab", zero, "cd" this gives "ab", though `length()` is 5. Without a zero
        // byte, `find` gives `npos` and `substr` keeps everything. The view points into `bytes`
        // and must not outlive them.
        std::string_view const text = cstl::asText(bytes);
        return text.substr(0, text.find('\0'));
    }

    std::vector<std::byte> bytes;
};

// Moves the bytes into a new `String` that is handed over to the script, or gives null if the read
// yields nothing.
Adopted getFileContent(char const* path) {
    auto bytes = fs::async::readWholeFile(path);
    return toScript(bytes ? new String{std::move(*bytes)} : nullptr);
}

/// All results are one buffer, which scripts can see.
std::optional<SharedWideText> widen(char const* text) {
    // Static, so it outlives the call, but each conversion overwrites the one before: a script
    // that still holds an earlier result then sees the later text.
    static Utf16 buffer[conversionUnits];
    // All but the last unit, which stays zero whatever scripts write.
    static KnownBlock const block(std::as_bytes(std::span(buffer).first<conversionUnits - 1>()));
    return utf8Toutf16(text, buffer, conversionUnits) ? std::optional(SharedWideText{buffer}) : std::nullopt;
}

// The local buffer is enough because the result is copied into a string before returning. Its 256
// units are bytes here, so letters of two bytes each fit 127 times, with the terminator.
std::optional<std::string> narrow(Utf16 const* text) {
    char buffer[conversionUnits];
    return utf16Toutf8(text, buffer, conversionUnits) ? std::optional<std::string>(buffer) : std::nullopt;
}

void statReport(char const* text) {
    OVS_LOG_REPORT("luaStatReport") << text;
}

void registerGeneral(lua_State* state) {
    Namespace space(state, "utils");
    space.function("getPlatform", [] { return PLATFORM_TIZEN; })
        .function("getDeviceType", [] { return nullptr; })
        .function("isIphone5", [] { return false; })
        .function<&getFileContent>("getFileContent")
        .function<&widen>("utf8Toutf16")
        .function<&narrow>("utf16Toutf8")
        .function<&gotoAppStore, NilAllowed>("gotoAppStore")
        .function<&statReport, NilAllowed>("statReport")
        .constant("PLATFORM_WIN32", PLATFORM_WIN32)
        .constant("PLATFORM_IOS", PLATFORM_IOS)
        .constant("PLATFORM_ANDROID", PLATFORM_ANDROID)
        .constant("PLATFORM_TIZEN", PLATFORM_TIZEN)
        .constant("PLATFORM_LAST", PLATFORM_LAST);

    space.beginClass<String>("String")
        .method<&String::asString>("asString")
        .method<&String::length>("length")
        .destroyFunction("destroy");
}

// `adtrack` and `adwords` each have an `initAndReport`, and separate namespaces keep the two
// apart.
void registerMarketing(lua_State* state) {
    Namespace(state, "utils.adtrack").function<&adtrack::initAndReport, NilAllowed>("initAndReport");
    Namespace(state, "utils.adwords").function<&adwords::initAndReport, NilAllowed>("initAndReport");
    Namespace(state, "utils.mat")
        .function<&mat::init, NilAllowed>("init")
        .function<&mat::reportPurchase, NilAllowed>("reportPurchase");
}

// `strC` and `strW` are plain functions that take the string object as their argument, one for
// each of the two classes.
void registerStringUtils(lua_State* state) {
    using namespace stringUtils;
    Namespace space(state, "utils.stringUtils");
    space.beginClass<wstring>("wstring").constructor<>();
    space.beginClass<cstring>("cstring").constructor<>();
    space.function<&getMaxStrChar, NilAllowed>("getMaxStrChar")
        .function<&getMaxStrWChar, NilAllowed>("getMaxStrWChar")
        .function<&wordWrapChar, NilAllowed>("wordWrapChar")
        .function<&wordWrapWChar, NilAllowed>("wordWrapWChar")
        .function("strC", [](cstring const& text) { return text.strC(); })
        .function("strW", [](wstring const& text) { return text.strW(); });
}

} // namespace
} // namespace utils

void registerUtilsBindings(lua_State* state) {
    utils::registerGeneral(state);
    utils::registerMarketing(state);
    utils::registerStringUtils(state);
    Namespace(state, "bugReport").function("crashCpp", [] { bugReport::crashCpp(); });
    Namespace(state, "splash").function<&splash::destroy>("destroy");
}
