#pragma once

#include <cstdint>

/// The packed words that steer drawing. Materials store them, so their bits are part of the file formats.
namespace gfx {

/// Front faces wind counter-clockwise.
enum CullMode : uint32_t { CullOff, CullBack, CullFront };

enum class DepthTest : uint32_t { Always, Never, Less, LessEqual, Greater, GreaterEqual, Equal, NotEqual };

/// Bits 0-7: the comparison. Bits 8-15: writes, when not 0. The test is off when all sixteen are 0.
using DepthState = uint32_t;

constexpr DepthState depthState(DepthTest test, bool writes) {
    return static_cast<uint32_t>(test) | (writes ? 0x100 : 0);
}

inline constexpr DepthState depthTestMask = 0xFF;
inline constexpr DepthState depthWriteMask = 0xFF00;
inline constexpr DepthState depthOff = 0;
inline constexpr DepthState depthReadOnly = depthState(DepthTest::LessEqual, false);
inline constexpr DepthState depthReadWrite = depthState(DepthTest::LessEqual, true);

enum class BlendEquation : uint32_t { Add = 0, Subtract = 1, ReverseSubtract = 4 };

enum class BlendFactor : uint32_t {
    Zero,
    One,
    SourceAlpha,
    OneMinusSourceAlpha,
    DestinationAlpha,
    OneMinusDestinationAlpha,
    SourceColor,
    DestinationColor
};

/// How the colour, or the alpha, of a new pixel is combined with the old: 13 bits of a blend word.
struct BlendRule {
    static constexpr BlendRule unpack(uint32_t bits) {
        return {BlendFactor(bits >> 3 & 31), BlendFactor(bits >> 8 & 31), BlendEquation(bits & 7)};
    }
    constexpr uint32_t pack() const {
        return uint32_t(equation) | uint32_t(source) << 3 | uint32_t(destination) << 8;
    }

    BlendFactor source;
    BlendFactor destination;
    BlendEquation equation = BlendEquation::Add;
};

/// Bit 0: blending is on. Bits 1-13: the colour's rule. Bits 14-26: the alpha's.
using BlendState = uint32_t;

inline constexpr BlendState blendEnableBit = 1;
inline constexpr int blendColorShift = 1;
inline constexpr int blendAlphaShift = 14;

constexpr BlendState blendState(BlendRule color, BlendRule alpha) {
    return blendEnableBit | color.pack() << blendColorShift | alpha.pack() << blendAlphaShift;
}

/// Off, but with the factors of ordinary transparency in place.
inline constexpr BlendState blendOff = 0xC40620;
/// Ordinary transparency, which leaves an opaque background opaque.
inline constexpr BlendState blendAlpha =
    blendState({BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha},
               {BlendFactor::One, BlendFactor::OneMinusSourceAlpha});
inline constexpr BlendState blendAdditive =
    blendState({BlendFactor::SourceAlpha, BlendFactor::One}, {BlendFactor::SourceAlpha, BlendFactor::One});
/// For colours that have been multiplied by their alpha.
inline constexpr BlendState blendPremultiplied =
    blendState({BlendFactor::One, BlendFactor::OneMinusSourceAlpha},
               {BlendFactor::Zero, BlendFactor::OneMinusSourceAlpha});
static_assert(blendAdditive == 0x440221 && blendPremultiplied == 0xC00611);

/// With bit 8 set, pixels whose alpha is below the low byte are dropped.
using AlphaTestState = uint32_t;

inline constexpr AlphaTestState alphaTestEnableBit = 0x100;
inline constexpr AlphaTestState alphaTestThresholdMask = 0xFF;

/// Kept with each texture parameter. Whatever it holds, textures are filtered linearly and clamped.
using SamplerState = uint32_t;

inline constexpr SamplerState defaultSampler = 0x9201;

/// The state of one pass of a material.
struct RenderState {
    uint32_t cull = CullBack;
    DepthState depth = depthReadWrite;
    BlendState blend = blendOff;
    AlphaTestState alphaTest = 0;
};

/// Every material has both passes, drawn by the same program.
enum Pass : uint32_t { PassCommon, PassTransparent, PassCount };

/// How much of a material's parameter block the states of its passes take.
inline constexpr uint32_t renderStateBytes = PassCount * sizeof(RenderState);

} // namespace gfx
