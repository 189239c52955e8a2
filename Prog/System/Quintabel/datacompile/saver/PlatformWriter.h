#pragma once

#include "cstl/ByteReader.h"
#include "datacompile/saver/IWriter.h"

namespace datacompile {
namespace detail {

/// Emits values in a target's byte order.
class IPlatformWriter {
public:
    virtual ~IPlatformWriter() = default;

    /// A number of 1, 2, 4 or 8 bytes.
    virtual void writeValue(void const* value, size_t size) = 0;
    /// Bytes that have no order.
    virtual void writeBytes(void const* bytes, size_t count) = 0;
    virtual uint32_t getPosition() = 0;

    void writeWord(uint32_t value) { writeValue(&value, sizeof(value)); }
    void writeZeros(size_t count);
    /// Pads with zeros up to a position that is a multiple of `alignment`.
    void align(uint32_t alignment) { writeZeros(cstl::paddingFor(getPosition(), alignment)); }
};

/// Only counts, to measure an image before it is written.
class PlatformWriterSizeCalculator final : public IPlatformWriter {
public:
    void writeValue(void const* value, size_t size) override { writeBytes(value, size); }
    void writeBytes(void const*, size_t count) override { _size += static_cast<uint32_t>(count); }
    uint32_t getPosition() override { return _size; }

private:
    uint32_t _size = 0;
};

} // namespace detail

/// For a target of this machine's byte order.
class DirectPlatformWriter : public detail::IPlatformWriter {
public:
    explicit DirectPlatformWriter(IWriter& sink) : _sink(sink) {}

    void writeValue(void const* value, size_t size) override { writeBytes(value, size); }
    void writeBytes(void const* bytes, size_t count) final { _sink.write(bytes, count); }
    uint32_t getPosition() final { return _sink.getPosition(); }

private:
    IWriter& _sink;
};

/// For a target of the opposite byte order.
class SwappingPlatformWriter final : public DirectPlatformWriter {
public:
    using DirectPlatformWriter::DirectPlatformWriter;

    void writeValue(void const* value, size_t size) override;
};

} // namespace datacompile
