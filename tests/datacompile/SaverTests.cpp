/*
 * Checks the bytes that a tree of fields turns into for different target platforms. Each test
 * builds a tree under a Saver, mostly passes it through save(), which writes it to a memory
 * stream, and compares the result with literal bytes. Pointer values and field positions depend on
 * the finished layout, so a tree has to be complete before it is written. The remaining tests
 * cover lookup by address, a failing write, and the buffering of the sink itself.
 */
#include "cstl/ByteReader.h"
#include "datacompile/ext/fs/Writer_fs_FileBinWriter.h"
#include "datacompile/saver/Saver.h"
#include "fs/FileStreamMem.h"

#include <gtest/gtest.h>

namespace {

using namespace datacompile::detail;
using namespace std::string_literals;
using datacompile::Platform;
using datacompile::Saver;
using datacompile::ext::fs::Writer_fs_FileBinWriter;

constexpr auto withVirtualTable = ObjectField::VirtualTable::declared;

// The inner block destroys the sink before the stream is read, because the sink keeps a partly
// filled buffer to itself while it lives. The size that measure() reports must agree with what was
// really written.
std::string save(Saver& saver) {
    fs::FILE_STREAM_MEM_WRITE stream(1024);
    {
        Writer_fs_FileBinWriter sink(stream);
        EXPECT_TRUE(saver.write(sink));
    }
    std::string bytes(stream.GetFileSize(), '\0');
    stream.FillMemoryPtr(bytes.data(), 0);
    EXPECT_EQ(saver.measure(), bytes.size());
    return bytes;
}

// A pointer is stored as the distance from its own place to its target, with the top bit cleared.
// The data holds the wide number at 0, the pointers at 8 and 12, and the shorts at 16. The first
// pointer aims 2 bytes into the shorts: 18 - 8 = 0x0A. The second goes back to 0: -12 becomes
// 0x7FFFFFF4.
TEST(Saver, OrdersClassesAndPatchesPointersInTheTargetsByteOrder) {
    uint16_t const shorts[] = {0x0102, 0x0304};
    uint64_t const wide = 0x1112131415161718;
    // After a word of header come pairs of type id and byte size. Header and pairs take 4 + 3 * 8
    // = 28 bytes, so four zeros bring the 8-byte number to offset 32. Its type 9 leads although it
    // was added last. The s suffix keeps the embedded zeros, at which a plain literal would be cut
    // off.
    std::pair<uint32_t, std::string> const cases[] = {
        {12, "\3\3\0\0"
             "\x09\0\0\0\x08\0\0\0"
             "\x07\0\0\0\x08\0\0\0"
             "\0\0\0\0\4\0\0\0"
             "\0\0\0\0"
             "\x18\x17\x16\x15\x14\x13\x12\x11"
             "\x0A\0\0\0\xF4\xFF\xFF\x7F"
             "\2\1\4\3"s},
        {8, "\0\0\3\3"
            "\0\0\0\x09\0\0\0\x08"
            "\0\0\0\x07\0\0\0\x08"
            "\0\0\0\0\0\0\0\4"
            "\0\0\0\0"
            "\x11\x12\x13\x14\x15\x16\x17\x18"
            "\0\0\0\x0A\x7F\xFF\xFF\xF4"
            "\1\2\3\4"s},
    };
    for (auto const& [platformId, expected] : cases) {
        Saver saver(*Platform::find(platformId));
        auto& plain = saver.add<PlainField>(shorts, 2);
        auto& pointers = saver.add<ArrayField>();
        pointers.add<ObjectField>(nullptr, 7).add<PointerField>(&plain, 2);
        auto& backwards = pointers.add<ObjectField>(nullptr, 7).add<PointerField>();
        auto& object = saver.add<ObjectField>(&wide, 9);
        object.add<PlainField>(&wide);
        backwards.setTarget(&object);
        EXPECT_EQ(save(saver), expected) << platformId;
    }
}

// The targets differ in base order and in the reuse of tail padding: for 5 and 12 'z' directly
// follows 'm' inside the member's last word, and for 12 'p' also moves in behind 'v'.
TEST(Saver, LaysOutBasesAsEachTargetsCompilerDoes) {
    // struct : Plain {'p'}, Virtual {'v'} { Virtual {'m'} member; char 'z'; }
    std::pair<uint32_t, std::string> const cases[] = {
        {1, "m\0\0\0z\0\0\0"s},
        {2, "vtblv\0\0\0p\0\0\0vtblm\0\0\0z\0\0\0"s},
        {3, "p\0\0\0vtblv\0\0\0vtblvtblm\0\0\0z\0\0\0"s},
        {5, "vtblv\0\0\0p\0\0\0vtblmz\0\0"s},
        {12, "vtblvp\0\0vtblmz\0\0"s},
    };
    for (auto const& [platformId, expected] : cases) {
        Saver saver(*Platform::find(platformId));
        auto& object = saver.add<ObjectField>(nullptr, 1);
        object.addBase(nullptr, 2).add<PlainField>("p");
        object.addBase(nullptr, 3, 1, withVirtualTable).add<PlainField>("v");
        object.add<ObjectField>(nullptr, 3, 1, withVirtualTable).add<PlainField>("m");
        object.add<PlainField>("z");
        // position() has a meaning only after a write; save() is evaluated before the argument of
        // substr.
        EXPECT_EQ(save(saver).substr(object.position()), expected) << platformId;
    }
    EXPECT_EQ(Platform::find(13), nullptr);
}

// An object and its first base share an address, so the type has to decide between them. A null
// address finds nothing, even though an object was added with one.
TEST(Saver, FindsAnObjectByItsAddressAndType) {
    int const live[2] = {};
    Saver saver;
    auto& object = saver.add<ArrayField>().add<ObjectField>(&live[0], 1);
    auto& base = object.addBase(&live[0], 2);
    auto& member = base.add<ObjectField>(&live[1], 2);
    saver.add<ObjectField>(nullptr, 3);
    EXPECT_EQ(saver.find(&live[0], 1), &object);
    EXPECT_EQ(saver.find(&live[0], 2), &base);
    EXPECT_EQ(saver.find(&live[1], 2), &member);
    EXPECT_EQ(saver.find(&live[1], 1), nullptr);
    EXPECT_EQ(saver.find(nullptr, 3), nullptr);
}

// Adoption moves the element 0x2222 out of the array and behind 0x1111 in the new owner. Type 7
// shrinks from 4 bytes to 2 and type 9 grows from 2 to 4, so the pointer to the part changes from
// 4 to 8. Adopting the same part again changes nothing.
TEST(Saver, MovesAnObjectThatTurnsOutToBePartOfAnother) {
    uint16_t const live[] = {0x1111, 0x2222, 0x3333};
    Saver saver(*Platform::find(Platform::phoneId));
    auto& elements = saver.add<ArrayField>();
    auto& part = elements.add<ObjectField>(&live[1], 7);
    part.add<PlainField>(&live[1]);
    elements.add<ObjectField>(&live[2], 7).add<PlainField>(&live[2]);
    auto& whole = saver.add<ObjectField>(&live[0], 9);
    whole.add<PlainField>(&live[0]);
    saver.add<PointerField>(&part);
    EXPECT_EQ(save(saver), "\2\3\0\0"
                           "\0\0\0\0\4\0\0\0"
                           "\7\0\0\0\4\0\0\0"
                           "\x09\0\0\0\2\0\0\0"
                           "\4\0\0\0"
                           "\x22\x22\x33\x33"
                           "\x11\x11"s);
    whole.adopt(part);
    whole.adopt(part);
    EXPECT_EQ(elements.adoptedCount(), 1u);
    EXPECT_EQ(saver.find(&live[1], 7), &part);
    EXPECT_EQ(save(saver), "\2\3\0\0"
                           "\0\0\0\0\4\0\0\0"
                           "\7\0\0\0\2\0\0\0"
                           "\x09\0\0\0\4\0\0\0"
                           "\x08\0\0\0"
                           "\x33\x33"
                           "\x11\x11\x22\x22"s);
}

// Two objects in two writes give four calls, all before "x" is written. A position left over from
// the first write would show up in the second pair.
TEST(Saver, ForgetsPositionsBeforeItWritesAgain) {
    struct : datacompile::ISaverPackingListener {
        void onArray() override {}
        void onObject(void const*, uint32_t, rtti::TypeId) override { positions.push_back(last->position()); }

        Field const* last;
        std::vector<uint32_t> positions;
    } listener;
    Saver saver;
    saver.add<ObjectField>(nullptr, 1);
    listener.last = &saver.add<ObjectField>(nullptr, 2).add<PlainField>("x");
    fs::FILE_STREAM_MEM_WRITE stream(1024);
    Writer_fs_FileBinWriter sink(stream);
    saver.write(sink, listener);
    saver.write(sink, listener);
    EXPECT_EQ(listener.positions, std::vector(4, Field::notWritten));
}

// The target lies outside the saver's tree and never gets a position, so no distance to it can be
// computed.
TEST(Saver, FailsForATargetThatWasNeverAdded) {
    PlainField const outsider("x");
    Saver saver;
    saver.add<PointerField>(&outsider);
    fs::FILE_STREAM_MEM_WRITE stream(1024);
    Writer_fs_FileBinWriter sink(stream);
    EXPECT_FALSE(saver.write(sink));
}

// The first write stays 300 bytes short of a full buffer, and aligning fills the gap. The 4 bytes
// of the last word then stay in the sink: the writer's position counts them, the stream's size
// does not.
TEST(BufferedSink, PassesOnOnlyFullBuffers) {
    constexpr size_t bufferSize = Writer_fs_FileBinWriter::bufferSize;
    fs::FILE_STREAM_MEM_WRITE stream(1024);
    Writer_fs_FileBinWriter sink(stream);
    datacompile::DirectPlatformWriter writer(sink);
    writer.writeZeros(bufferSize - 300);
    EXPECT_EQ(stream.GetFileSize(), 0u);
    writer.align(bufferSize);
    writer.writeWord(1);
    EXPECT_EQ(stream.GetFileSize(), bufferSize);
    EXPECT_EQ(writer.getPosition(), bufferSize + 4);
}

} // namespace
