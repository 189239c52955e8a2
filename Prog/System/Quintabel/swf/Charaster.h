#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"
#include "swf/StateBlock.h"

namespace swf {

class Movie;
class Shape;
class Sound;
class Text;
struct RenderContext;

/// Anything that a movie can place in a frame. Characters lie in the movie's file and are shared by all its
/// instances; what differs between those is in each one's `StateBlock`. Callers hold the `PlayerLock`.
class Charaster {
public:
    static constexpr uint32_t noStateOffset = UINT32_MAX;

    Charaster(Charaster const&) = delete;
    Charaster& operator=(Charaster const&) = delete;
    virtual ~Charaster() = default;

    /// For tools: gives a character that has no state offset yet this one, and answers the bytes it takes
    /// there.
    virtual uint32_t allocateState(uint32_t /*offset*/) { return 0; }
    /// Both do nothing when repeated, since a character may be placed many times.
    virtual void initState(StateBlock) const {}
    virtual void releaseState(StateBlock) const {}
    virtual void render(StateBlock state, RenderContext const& context) const = 0;

    /// This character, or one that it may ever show, whose name is `wanted`; or null.
    virtual Charaster* findByName(char const* wanted);

    virtual Movie* asMovie() { return nullptr; }
    virtual Shape* asShape() { return nullptr; }
    virtual Text* asText() { return nullptr; }
    virtual Sound* asSound() { return nullptr; }
    /// The character that really draws.
    virtual Charaster* resolve() { return this; }
    virtual rtti::TypeId getTypeId() const = 0;

    /// May be null. Only characters with a name can be hit.
    char const* name;

protected:
    Charaster() : name(nullptr) {}
    explicit Charaster(datacompile::Input& in);

    /// `allocateState` for a character whose state takes `size` bytes.
    static uint32_t _allocateState(uint32_t& stateOffset, uint32_t offset, uint32_t size);
};
IMAGE_LAYOUT(Charaster, 8, (name, 4));

/// Draws nothing. Files cannot hold it.
class NullCharaster final : public Charaster {
public:
    void render(StateBlock, RenderContext const&) const override {}
    rtti::TypeId getTypeId() const override { return rtti::typeId<NullCharaster>; }
};

} // namespace swf
