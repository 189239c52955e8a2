#pragma once

#include "cstl/ByteReader.h"
#include "fs/async/gamearchive/Codecs.h"

#include <map>
#include <string>
#include <vector>

namespace builder {

/// Writes a game archive (".ga"), such as a texture pack.
///
///     builder::GameArchive archive;
///     archive.add("ui/button.tex", bytes);
///     builder::writeFile("textures.hd.ga", archive.build());
class GameArchive {
public:
    struct Scramble {
        fs::async::gamearchive::ScrambleMethod method;
        /// For `XorKey`.
        std::string key = {};
    };

    struct Encoding {
        fs::async::gamearchive::Packing packing;
        /// In the order in which the reader undoes them.
        std::vector<Scramble> scrambles = {};
    };

    /// Files are cut into pieces of `pieceSize` bytes, which are stored at multiples of `blockSize`.
    explicit GameArchive(uint32_t pieceSize = 65536, uint32_t blockSize = 512)
        : _pieceSize(pieceSize), _blockSize(blockSize) {}

    /// `path` has '/' between its names, and none at its start. The bytes are copied.
    void add(std::string_view path, cstl::Bytes contents, Encoding const& encoding);
    void add(std::string_view path, cstl::Bytes contents) {
        add(path, contents, {fs::async::gamearchive::VariableMatches});
    }

    std::vector<std::byte> build() const;

private:
    class Writer;

    struct Node {
        std::map<std::string, Node> children;
        bool isFile = false;
        std::vector<uint8_t> contents;
        Encoding encoding = {};
    };

    uint32_t _pieceSize;
    uint32_t _blockSize;
    Node _root;
};

} // namespace builder
