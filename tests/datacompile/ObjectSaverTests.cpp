/*
 * Checks how described objects are written in a target platform's format, and how objects are
 * built from a stream. The saver tests describe objects as trees of fields, measure and write
 * them, and patch references once their targets have a position. The loader test registers a small
 * type, builds its objects and expects their post-constructors to run afterwards.
 */
#include "cstl/ByteWriter.h"
#include "fs/FileBinWriter.h"
#include "fs/object_loader/Loader.h"
#include "fs/object_saver/AggregateInfo.h"
#include "tests/support/damage/Damage.h"

#include <gtest/gtest.h>

namespace {

using namespace fs::object_saver;
using namespace std::string_literals;
using fs::object_loader::Loader;

/// A writer whose stream already holds one byte, so that its start is not aligned.
struct Output {
    explicit Output(PlatformInfo const& platform = platformInfoMSCWin32)
        : memory(new fs::FILE_STREAM_MEM_WRITE(64)),
          stream(fs::FILE_BIN_WRITER::Wrap(memory, platform.hasOtherByteOrder, false)) {
        // The writer is created only after this byte, so alignment has to count from the writer's
        // start, not the stream's.
        stream->WriteByte('>');
        writer.emplace(*stream, platform);
    }

    std::string bytes() const {
        std::string text(memory->GetFileSize(), '\0');
        memory->FillMemoryPtr(text.data(), 0);
        return text.substr(1);
    }

    fs::FILE_STREAM_MEM* memory;
    fs::Closing<fs::FILE_BIN_WRITER> stream;
    std::optional<ObjWriter> writer;
};

TEST(ObjectSaver, ConvertsValuesAndRecordsToTheTargetsSizes) {
    uint32_t const wide[] = {0x0102, 0x0304};
    Output windows;
    windows.writer->writeValues(wide, FieldKind::WideChar, 2);
    // Three-byte records are cut to two bytes here; the next call pads two-byte records to three
    // with a zero.
    windows.writer->writeRecords("abcdef", 2, 2, 3);
    windows.writer->writeRecords("abcd", 2, 3, 2);
    EXPECT_EQ(windows.bytes(), "\2\1\4\3"
                               "abde"
                               "ab\0cd\0"s);

    PlatformInfo bigEndian = platformInfoMSCWin32;
    bigEndian.hasOtherByteOrder = true;
    bigEndian.fieldSizes[size_t(FieldKind::Long)] = 8;
    bigEndian.fieldSizes[size_t(FieldKind::Vector2)] = 12;
    Output console(bigEndian);
    console.writer->writeValues(wide, FieldKind::Long, 1);
    // This call and the next read the same eight bytes, but Vector2 swaps its two halves
    // separately and is padded to 12, while LongLong is swapped as a whole, so 0x0304 comes first.
    console.writer->writeValues(wide, FieldKind::Vector2, 1);
    console.writer->writeValues(wide, FieldKind::LongLong, 1);
    EXPECT_EQ(console.bytes(), "\0\0\0\0\0\0\1\2"
                               "\0\0\1\2\0\0\3\4\0\0\0\0"
                               "\0\0\3\4\0\0\1\2"s);
}

TEST(ObjectSaver, LaysOutObjectsAndPatchesReferences) {
    DescriptionStore store;
    auto& base = store.create<ObjectInfo>(true);
    base.add<FieldInfoArrayField>("b", FieldKind::Char);
    auto& choice = store.create<UnionInfo>();
    choice.add<FieldInfoArrayField>("uu", FieldKind::Short);
    // The first alternative is the one written, but this one sets the union's size: "uu" and six
    // zeros, then two more to align the reference at 16.
    choice.add<FieldInfoArrayField>("12345678", FieldKind::Double);
    auto& target = store.create<ObjectInfo>();
    auto& group = target.add<FieldInfoGroup>();
    group.add<FieldInfoArrayField>("t", FieldKind::Char);
    group.add<FieldInfoPointer>();
    target.add<FieldInfoDummyAlign>(16);

    auto& object = store.create<ObjectInfo>(true);
    object.add<FieldInfoObjectInh>(base);
    object.add<FieldInfoUnionEmd>(choice);
    object.add<FieldInfoObjectRef>(target);

    ObjSizeCalculator size(platformInfoMSCWin32);
    Output output;
    EXPECT_TRUE(object.write(size) && object.write(*output.writer));
    // The target has no position yet, so patching fails and is repeated once the target is
    // written. The target starts at byte 20 of the output, or 21 with the leading '>', and the
    // reference becomes 0x15, which is 21.
    EXPECT_FALSE(object.fixUpFields(*output.writer));
    EXPECT_TRUE(target.write(size) && target.write(*output.writer));
    EXPECT_TRUE(object.fixUpFields(*output.writer));
    EXPECT_EQ(output.bytes(), "\0\0\0\0b\0"
                              "uu\0\0\0\0\0\0\0\0"
                              "\x15\0\0\0"
                              "t\0\0\0\0\0\0\0\0\0\0\0"s);
    EXPECT_EQ(size.getPosition(), output.bytes().size());
    EXPECT_FALSE(object.write(*output.writer)) << "a base was written twice";
}

/// Each stored object is a length byte and that many letters.
struct Words : Loader::IPostContructor {
    static constexpr uint32_t typeId = 77;

    // Returns the number of bytes used, or 0 on failure. Each object registers the shared
    // instance, so run adds one '!' per object.
    static size_t create(std::span<std::byte> room, Loader& loader) {
        cstl::ByteReader reader(room);
        instance().text += reader.readText(reader.read<uint8_t>());
        loader.addPostConstructor(instance());
        return reader.ok() ? reader.position() : 0;
    }

    static Words& instance() {
        static Words words;
        // Registers the type once, on the first call, so a test must call instance before it
        // loads.
        static bool const isRegistered = Loader::registerType(typeId, create);
        EXPECT_TRUE(isRegistered);
        return words;
    }

    void run() override { text += '!'; }

    std::string text;
};

TEST(ObjectLoader, BuildsAlignedObjectsAndThenRunsThePostConstructors) {
    std::string const stream = "\0\0\0\0\1\0\0\0x..."
                               "\x4D\0\0\0\x0F\0\0\0\x08\0\0\0"
                               "\2ab....."
                               "\2cd"s;
    std::string& text = Words::instance().text;
    text.reserve(1000);
    std::vector<std::byte> bytes;
    cstl::ByteWriter(bytes).writeText(stream);
    EXPECT_TRUE(Loader(bytes).load());
    // Both marks come last because post-constructors wait until the objects are built. The first
    // object uses three bytes and is padded to eight, where the second begins.
    EXPECT_EQ(text, "abcd!!");
    EXPECT_EQ(Loader::getObjectCount(Words::typeId), 2u);

    support::expectSurvivesDamage(bytes, [&](auto& damaged) {
        text.clear();
        return Loader(damaged).load();
    });
}

} // namespace
