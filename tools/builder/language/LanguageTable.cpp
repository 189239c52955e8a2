/*
 * Builds a language table as a run of chunks: cipher, header, name, data and map. One key stream
 * passes through the name and then through the texts in ascending order of id. The map comes last
 * because its offsets are learnt while the texts are written.
 */
#include "tools/builder/language/LanguageTable.h"

#include "cstl/ByteWriter.h"
#include "cstl/Crc32.h"
#include "lang/WideText.h"
#include "tools/builder/Output.h"

namespace builder {
namespace {

using namespace ovs::langtable;

void writeText(cstl::ByteWriter& writer, KeyStream& keys, std::string const& text) {
    // UTF-16 never needs more units than UTF-8 needs bytes, so this has room for the text and its
    // closing zero.
    std::vector<utils::Utf16> units(text.size() + 1);
    if (!utils::utf8Toutf16(text.c_str(), units.data(), units.size())) {
        fail("a text of the language table is not UTF-8");
    }
    // Cuts the buffer behind the closing zero, which goes through the keys like the text.
    units.resize(utils::wideText(units.data()).size() + 1);
    for (utils::Utf16 const unit : units) {
        writer.write(keys.apply(unit));
    }
}

/// Writes a chunk whose size is known only afterwards. The size of a data chunk leaves its head out.
template <class Body>
void writeChunk(cstl::ByteWriter& writer, uint32_t tag, Body writeBody) {
    size_t const start = writer.position();
    writer.write(tag).write<uint32_t>(0);
    writeBody();
    // Taken before the padding, which the stored size therefore leaves out.
    size_t const size = writer.position() - start - (tag == dataTag ? chunkHeadSize : 0);
    writer.patch(start + sizeof(tag), static_cast<uint32_t>(size)).align(chunkAlignment);
}

} // namespace

void LanguageTable::add(std::string_view id, std::string_view text) {
    addById(typeIdOfName(id), text);
}

std::vector<std::byte> LanguageTable::build() const {
    std::vector<std::byte> file;
    cstl::ByteWriter writer(file);
    // A copy, so that each build starts from the same keys. The cipher chunk stores them before
    // any text uses them.
    KeyStream keys = _keys;
    writeChunk(writer, cipherTag, [&] { writer.write(keys.key).write(keys.step); });
    writeChunk(writer, headerTag, [&] { writer.write(currentVersion); });
    writeChunk(writer, nameTag, [&] { writeText(writer, keys, _name); });

    std::vector<std::byte> entries;
    writeChunk(writer, dataTag, [&] {
        for (auto const& [id, text] : _texts) {
            // An entry is the id, a zero and the offset from the start of the file at which the
            // text is about to begin.
            cstl::ByteWriter(entries).write(id).write<uint32_t>(0).write(
                static_cast<uint32_t>(writer.position()));
            writeText(writer, keys, text);
        }
    });
    writeChunk(writer, mapTag, [&] {
        writer.write(static_cast<uint32_t>(_texts.size())).write(mapEntrySize).writeBytes(entries);
    });
    return file;
}

} // namespace builder
