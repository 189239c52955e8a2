/*
 * Finds a font's data by name among the loaded records and makes a font that refers to it. The
 * data goes away with its bundle, so unloading and the provider's end both first switch the fonts
 * that use it to a deep copy.
 */
#include "font3/Sbf2FontProvider.h"

#include "font3/Font.h"
#include "font3/FontLock.h"
#include "font3/LogChannel.h"
#include "str/CString.h"

namespace font3 {
namespace {

void giveUsersACopy(FontData const& data) {
    FontLock const lock;
    // Made when the first user turns up and shared by the others, so data without users costs no
    // copy.
    cstl::RefPtr<RuntimeFontData> copy;
    for (BaseFont& font : FontLibrary::instance()->fonts()) {
        if (Font* const user = Font::ifMadeFrom(font, data)) {
            if (!copy) {
                copy = new RuntimeFontData(data);
            }
            user->setData(copy);
        }
    }
}

} // namespace

Sbf2FontProvider::~Sbf2FontProvider() {
    // Nobody will tell the fonts when the bundles go.
    for (Record const& record : _records) {
        // The records belong to a base class, whose destructor runs after this body, so their data
        // can still be copied.
        giveUsersACopy(*record.data);
    }
}

void Sbf2FontProvider::_onUnloading(FontData const& data) {
    // Comes before the copies are handed out, since after that the fonts no longer count as made
    // from `data`.
    Font::reportUsersOf(data, "Sbf2FontProvider");
    giveUsersACopy(data);
}

BaseFont* Sbf2FontProvider::createFont(char const* name, FontLibrary::Configuration const& library) {
    for (uint32_t index = 0; index < _records.size(); ++index) {
        FontData const& data = *_records[index].data;
        // Data without a name can't be matched, so it is logged and the search goes on.
        if (data.name.empty()) {
            OVS_LOG_ERROR(logChannel)
                << "Sbf2FontProvider: some font data hasn't NAME (" << index << '/' << _records.size() << ')';
        } else if (str::equalsI(data.getName(), name)) {
            Font* const font = mem::create<Font>(library.pool, data);
            if (!font) {
                OVS_LOG_ERROR(logChannel) << "Sbf2FontProvider: createFont(): not enough memory: " << name;
            }
            return font;
        }
    }
    return nullptr;
}

} // namespace font3
