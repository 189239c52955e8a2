/*
 * Keeps a header section's directives in the order they are read: a line is parsed with the shared
 * root at hand and stored only if that succeeds, and saving formats the stored directives back in
 * the same order.
 */
#include "gsf2/HeaderSection.h"

#include "fs/FileTextWriter.h"

namespace gsf2 {

Directive const* HEADER_SECTION::GetItem(int index) const {
    return index >= 0 && index < std::ssize(_directives) ? &_directives[index] : nullptr;
}

bool HEADER_SECTION::_readLine(_GSF_TEXT_READER& reader) {
    std::optional<Directive> directive = Directive::read(reader, _root);
    if (directive) {
        _directives.push_back(std::move(*directive));
    }
    return directive.has_value();
}

bool HEADER_SECTION::_writeLines(fs::FILE_TEXT_WRITER& writer) const {
    for (Directive const& directive : _directives) {
        std::optional<std::string> const line = directive.format();
        if (!line) {
            writer.print(ovs::MSG_ERROR, "Undefined command id in header section");
        }
        // Directives before the failing one have already been passed to the writer.
        if (!line || !writer.Write(line->c_str())) {
            return false;
        }
    }
    return true;
}

} // namespace gsf2
