/*
 * Pins down the exact bytes, positions and return values of the memory, binary, chunk, text and
 * CRT streams. Most tests write through one layer, fetch the raw bytes from the memory stream
 * below it with written(), and compare them with a literal that includes padding and zeroed gaps.
 * Others seek past the ends, exhaust a pool or open bad paths, and check that the failed call
 * reports it and leaves size and position as expected. Two seek conventions occur: FILE_STREAM
 * counts FS_SEEK_END backwards from the end, while Stream adds a signed offset.
 */
#include "fs/FileBinReader.h"
#include "fs/FileBinWriter.h"
#include "fs/FileTextWriter.h"
#include "fs/FileTioChunkReader.h"
#include "fs/FileTioChunkWriter.h"
#include "fs/stream/MemStream.h"
#include "mem/CreatePool.h"
#include "ovs/Application.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

namespace {

using namespace fs;
using namespace std::string_literals;
using stream::Stream;

// The stream must really be a FILE_STREAM_MEM, as the cast is unchecked. The copy is made from
// offset 0, whatever the current position.
std::string written(FILE_STREAM* stream) {
    std::string bytes(stream->GetFileSize(), '?');
    EXPECT_TRUE(static_cast<FILE_STREAM_MEM*>(stream)->FillMemoryPtr(bytes.data(), 0));
    return bytes;
}

// The size includes the terminator, so size 3 yields at most two characters. The delimiter is kept
// in the result and counted. The size must not exceed the 16 bytes of the local array.
std::string readLine(FILE_STREAM& stream, unsigned size = 16) {
    char line[16] = "?";
    uint64_t const count = stream.ReadString(line, size, '\n');
    EXPECT_EQ(line[count], '\0');
    return std::string(line, count);
}

TEST(MemoryFileStream, ReadsLinesAndSeeksBackFromTheEnd) {
    // Length 0 makes the stream take the text together with its terminator: 8 bytes here, which is
    // why the last line read ends in a zero byte.
    FILE_STREAM_MEM_CONST stream("ab\ncdef", 0);
    EXPECT_EQ(readLine(stream), "ab\n");
    EXPECT_EQ(readLine(stream, 3), "cd");
    EXPECT_EQ(readLine(stream), "ef\0"s);
    EXPECT_TRUE(stream.IsEOF());

    // Two back from the end of 8 is 6, and five back from there is 1. The origin 0 is not a known
    // one and leaves the position at 1. Going 20 back from the end stops at 0, yet 20 from the
    // start is accepted although it lies past the end, where reads then give nothing.
    EXPECT_EQ(stream.Seek(2, FS_SEEK_END), 6u);
    EXPECT_EQ(stream.Seek(-5, FS_SEEK_CUR), 1u);
    EXPECT_EQ(stream.Seek(4, 0), 1u);
    EXPECT_EQ(stream.Seek(20, FS_SEEK_END), 0u);
    EXPECT_EQ(stream.Seek(20, FS_SEEK_SET), 20u);
    uint8_t byte = 0;
    EXPECT_EQ(stream.ReadByte(&byte), 0u);
    EXPECT_EQ(readLine(stream), "");
}

TEST(MemoryFileStream, WritesAcrossBlocksAndZeroesGaps) {
    // With blocks of 4 bytes, "cde" at offset 3 crosses from the first block into the second, and
    // the jump to 14 passes over the whole third block. Offsets 2 and 6 to 13 must come out as
    // zeros.
    FILE_STREAM_MEM_WRITE stream(4);
    stream.Write("ab", 2);
    stream.Seek(3, FS_SEEK_SET);
    stream.Write("cde", 3);
    stream.Seek(14, FS_SEEK_SET);
    EXPECT_EQ(stream.Write("fg", 2), 2u);
    EXPECT_EQ(stream.Tell(), 16u);
    stream.Seek(3, FS_SEEK_SET);
    stream.Write("CD", 2);
    EXPECT_EQ(written(&stream), "ab\0CDe\0\0\0\0\0\0\0\0fg"s);

    FILE_STREAM_MEM_WRITE copy(100);
    // All 16 bytes are copied although the position is 5 after the last write.
    EXPECT_EQ(stream.WriteTo(&copy), 16u);
    EXPECT_EQ(written(&copy), written(&stream));

    // One byte more would overflow a signed 64-bit position, so the write is refused and the size
    // stays 16.
    stream.Seek(INT64_MAX, FS_SEEK_SET);
    EXPECT_EQ(stream.WriteByte(1), 0u);
    EXPECT_EQ(stream.GetFileSize(), 16u);
}

TEST(MemoryFileStream, InitWriteSucceedsOnlyOnAClosedStream) {
    FILE_STREAM_MEM stream;
    EXPECT_FALSE(stream.InitWrite(0));
    EXPECT_TRUE(stream.InitWrite(4));
    stream.WriteDWord(1);
    // Refused because the stream is open for writing, and the refusal also closes it: the sum
    // below is 0 as nothing is written and size and position are gone. The next InitWrite
    // therefore succeeds.
    EXPECT_FALSE(stream.InitWrite(4));
    EXPECT_EQ(stream.WriteDWord(1) + stream.GetFileSize() + stream.Tell(), 0u);
    EXPECT_TRUE(stream.InitWrite(4));

    stream.InitRead("xy", 2);
    // A stream open for reading refuses too, but stays readable.
    EXPECT_FALSE(stream.InitWrite(4));
    EXPECT_EQ(readLine(stream), "xy");
}

TEST(BinaryStreams, TheWriterOrdersAlignsAndPatches) {
    auto const write = [](unsigned byteOrder, bool aligned) {
        auto* const memory = new FILE_STREAM_MEM_WRITE(8);
        Closing<FILE_BIN_WRITER> const writer(FILE_BIN_WRITER::Wrap(memory, byteOrder, aligned));
        writer->WriteDWord(0);
        writer->WriteByte('a');
        writer->WriteWord(0x6263);
        writer->WriteFloat(2);
        // Patches the first four bytes and returns to the end, so the next value follows the
        // float.
        writer->WriteDWordAt(0x77787980, 0);
        writer->WriteQWord(0x3132333435363738);
        writer->WriteString("s");
        // The result is built before the local writer is destroyed, while the memory stream is
        // still there to read.
        return written(memory);
    };
    EXPECT_EQ(write(FILE_BIN_WRITER::LittleEndian, false), "\x80yxwacb\0\0\0@87654321s\0"s);
    // Alignment puts one zero after 'a', so the word starts at 6, and four after the float, which
    // ends at 12, so the eight-byte value starts at 16. The literal is split because 'a' would
    // extend the hex escape and '1' the octal one.
    EXPECT_EQ(write(FILE_BIN_WRITER::BigEndian, true), "wxy\x80"
                                                       "a\0bc@\0\0\0\0\0\0\0"
                                                       "12345678s\0"s);
}

TEST(BinaryStreams, AnAlignedReaderSkipsToEachValue) {
    uint8_t const bytes[] = {0, 1, 2, 3, 4, 5, 6, 7};
    Closing<FILE_BIN_READER> const reader(FILE_BIN_READER::OpenMem(nullptr, 0, true));
    ASSERT_TRUE(reader->InitRead(bytes, sizeof(bytes)));
    uint32_t dword = 0;
    uint16_t word = 0;
    uint64_t qword = 0;
    float number = 0;
    // From 3 an aligned four-byte read moves on to 4, and from 5 a word read moves on to 6. From 1
    // an eight-byte read moves to 8, the end of the data, and fails.
    reader->Seek(3, FS_SEEK_SET);
    reader->ReadDWord(&dword);
    reader->Seek(3, FS_SEEK_SET);
    reader->ReadFloat(&number);
    reader->Seek(5, FS_SEEK_SET);
    reader->ReadWord(&word);
    EXPECT_EQ(dword, 0x07060504u);
    EXPECT_EQ(std::bit_cast<uint32_t>(number), dword);
    EXPECT_EQ(word, 0x0706);
    reader->Seek(1, FS_SEEK_SET);
    EXPECT_FALSE(reader->ReadQWord(&qword));

    Closing<FILE_BIN_READER> const wrapping(FILE_BIN_READER::Wrap(openMemoryStream(bytes, 8), false));
    // A reader that wraps another stream cannot be given new memory, and keeps reading the wrapped
    // one.
    EXPECT_FALSE(wrapping->InitRead(bytes, 1));
    wrapping->Seek(1, FS_SEEK_SET);
    wrapping->ReadWord(&word);
    EXPECT_EQ(word, 0x0201);
}

TEST(ChunkStreams, ChunksHaveTheirStoredForm) {
    // The four bytes after each id hold the offset at which the chunk ends, not its length. The
    // number chunk spans 10 to 19 and stores 20, the text 20 to 29 and stores 30, and the
    // container ends at 34. The ids 5 and 6 are stored as 0x3005 and 0x4006, while 0x0407 gets no
    // header at all.
    std::string const stored = "\x01\x04\x22\0\0\0\x02\0\0\0" // A container with the extra word 2,
                               "\x05\x30\x14\0\0\0\x07\0\0\0" // a number,
                               "\x06\x40\x1E\0\0\0xyz\0"      // a text
                               "\x09\0\0\0"s;                 // and a bare value.
    auto* const memory = new FILE_STREAM_MEM_WRITE(8);
    Closing<FILE_TIO_CHUNK_WRITER> const writer(FILE_TIO_CHUNK_WRITER::Wrap(memory));
    TioChunkHeader header;
    writer->BeginChunk(0x0401, &header, 2);
    writer->WriteDWordChunk(5, 7);
    writer->WriteStringChunk(6, "xyz");
    writer->WriteDWordChunk(0x0407, 9);
    // The container's end is known only now, after its contents, so the same header must be kept
    // from BeginChunk to here.
    writer->EndChunk(&header);
    EXPECT_EQ(written(memory), stored);

    Closing<FILE_TIO_CHUNK_READER> const reader(FILE_TIO_CHUNK_READER::OpenMem(stored.data(), stored.size()));
    char text[8];
    ASSERT_TRUE(reader->ReadHeader(&header));
    EXPECT_THAT(header, testing::FieldsAre(0x0401, 34, 2));
    EXPECT_FALSE(reader->ReadStringChunk(5, text, sizeof(text)));
    // Puts the reader at the start of the text chunk, wherever the refused read left it.
    reader->Seek(20, FS_SEEK_SET);
    ASSERT_TRUE(reader->ReadStringChunk(6, text, sizeof(text)));
    EXPECT_STREQ(text, "xyz");
    // Only the four bytes of the bare value remain, too few for a header of at least six.
    EXPECT_FALSE(reader->ReadHeader(&header));
}

TEST(TextWriter, TranslatesLineEndsEscapesAnyLengthAndReportsShortWrites) {
    // Fails here but succeeds below with the same arguments, once the mounted folder exists.
    EXPECT_EQ(FILE_TEXT_WRITER::OpenMemory("", 16, nullptr), nullptr);
    support::MountedFolder const fileSystem;
    EXPECT_EQ(FILE_TEXT_WRITER::OpenFile("a", OPEN_FILE_SHARE_READ, nullptr, OPEN_FILE_CREATEALWAYS),
              nullptr);

    Closing<FILE_TEXT_WRITER> const writer(FILE_TEXT_WRITER::OpenMemory("", 16, nullptr));
    std::string const longText(2000, 'x');
    EXPECT_TRUE(writer->Write("a\n\nb") && writer->WriteQuotedString("", 0) &&
                writer->WriteQuotedString(("\a\b\t\n\v\f\r\"'\\" + longText).c_str(), 1));
    EXPECT_FALSE(writer->Write(nullptr));
    // Plain text turns each line feed into CR LF, whereas the quoted string writes it as a
    // backslash and 'n'. The empty string written with 0 adds nothing, not even quotes.
    EXPECT_EQ(written(writer->GetStream()), "a\r\n\r\nb" + R"("\a\b\t\n\v\f\r\"\'\\)"s + longText + "\"");

    FILE_TEXT_WRITER readOnly(openMemoryStream("", 0), nullptr);
    EXPECT_FALSE(readOnly.Write("a") || readOnly.WriteQuotedString("a", 0));
}

TEST(MemStream, GrowsInStepsAndZeroesWhatASeekAdds) {
    // The seek fills the buffer exactly and the three bytes overflow it. Capacities 0 and 2048
    // grow by 2048, but 10000 grows by half of itself, 5000.
    for (auto const& [capacity, grown] : {std::pair(0u, 2048u), {2048, 4096}, {10000, 15000}}) {
        stream::MemStream memory(capacity, mem::defaultPool());
        memory.seek(capacity, Stream::FromStart);
        memory.write("abc", 3);
        EXPECT_EQ(memory.getCapacity(), grown);
    }

    std::unique_ptr<Stream> const memory(stream::MemStream::create(0, mem::defaultPool()));
    memory->write("abc", 3);
    // Moves forward from the end, 3 + 2, and so lengthens the stream by two zero bytes. Going back
    // 6 from 5 would be negative and is refused, leaving 5.
    EXPECT_EQ(memory->seek(2, Stream::FromEnd), 5u);
    EXPECT_EQ(memory->seek(-6, Stream::FromCurrent), 5u);
    EXPECT_EQ(memory->seek(-4, Stream::FromCurrent), 1u);
    std::string bytes(10, '?');
    // The read runs while the arguments are evaluated, so substr copies the bytes just read.
    EXPECT_EQ(bytes.substr(0, memory->read(bytes.data(), 10)), "bc\0\0"s);
    EXPECT_TRUE(memory->isEof() && memory->flush());
    EXPECT_EQ(memory->tell(), 5u);
}

TEST(MemStream, ChangesNothingWhenItCannotGrow) {
    // Declared before the stream so that it outlives the memory taken from it.
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "small", 4096, mem::defaultPool(), false);
    stream::MemStream memory(16, pool);
    memory.write("abc", 3);
    std::string const large(10000, 'x');
    EXPECT_EQ(memory.write(large.data(), 10000), 0u);
    // Added to position 3 this size wraps to 2 in 32 bits. It must be refused before any copying,
    // as the source has only 10000 bytes.
    EXPECT_EQ(memory.write(large.data(), 0xFFFFFFFF), 0u);
    EXPECT_EQ(memory.seek(10000, Stream::FromStart), 3u);
    EXPECT_EQ(memory.seek(int64_t{1} << 32, Stream::FromCurrent), 3u);
    EXPECT_EQ(memory.getSize(), 3u);
}

