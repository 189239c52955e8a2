#pragma once

#include "apps/compass/PlatformNames.h"

#include <optional>

namespace compass {

/// One entry of a style file.
struct StringTuple {
    /// "Block.Name"; a star at either end makes it a pattern.
    String key;
    String value;
    /// The folder in which the value names a file.
    String path;
};

/// The values of the loaded theme's style file (docs/formats.md). A missing key is logged and gives a
/// default; it is never an error. UI thread only.
class Theme {
public:
    /// Both are null until a theme is loaded.
    static inline std::unique_ptr<String> pCurrentTheme;
    static inline std::unique_ptr<String> pCurrentThemePath;

    /// A theme whose file cannot be read counts as loaded, and has no values.
    static void LoadTheme(String const& name);
    /// Adds a style file's entries to the loaded ones.
    static void LoadThemeFile(String const& path);
    static void UnloadTheme();

    /// The entry with that key, or else the best pattern. Null without one; valid until the next call.
    static StringTuple const* GetStringTuple(String const& key, bool useDefaults);

    static String GetThemeStringValue(String const& key);
    static String GetThemePathValue(String const& key);
    static std::unique_ptr<Bitmap> GetThemeBitmapN(String const& key);
    /// From "#RRGGBB" or "#RRGGBBAA"; white by default.
    static Color GetThemeColor(String const& key);
    static int GetThemeIntValue(String const& key);
    static bool IsThemeValueSet(String const& key);

private:
    using Entries = std::vector<StringTuple>;

    static void _addEntry(String const& block, String const& line, int colon);
    static StringTuple const* _lookUp(String const& key);

    static inline std::optional<Entries> _pValues;
    /// Consulted second. The app has no defaults, so it stays empty.
    static inline Entries _pDefaultValues;
};

} // namespace compass
