#pragma once

#include <cstdint>
#include <span>

namespace gfx::geo {

/// Shaders know these as "Position", "Normal", "Texcoord0" to "Texcoord7", and "Color".
enum Semantic : uint8_t { Position = 0, Normal = 3, Texcoord = 6, Color = 10 };

enum DataType : uint8_t {
    Float2 = 2,
    Float3 = 3,
    /// An ARGB word, which a shader reads as `.bgra`.
    PackedColor = 17,
    /// Unsigned, and scaled to the range 0 to 1.
    UByte4N = 20,
    UShort2N = 28,
    UShort4N = 29,
    /// Signed, and not scaled.
    Short4 = 30
};

/// What the bytes of a vertex mean. Plain data, which an image may hold.
class VertexLayout {
public:
    static constexpr uint32_t maxAttributes = 16;
    static constexpr uint32_t maxTexcoordSets = 8;

    struct Attribute {
        Semantic semantic;
        uint8_t set;
        DataType type;
        uint8_t offset;
    };

    /// An offset of 0 stands for the end of the attributes so far. False, changing nothing, when the layout
    /// is full or cannot have such an attribute.
    bool addAttribute(Semantic semantic, uint32_t set, DataType type, uint32_t offset = 0);

    std::span<Attribute const> attributes() const { return {_attributes, _count}; }
    uint32_t stride() const { return _stride; }

    /// For a layout that was read from a file.
    bool isValid() const;

private:
    Attribute _attributes[maxAttributes] = {};
    uint16_t _count = 0;
    uint16_t _stride = 0;
};

} // namespace gfx::geo
