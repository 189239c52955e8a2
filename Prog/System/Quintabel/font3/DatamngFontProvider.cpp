#include "font3/DatamngFontProvider.h"

#include "datamng/FileTable.h"
#include "datamng/LoadFile.h"
#include "font3/Font.h"
#include "font3/LogChannel.h"
#include "ovs/Log.h"

namespace font3 {

std::string DatamngFontProvider::_pathOf(char const* name) {
    char const* const folder = configuration().folder;
    return std::string(folder ? folder : "") + '/' + name + ".fnt";
}

DatamngFontProvider::FontFile DatamngFontProvider::_findLoaded(char const* name) {
    datamng::FileTable const* const table = datamng::FileTable::instance();
    std::string const path = _pathOf(name);
    FontFile const file(table && table->isLoaded(path.c_str()) ? path.c_str() : nullptr);
    return file.getChecked() ? file : FontFile();
}

bool DatamngFontProvider::loadFontDataFromFile(char const* name) {
    if (!name) {
        return false;
    }
    FontFile file = _findLoaded(name);
    if (!file.isNull()) {
        OVS_LOG_REPORT(logChannel) << "DatamngFontProvider: skip loading font data as it already loaded: "
                                   << name;
    } else {
        file = datamng::loadFile<FontData>(_pathOf(name).c_str());
    }
    if (file.isNull()) {
        OVS_LOG_ERROR(logChannel) << "DatamngFontProvider: failed to load data from file: " << _pathOf(name);
        return false;
    }
    std::erase(_withdrawn, file.getRecord());
    if (std::ranges::find(_loaded, file) == _loaded.end()) {
        _loaded.push_back(file);
    }
    return true;
}

void DatamngFontProvider::unloadFontData(char const* name) {
    FontFile const file = name ? _findLoaded(name) : FontFile();
    if (std::erase(_loaded, file) > 0 && Font::reportUsersOf(*file.get(), componentName)) {
        _withdrawn.push_back(file.getRecord());
    }
}

BaseFont* DatamngFontProvider::createFont(char const* name, FontLibrary::Configuration const& library) {
    FontFile const file = _findLoaded(name);
    if (file.isNull() || std::ranges::find(_withdrawn, file.getRecord()) != _withdrawn.end()) {
        return nullptr;
    }
    Font* const font = mem::create<Font>(library.pool, file);
    if (!font) {
        OVS_LOG_ERROR(logChannel) << "DatamngFontProvider: createFont(): not enough memory: " << name;
    }
    return font;
}

} // namespace font3
