#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/RefPtr.h"
#include "cstl/VectorFixArray.h"
#include "math/Vector.h"

#include <atomic>

namespace sound2 {

class ModifiedNode;
class SoundObject;
struct GameParameter;
struct SoundEvent;

/// Keeps a sound object alive. Handles may be copied and dropped on any thread, also after the engine has
/// stopped.
using SoundObjectPtr = cstl::RefPtr<SoundObject>;

/// An emitter that sound events are posted on. What they start belongs to it: when its last handle goes, the
/// next update stops its voices and discards its waiting events and actions.
///
/// Any thread may create objects and post events; parameters are for the updating thread.
class SoundObject {
public:
    static constexpr uint32_t maxObjects = 128;
    static constexpr uint32_t maxParameters = 128;

    /// Empty while the engine isn't running and, with an error in the log, when `maxObjects` are alive.
    static SoundObjectPtr create(math::Vector3 const& position, math::Vector3 const& velocity);

    /// Only for `create`.
    SoundObject(math::Vector3 const& position, math::Vector3 const& velocity)
        : _position(position), _velocity(velocity) {}

    /// Events act at the next update, in the order of posting. They are lost when too many are waiting.
    void postEvent(SoundEvent const& event);

    /// These log an unknown event.
    void postEventById(unsigned id);
    void postEventByName(char const* name);

    /// Overrides a game parameter for this object. Clamps the value, NaN to the minimum; ignores an unknown
    /// name.
    void setParameter(char const* name, float value);

    /// The object's own value, or else the global one.
    float getParameter(GameParameter const& parameter) const;

    math::Vector3 const& position() const { return _position; }
    math::Vector3 const& velocity() const { return _velocity; }

    /// For SoundObjectPtr.
    void addRef() { ++_strongCount; }
    void release();

private:
    friend class EventProcessor;
    friend class WeakSoundObjectPtr;
    struct Stores;

    struct LocalParameter {
        GameParameter const* parameter;
        float value;
    };
    using LocalParameters = cstl::VectorFixArray<LocalParameter, maxParameters>;

    static Stores& _stores();
    void _releaseWeak();

    std::atomic<uint32_t> _strongCount = 0;
    /// Keeps the memory. All handles together count as one.
    std::atomic<uint32_t> _weakCount = 1;

    math::Vector3 _position;
    math::Vector3 _velocity;

    /// The bulk of the object. It goes with the last handle, while the rest may have to wait for an update.
    LocalParameters* _parameters = nullptr;

    /// By ascending node id. The event processor owns them.
    cstl::ExclusiveBidirectionalList<ModifiedNode> _modifiedNodes;
};

/// Refers to a sound object without keeping it alive.
class WeakSoundObjectPtr {
public:
    WeakSoundObjectPtr(SoundObject* object = nullptr) : _object(object) {
        if (_object) {
            ++_object->_weakCount;
        }
    }

    WeakSoundObjectPtr(WeakSoundObjectPtr const& other) : WeakSoundObjectPtr(other._object) {}
    WeakSoundObjectPtr(WeakSoundObjectPtr&& other) noexcept
        : _object(std::exchange(other._object, nullptr)) {}

    ~WeakSoundObjectPtr() {
        if (_object) {
            _object->_releaseWeak();
        }
    }

    WeakSoundObjectPtr& operator=(WeakSoundObjectPtr other) noexcept {
        std::swap(_object, other._object);
        return *this;
    }

    /// Empty once the object's last handle has gone.
    SoundObjectPtr lock() const;

    /// Valid memory, even when the object is dead.
    SoundObject* get() const { return _object; }

private:
    SoundObject* _object;
};

} // namespace sound2