TEST(CrtFileStream, OpensBelowTheApplicationFolderAndLogsFailures) {
    struct Application final : ovs::APPLICATION {
        std::optional<std::string> findDataDirectory(char const*) override { return folder.path(); }
        support::TempFolder folder;
    } application;
    application.initKernel("");
    // Created after initKernel, so messages logged during start-up are not among the texts
    // compared below.
    support::LogCapture log(ovs::MSG_ERROR);

    std::unique_ptr<Stream> const file(stream::openFile("APP:a.txt", stream::Write));
    ASSERT_TRUE(file);
    char bytes[4] = {};
    file->write("hello", 5);
    EXPECT_EQ(file->seek(-2, Stream::FromEnd), 3u);
    EXPECT_EQ(file->read(bytes, 3), 2u);
    EXPECT_STREQ(bytes, "lo");
    // The flush has to come before the next check, which reads the file from disk while this
    // stream is still open.
    EXPECT_TRUE(file->isEof() && file->flush());
    EXPECT_EQ(application.folder.read("a.txt"), "hello");

    EXPECT_EQ(file->read(bytes, 0), 0u);
    // All three opens must fail, but only the two for /no/file leave a message; the HOST: path
    // fails silently.
    EXPECT_FALSE(stream::openFile("HOST:a.txt", stream::Read) || stream::openFile("/no/file", stream::Read) ||
                 stream::openFile("/no/file", 2));
    EXPECT_THAT(log.texts(), testing::ElementsAre("Trying to read 0 bytes from file stream",
                                                  "Can't open file (mode: read):/no/file",
                                                  "Can't open file (mode: write):/no/file"));
    application.termKernel();
}

} // namespace
