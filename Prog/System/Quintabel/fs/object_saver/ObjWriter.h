#pragma once

#include "fs/object_saver/PlatformInfo.h"

namespace fs {
class FILE_BIN_WRITER;
}

namespace fs::object_saver {

/// Takes the fields of objects in a target's layout. Every write answers whether it succeeded.
class IObjWriter {
public:
    virtual ~IObjWriter() = default;

    PlatformInfo const& platform() const { return _platform; }

    /// Converts each value to the target's size and byte order.
    virtual bool writeValues(void const* source, FieldKind kind, size_t count) = 0;
    virtual bool writeBytes(void const* source, size_t count) = 0;
    virtual bool writeZeros(size_t count) = 0;
    virtual bool writeDWord(uint32_t value) = 0;
    /// Replaces an earlier 32-bit value.
    virtual bool writeDWordAt(uint32_t value, uint64_t position) = 0;
    virtual uint64_t getPosition() = 0;
    /// True when nothing is stored, so that positions mean nothing to anyone else.
    virtual bool isMeasuring() const = 0;

    /// Cuts each record to the target's size, or fills it up with zeros.
    bool writeRecords(void const* source, size_t count, size_t targetSize, size_t sourceSize);

    /// Pads with zeros, measuring from the position at which this writer started.
    bool align(uint32_t alignment);

protected:
    IObjWriter(PlatformInfo const& platform, uint64_t start) : _platform(platform), _start(start) {}

private:
    PlatformInfo const& _platform;
    uint64_t _start;
};

class ObjWriter final : public IObjWriter {
public:
    /// The stream stays the caller's. It has the target's byte order and doesn't align values by itself.
    ObjWriter(FILE_BIN_WRITER& stream, PlatformInfo const& platform);

    bool writeValues(void const* source, FieldKind kind, size_t count) override;
    bool writeBytes(void const* source, size_t count) override;
    bool writeZeros(size_t count) override;
    bool writeDWord(uint32_t value) override;
    bool writeDWordAt(uint32_t value, uint64_t position) override;
    uint64_t getPosition() override;
    bool isMeasuring() const override { return false; }

private:
    bool _writeNumber(std::byte const* source, size_t sourceSize, size_t targetSize);

    FILE_BIN_WRITER& _stream;
};

/// Only counts, from position 0, and never fails.
class ObjSizeCalculator final : public IObjWriter {
public:
    explicit ObjSizeCalculator(PlatformInfo const& platform) : IObjWriter(platform, 0) {}

    bool writeValues(void const*, FieldKind kind, size_t count) override {
        return writeZeros(count * platform().sizeOf(kind));
    }
    bool writeBytes(void const*, size_t count) override { return writeZeros(count); }
    bool writeDWord(uint32_t value) override { return writeZeros(sizeof(value)); }
    bool writeDWordAt(uint32_t, uint64_t) override { return true; }
    uint64_t getPosition() override { return _size; }
    bool isMeasuring() const override { return true; }

    bool writeZeros(size_t count) override {
        _size += count;
        return true;
    }

private:
    uint64_t _size = 0;
};

} // namespace fs::object_saver
