/*
 * Turns an atlas's text description into a table that maps picture names to frames. parse gathers
 * the whole file in growing vectors, with readRecord taking one picture and its frames at a time;
 * store then allocates three pool arrays of the exact sizes and turns offsets into pointers. One
 * damaged record discards the whole description, so a file's pictures arrive either completely or
 * not at all. An atlas in a compiled image skips these steps and has its pointers relocated
 * instead.
 */
#include "part/ext/Atlas.h"

#include "datacompile/AutoRegister.h"
#include "gfx/tex/TextureFiles.h"
#include "ovs/Path.h"
#include "part/ext/Config.h"
#include "part/ext/SourceFile.h"
#include "part/ext/SourceText.h"
#include "str/CString.h"

DATACOMPILE_REGISTER(part::ext::Atlas);
DATACOMPILE_REGISTER(part::ext::Atlas::TexInfo);

namespace part::ext {
namespace {

using Frame = AnimDirectionalParticleFrame;

constexpr size_t frameAlignment = 16;

/// An atlas's description, read but not yet in the library's pool.
struct Description {
    // Holds offsets, not pointers, because names and frames may move as they grow. If "fire" with
    // 4 frames comes first, the second record has nameOffset 5, counting the terminator, and
    // firstFrame 4.
    struct Record {
        size_t nameOffset;
        size_t firstFrame;
        uint32_t frameCount;
    };

    std::string names;
    std::vector<Frame> frames;
    std::vector<Record> records;
};

/// The reader reports a number that is missing, which then counts as 0.
Frame readFrame(fs::FILE_TEXT_READER& reader) {
    auto const next = [&] { return static_cast<float>(reader.ReadUInt()); };
    // A braced list is evaluated from left to right, so the eight numbers fill the frame in the
    // order of the line.
    return {next(), next(), next(), next(), next(), next(), next(), next()};
}

/// The reader stands on the record's first line.
bool readRecord(fs::FILE_TEXT_READER& reader, Description& description) {
    char fileName[ovsMaxPath];
    // A line without a name counts as 0 frames, and is refused like any count below 1.
    int const frameCount = reader.ReadKeyword(fileName, sizeof(fileName)) ? reader.ReadInt() : 0;
    if (frameCount < 1) {
        return false;
    }
    description.records.push_back(
        {description.names.size(), description.frames.size(), static_cast<uint32_t>(frameCount)});
    ovsPathChangeExtension(fileName, nullptr);
    description.names.append(ovsPathFindFileName(fileName)).push_back('\0');

    for (int frame = 0; frame < frameCount; ++frame) {
        if (!reader.ReadLine(true)) {
            return false;
        }
        description.frames.push_back(readFrame(reader));
    }
    return true;
}

std::optional<Description> parse(fs::FILE_TEXT_READER& reader) {
    // These characters occur in paths, so that "fx/fire_1.tga" can be read as one keyword.
    for (char const character : {':', '/', '_', '.'}) {
        reader.SetKeywordChar(character);
    }
    Description description;
    while (reader.ReadLine(true)) {
        if (!readRecord(reader, description)) {
            OVS_LOG_ERROR(logChannel) << "atlas parsing error: calculate requirements failed";
            return std::nullopt;
        }
    }
    return description;
}

bool store(Description const& description, Atlas& atlas) {
    auto const countOf = [](auto const& items) { return static_cast<uint32_t>(items.size()); };
    mem::PoolPtr const& pool = Config::getPool();
    // Emptied first: if an allocation below fails, find must not meet records that point into
    // arrays already replaced.
    atlas.texInfos.clear();
    if (!atlas.names.reset(countOf(description.names), pool) ||
        !atlas.frames.reset(countOf(description.frames), pool, frameAlignment) ||
        !atlas.texInfos.reset(countOf(description.records), pool)) {
        OVS_LOG_ERROR(logChannel) << "not enough memory";
        return false;
    }
    std::ranges::copy(description.names, atlas.names.begin());
    std::ranges::copy(description.frames, atlas.frames.begin());
    Atlas::TexInfo* info = atlas.texInfos.begin();
    for (Description::Record const& record : description.records) {
        info->name = &atlas.names[record.nameOffset];
        info->frameCount = record.frameCount;
        info->frames = &atlas.frames[record.firstFrame];
        ++info;
    }
    return true;
}

} // namespace

Atlas::TexInfo::TexInfo(datacompile::Input& in) {
    in.relocateString(name);
    in.relocateArray(frames, frameCount);
    in.record(this);
}

Atlas::Atlas(datacompile::Input& in) : texture(in), names(in), frames(in), texInfos(in) {
    in.record(this);
}

bool Atlas::init(char const* name, char const* descriptionPath, bool loadTexture) {
    OVS_LOG_REPORT(logChannel) << "start atlas init: " << name << " (" << descriptionPath << ")";
    if (loadTexture) {
        texture = ext::loadTexture(name);
        // Leaves before the description is read, so a new atlas stays without pictures and find
        // returns nothing.
        if (texture.isNull()) {
            return false;
        }
    } else {
        texture.assignFile(gfx::tex::texturePath(name).c_str());
    }

    std::optional<std::string> contents = readSourceFile(descriptionPath);
    if (!contents) {
        return false;
    }
    SourceText const text(descriptionPath, std::move(*contents));
    if (!text.reader()) {
        OVS_LOG_ERROR(logChannel) << "failed to create reader";
        return false;
    }
    std::optional<Description> const description = parse(*text.reader());
    return description && store(*description, *this);
}

std::span<Frame const> Atlas::find(char const* name) const {
    for (TexInfo const& info : texInfos) {
        if (str::compareI(info.name, name) == 0) {
            return {info.frames, info.frameCount};
        }
    }
    return {};
}

} // namespace part::ext
