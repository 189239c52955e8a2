#pragma once

#include "font3/BaseFontProvider.h"
#include "font3/FontData.h"

#include <string>
#include <vector>

namespace font3 {

struct DatamngFontProviderConfiguration {
    /// Must outlive the provider; null for none.
    char const* folder = "fonts";
};

/// Provides the bitmap fonts whose files, "<folder>/<name>.fnt", the data manager has loaded. UI thread only.
class DatamngFontProvider final
    : public crt::ConfigurableComponent<DatamngFontProvider, DatamngFontProviderConfiguration>,
      public BaseFontProvider {
public:
    static constexpr char const* componentName = "DatamngFontProvider";

    /// Blocks. False, with an error logged, when the file is missing or damaged.
    bool loadFontDataFromFile(char const* name);
    /// Fonts that are still made from the data are reported, and keep it until they are destroyed.
    void unloadFontData(char const* name);

    BaseFont* createFont(char const* name, FontLibrary::Configuration const& library) override;

private:
    friend Component;
    using FontFile = datamng::ExtPtr<FontData>;

    DatamngFontProvider() = default;
    ~DatamngFontProvider() = default;

    static std::string _pathOf(char const* name);
    /// Null unless the file is completely loaded. Unlike an `ExtPtr`, it adds no name to the file table.
    static FontFile _findLoaded(char const* name);

    std::vector<FontFile> _loaded;
    /// Unloaded by name, and perhaps still kept in memory by a font.
    std::vector<datamng::FileRecord const*> _withdrawn;
};

} // namespace font3
