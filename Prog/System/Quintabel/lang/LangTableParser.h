#pragma once

#include "cstl/ByteReader.h"
#include "lang/LangTable.h"

namespace ovs {

/// Checks and decodes the bytes of a language table, for `LANG_TABLE::load`.
class LangTableParser {
public:
    LangTableParser(cstl::Bytes file, char const* path, LANG_CP const* codePage, LANG_TABLE::Contents& out)
        : _file(file), _reader(file), _path(path), _codePage(codePage), _out(out) {}

    /// After a failure the contents are incomplete.
    bool parse();

private:
    bool _readChunk();
    bool _readWideName();
    bool _readNarrowName();
    bool _setName(char const* text);
    bool _readMap();
    bool _readNarrowEntries();
    bool _unscrambleWideTexts();

    cstl::Bytes _file;
    cstl::ByteReader _reader;
    char const* _path;
    LANG_CP const* _codePage;
    LANG_TABLE::Contents& _out;
    langtable::KeyStream _keys;
    bool _isOldFormat = false;
};

} // namespace ovs
