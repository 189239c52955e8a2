/*
 * Reads a theme's style file into a list of "Block.Name" entries and answers queries for texts,
 * paths, bitmaps, colours and numbers from it. All state is static: LoadTheme sets the name and
 * folder, empties the list and has LoadThemeFile fill it line by line through _addEntry. The
 * getters search that list first and the defaults second, taking an exact key before a pattern.
 * Some of them add an entry for a missing key, so a query can change the list and invalidate
 * pointers into it.
 */
#include "apps/compass/Theme.h"

#include "platform/io/File.h"
#include "platform/media/Image.h"

#include <algorithm>

namespace compass {

using Tizen::Io::File;

namespace {

String folderOf(String const& theme) {
    return UiApp::GetAppDataPath() + "/Themes/" + theme + "/";
}

String trimmed(String text) {
    text.Trim();
    return text;
}

/// The pattern without its stars, if it matches `key`.
std::optional<String> match(String const& pattern, String const& key) {
    // The star decides which end is left open. "Compass.*" gives the text "Compass." and matches
    // "Compass.Color" by its start, while "*.Color" matches it by its end. With stars at both ends
    // the search begins at index 1, so at least one character must come before the text.
    bool const isOpenAtStart = pattern.StartsWith("*");
    String text = pattern.SubString(isOpenAtStart ? 1 : 0);
    bool const isOpenAtEnd = text.EndsWith("*");
    text = text.SubString(0, text.GetLength() - (isOpenAtEnd ? 1 : 0));

    // Style files rely on a key without stars matching like one with both.
    bool const matches = isOpenAtStart == isOpenAtEnd ? key.IndexOf(text, 1) != String::NotFound
                         : isOpenAtStart              ? key.EndsWith(text)
                                                      : key.StartsWith(text);
    return matches ? std::optional(text) : std::nullopt;
}

StringTuple const* find(std::vector<StringTuple> const& entries, String const& key) {
    // An exact key wins at once, whatever patterns stand before it in the list. The pointer
    // returned leads into the vector, so adding or erasing entries can leave it dangling.
    if (auto const exact = std::ranges::find(entries, key, &StringTuple::key); exact != entries.end()) {
        return &*exact;
    }
    StringTuple const* best = nullptr;
    for (StringTuple const& entry : entries) {
        auto const text = match(entry.key, key);
        if (text && (!best || text->GetLength() > best->key.GetLength())) {
            best = &entry;
        }
    }
    return best;
}

/// 0 unless there are two hexadecimal digits at `index`.
std::uint8_t hexPairAt(String const& text, int index) {
    constexpr int radix = 16;
    int high = 0;
    int low = 0;
    // Each digit is parsed alone, so one bad digit turns the whole pair into 0. For "1A", high is
    // 1 and low is 10, which gives 1 * 16 + 10 = 26.
    bool const isPair = !IsFailed(Integer::Parse(text.SubString(index, 1), radix, high)) &&
                        !IsFailed(Integer::Parse(text.SubString(index + 1, 1), radix, low));
    return static_cast<std::uint8_t>(isPair ? high * radix + low : 0);
}

} // namespace

void Theme::LoadTheme(String const& name) {
    AppLog("LoadTheme: %s", name.ToUtf8().c_str());
    // Loading the current theme again does nothing, so a changed style file is not reread until
    // UnloadTheme or another theme comes between.
    if (pCurrentTheme && *pCurrentTheme == name) {
        return;
    }
    // The folder must be set before the file is read, because _addEntry copies it into each entry.
    pCurrentThemePath = std::make_unique<String>(folderOf(name));
    pCurrentTheme = std::make_unique<String>(name);
    // Replaces the old theme's entries with an empty list, so none of them shine through where the
    // new file lacks a key.
    _pValues.emplace();
    LoadThemeFile(*pCurrentThemePath + name + ".css");
}

void Theme::LoadThemeFile(String const& path) {
    AppLog("LoadThemeFile: %s", path.ToUtf8().c_str());
    if (!File::IsFileExist(path)) {
        AppLog("File not found!");
        return;
    }
    File file;
    if (IsFailed(file.Construct(path, "r"))) {
        AppLog("ERROR: Could not load Style!");
        return;
    }
    String block;
    for (String line; !IsFailed(file.Read(line));) {
        line.Trim();
        // Tested before the brace and the colon, so that a commented-out header or entry has no
        // effect.
        if (line.StartsWith("//")) {
            continue;
        }
        if (line.EndsWith("{")) {
            // Whatever stands before the brace goes too, blank or not. Style files are written to suit that.
            block = trimmed(line.SubString(0, line.GetLength() - 2));
        } else if (int const colon = line.IndexOf(":"); colon >= 1) {
            // The block name holds until the next header, as a closing brace alone is ignored. A
            // line without a colon, or with one at its very start, is ignored too.
            _addEntry(block, line, colon);
        }
    }
}

void Theme::UnloadTheme() {
    // Without a list, lookups go straight to the defaults. Clearing the name below lets LoadTheme
    // load the same theme again.
    _pValues.reset();
    _pDefaultValues.clear();
    pCurrentTheme.reset();
    pCurrentThemePath.reset();
}

StringTuple const* Theme::GetStringTuple(String const& key, bool useDefaults) {
    if (useDefaults || !_pValues) {
        return find(_pDefaultValues, key);
    }
    if (StringTuple const* const entry = find(*_pValues, key)) {
        return entry;
    }
    AppLog("Theme-Value not found: %s", key.ToUtf8().c_str());
    // Recurses once at most, since the call with useDefaults set returns from the first branch.
    return GetStringTuple(key, true);
}

String Theme::GetThemeStringValue(String const& key) {
    if (StringTuple const* const entry = _lookUp(key)) {
        return entry->value;
    }
    // Remembered, so that it is logged only once.
    if (_pValues) {
        _pValues->push_back({key, {}, {}});
    }
    return {};
}

String Theme::GetThemePathValue(String const& key) {
    if (key.IsEmpty()) {
        return {};
    }
    if (StringTuple const* const entry = _lookUp(key)) {
        return entry->path + entry->value;
    }
    String const fallback = folderOf("Metall");
    if (_pValues) {
        // The remembered entry has an empty value, so the next query joins folder and value to the
        // same fallback folder, without logging again.
        _pValues->push_back({key, {}, fallback});
    }
    return fallback;
}

std::unique_ptr<Bitmap> Theme::GetThemeBitmapN(String const& key) {
    String const path = GetThemePathValue(key);
    if (path.IsEmpty()) {
        AppLog("Theme::GetThemeBitmapN: Path-Value not found %s", key.ToUtf8().c_str());
        return nullptr;
    }
    return Tizen::Media::Image().DecodeN(path, PixelFormat::Argb8888);
}

Color Theme::GetThemeColor(String const& key) {
    constexpr int alphaIndex = 7;
    StringTuple const* const entry = _lookUp(key);
    if (!entry) {
        return Colors::White;
    }
    String const& text = entry->value;
    // The digits start after the "#". In "#FF8000" the pairs at 1, 3 and 5 give 255, 128 and 0,
    // and alpha is touched just when the text goes on past index 6.
    Color color{hexPairAt(text, 1), hexPairAt(text, 3), hexPairAt(text, 5)};
    if (text.GetLength() > alphaIndex) {
        color.alpha = hexPairAt(text, alphaIndex);
    }
    return color;
}

int Theme::GetThemeIntValue(String const& key) {
    int value = 0;
    Integer::Parse(GetThemeStringValue(key), value);
    return value;
}

bool Theme::IsThemeValueSet(String const& key) {
    StringTuple const* const entry = GetStringTuple(key, false);
    return entry && entry->value != "default";
}

void Theme::_addEntry(String const& block, String const& line, int colon) {
    // In block "Compass", the line "Color : #FF0000" becomes the key "Compass.Color" and the value
    // "#FF0000". The caller passes the first colon, so later ones stay in the value.
    StringTuple entry{trimmed(block + "." + trimmed(line.SubString(0, colon))),
                      trimmed(line.SubString(colon + 1)), pCurrentThemePath ? *pCurrentThemePath : String()};
    AppLog("Found Style Value: %s = %s", entry.key.ToUtf8().c_str(), entry.value.ToUtf8().c_str());
    Entries& entries = _pValues ? *_pValues : _pValues.emplace();
    // Keeps each added key unique: the later definition replaces the earlier one, also across
    // several style files.
    std::erase_if(entries, [&](StringTuple const& old) { return old.key == entry.key; });
    entries.push_back(std::move(entry));
}

StringTuple const* Theme::_lookUp(String const& key) {
    StringTuple const* const entry = GetStringTuple(key, false);
    if (!entry) {
        AppLog("Unknown Theme Value queried: %s", key.ToUtf8().c_str());
    }
    return entry;
}

} // namespace compass
