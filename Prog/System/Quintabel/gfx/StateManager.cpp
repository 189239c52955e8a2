/*
 * Turns packed render state words into GL calls. Each setter stores its word in the cache of the
 * current context and, when `_change` says so, runs the matching apply method, which reads
 * everything it needs back from that cache. The apply methods can therefore also run alone, as
 * `setTargetTraits` does when the target and not the word has changed.
 */
#include "gfx/StateManager.h"

#include <GLES2/gl2.h>

#include <iterator>
#include <utility>

namespace gfx {
namespace {

/// Stored words can hold any index; one beyond the table stands for its first entry.
template <size_t size, class Index>
GLenum lookUp(GLenum const (&table)[size], Index index) {
    // The equation table has five entries, for example, so equation 7 gives `GL_FUNC_ADD`.
    return static_cast<size_t>(index) < size ? table[static_cast<size_t>(index)] : table[0];
}

// The position in each of these tables is the stored value, so reordering one changes the meaning
// of existing state words.
constexpr GLenum comparisons[] = {GL_ALWAYS,  GL_NEVER,  GL_LESS,  GL_LEQUAL,
                                  GL_GREATER, GL_GEQUAL, GL_EQUAL, GL_NOTEQUAL};

// Equations 2 and 3 are the minimum and the maximum, which OpenGL ES 2 doesn't have.
constexpr GLenum equations[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_ADD, GL_FUNC_ADD,
                                GL_FUNC_REVERSE_SUBTRACT};

constexpr GLenum factors[] = {
    GL_ZERO,      GL_ONE,      GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
    GL_SRC_COLOR, GL_DST_COLOR};

void enable(GLenum capability, bool isOn) {
    (isOn ? glEnable : glDisable)(capability);
}

} // namespace

void StateManager::set(RenderState const& state) {
    setCullMode(state.cull);
    setDepthState(state.depth);
    setBlendState(state.blend);
}

void StateManager::setCullMode(uint32_t mode) {
    if (_change(_cache->state.cull, mode)) {
        applyCullMode();
    }
}

void StateManager::setDepthState(DepthState state) {
    if (_change(_cache->state.depth, state)) {
        applyDepthState();
    }
}

void StateManager::setBlendState(BlendState state) {
    if (_change(_cache->state.blend, state)) {
        applyBlendState();
    }
}

void StateManager::applyCullMode() {
    // Only the low byte of the word holds the mode.
    auto const mode = static_cast<uint8_t>(_cache->state.cull);
    enable(GL_CULL_FACE, mode != CullOff);
    glCullFace(mode == CullFront ? GL_FRONT : GL_BACK);
    // Drawing upside down reverses the winding of each triangle on the target, so the front faces
    // become the clockwise ones.
    glFrontFace(_cache->isFlipped ? GL_CW : GL_CCW);
}

void StateManager::applyDepthState() {
    DepthState const state = _cache->state.depth;
    // GL writes no depth while the depth test is disabled. A state that only writes thus keeps the
    // test enabled, and its test bits of 0 select `GL_ALWAYS`.
    enable(GL_DEPTH_TEST, _cache->hasDepthBuffer && (state & (depthTestMask | depthWriteMask)) != 0);
    glDepthFunc(lookUp(comparisons, state & depthTestMask));
    glDepthMask((state & depthWriteMask) != 0);
}

void StateManager::applyBlendState() {
    BlendState const state = _cache->state.blend;
    BlendRule const color = BlendRule::unpack(state >> blendColorShift);
    BlendRule const alpha = BlendRule::unpack(state >> blendAlphaShift);
    enable(GL_BLEND, (state & blendEnableBit) != 0);
    glBlendEquationSeparate(lookUp(equations, color.equation), lookUp(equations, alpha.equation));
    glBlendFuncSeparate(lookUp(factors, color.source), lookUp(factors, color.destination),
                        lookUp(factors, alpha.source), lookUp(factors, alpha.destination));
}

void StateManager::setTargetTraits(bool hasDepthBuffer, bool isFlipped) {
    _cache->hasDepthBuffer = hasDepthBuffer;
    _cache->isFlipped = isFlipped;
    // Both calls depend on the traits, while the cached words stay the same, so the setters would
    // see no change and skip them.
    applyCullMode();
    applyDepthState();
}

bool StateManager::_change(uint32_t& cached, uint32_t wanted) const {
    // The exchange has to come first: behind a true `_switchedOff` it would be skipped, and the
    // apply method would send the old word.
    return std::exchange(cached, wanted) != wanted || _switchedOff;
}

} // namespace gfx
