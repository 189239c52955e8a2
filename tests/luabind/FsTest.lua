local function bufferOf(text, size)
    local buffer = StringBuffer:new_local(size or #text)
    buffer:initStr(text)
    return buffer
end

local function bytesOf(buffer)
    return asLengthString(buffer.data, 1000)
end

test.case("a buffer is never overrun", function()
    test.equal(bytesOf(bufferOf("ab", 4)), "ab\0\0")
    local buffer = bufferOf("abcdefgh", 6)
    test.equal(buffer:asString(), "abcdef")
    buffer:swapByDWord()
    test.equal(bytesOf(buffer), "dcbaef")
    test.equal({ asLengthString(buffer:offsetPtr(4), 9), asLengthString(buffer:offsetPtr(6), 9) }, { "ef", "" })
    test.equal({ asLengthString(buffer.data, -1), asLengthString(nullptr, 3) }, { "", "" })
    test.equal({ buffer:offsetPtr(-1), buffer:offsetPtr(7) }, {})
    buffer:initPtr(buffer:offsetPtr(4))
    test.equal(bytesOf(buffer), "ef\0\0\0\0")

    local none = bufferOf("abcd", -1)
    none:initPtr(buffer.data)
    none:swapByDWord()
    test.equal({ none.data, none:asString() }, { nullptr })
end)

test.case("a buffer that was pointed elsewhere frees only its own array", function()
    local small, large = StringBuffer:new(2), StringBuffer:new(8)
    large.data = small.data
    large:initStr("abcdefgh")
    test.equal({ small:asString(), large:asString() }, { "ab", "ab" })
    small:delete()
    test.equal({ large.data, large:asString() }, { nullptr })
    large:delete()
end)

test.case("a memory stream reads back what it wrote", function()
    local writer, text = fs.FILE_STREAM_MEM:new_local(), bufferOf("one\ntwo")
    test.isTrue(writer:InitWrite(4))
    test.equal({ writer:WriteByte(-1), writer:WriteWord(513), writer:WriteDWord(70000), writer:WriteFloat(1.5) }, { 1, 2, 4, 4 })
    test.equal({ writer:Write(text.data, 100), writer:Write(text.data, -1), writer:Write(nullptr, 1) }, { 7, 0, 0 })

    local block, short = StringBuffer:new_local(writer:GetFileSize()), StringBuffer:new_local(3)
    test.isTrue(writer:FillMemoryPtr(block.data, 0) and writer:FillMemoryPtr(short.data, 0))
    test.equal(bytesOf(short), "\255\1\2")

    local reader = fs.FILE_STREAM_MEM:new_local()
    reader:InitRead(block.data, 1000)
    test.equal({ { reader:ReadByte() }, { reader:ReadWord() }, { reader:ReadDWord() }, { reader:ReadFloat() } },
        { { 1, 255 }, { 2, 513 }, { 4, 70000 }, { 4, 1.5 } })
    test.equal({ reader:ReadString("a text", 4, 10), reader:Read(short, 3) }, { 0, 0 })
    test.equal({ fs.readString(reader, text, 100, 10), text:asString() }, { 4, "one\n" })
    test.equal({ reader:Seek(-7, fs.FS_SEEK_CUR), reader:Seek(7, fs.FS_SEEK_END) }, { 8, 11 })
    test.equal({ fs.readString(reader, short, 100, 10), reader:Read(short.data, 100), short:asString() }, { 2, 3, "e\nt" })
    fs.FILE_STREAM.Seek(reader, 0, fs.FS_SEEK_END)
    test.equal({ reader:IsEOF(), reader:ReadByte(9) }, { true, 0, 9 })
end)

test.case("whatever points into a destroyed buffer reaches nothing", function()
    local Output, message = net.proto.BufferOutputZeroStream, playerstorage.PlayerId:new_local()
    message:set_id("abc")
    local buffer, output = StringBuffer:new(4), Output.NewBuffer(message)
    buffer:initStr("abcd")
    for _, source in ipairs({
        { address = buffer:offsetPtr(1), destroy = function() buffer:delete() end },
        { address = output:getBufferVoid(), destroy = function() Output.deleteFromLua(output) end },
    }) do
        local bytes, lines = fs.FILE_STREAM_MEM:new_local(), fs.FILE_STREAM_MEM:new_local()
        local alias = StringBuffer:new_local(3)
        bytes:InitRead(source.address, 3)
        lines:InitRead(source.address, 3)
        alias.data = source.address
        test.equal(bytes:ReadByte(), 1)
        source.destroy()
        test.equal({ bytes:ReadByte(), fs.readString(lines, StringBuffer:new_local(9), 9, 10) }, { 0, 0 })
        test.equal({ bytes:IsEOF(), alias.data }, { true, nullptr })
    end
end)

test.case("an address outside every block reaches nothing", function()
    local source, reader, writer = bufferOf("abcd"), fs.FILE_STREAM_MEM:new_local(), fs.FILE_STREAM_MEM:new_local()
    reader:InitRead(source.data, 4)
    writer:InitWrite(16)
    writer:WriteDWord(1)
    local stale = (function() return StringBuffer:new_local(64).data end)()
    collectgarbage()
    for _, address in ipairs({ stale, fs.FILE_STREAM_getCurrentPointer(writer, 0), toVoidPtr(source) }) do
        test.equal({ reader:Read(address, 4), writer:Write(address, 4), asLengthString(address, 4) }, { 0, 0, "" })
        test.isNil(net.proto.BufferInputZeroStream.NewBuffer(address, 4))
        source:initPtr(address)
        test.equal(bytesOf(source), "abcd")
    end
end)

test.case("Close frees a stream once", function()
    for _, stream in ipairs({ fs.FILE_STREAM_MEM:new_local(), fs.FILE_STREAM_MEM:new() }) do
        stream:InitWrite(16)
        stream:WriteByte(1)
        test.equal({ stream:Close(), stream:Close(), stream:Tell() }, { true, false })
        stream:delete()
    end
    collectgarbage()
end)

test.case("the game has no drive, so path operations fail", function()
    local path = "/scripts/named.lua"
    test.equal({ fs.System.IsFileExist(path), fs.System.GetFileSize(path, 7) }, { 28, 28, 7 })
    test.equal({ fs.System.FindDrive(path), fs.System.OpenFile(path, 1, 0, 2) }, {})
end)
