/*
 * Creates sound objects from fixed stores, counts their handles and holds their parameter
 * overrides. Handles keep the object alive, while weak references keep only its memory, which
 * returns to the store when both are gone. Events are handed to the EventProcessor.
 */
#include "sound2/objects/SoundObject.h"

#include "cstl/Singleton.h"
#include "ovs/Log.h"
#include "sound2/LogChannels.h"
#include "sound2/objects/EventProcessor.h"

namespace sound2 {

struct SoundObject::Stores {
    /// Those that wait for an update are the ones it visited last time and the ones in the queue of events.
    static constexpr uint32_t maxReleased = maxObjects + EventProcessor::maxEvents;

    FixedStore<SoundObject, maxObjects + maxReleased> objects{"SoundObjects pool"};
    // This store sets the limit of 128 living objects. The one above has 128 + 128 + 1024 = 1280
    // places, since dead objects keep theirs while weak references remain.
    FixedStore<LocalParameters, maxObjects> parameters{"Sound objects' parameters"};
};

// Not part of the engine, because handles may outlive that.
SoundObject::Stores& SoundObject::_stores() {
    static Stores stores;
    return stores;
}

SoundObjectPtr SoundObject::create(math::Vector3 const& position, math::Vector3 const& velocity) {
    if (!EventProcessor::instance()) {
        return {};
    }
    SoundObjectPtr object(_stores().objects.create(position, velocity));
    if (object) {
        object->_parameters = _stores().parameters.create();
    }
    // If only the parameters are missing, dropping the handle gives the object back, which is why
    // release() checks for null.
    if (!object || !object->_parameters) {
        OVS_LOG_ERROR(engineChannel) << "Can't create sound object: out of free objects.";
        return {};
    }
    return object;
}

void SoundObject::release() {
    if (--_strongCount == 0) {
        if (_parameters) {
            _stores().parameters.destroy(_parameters);
        }
        // With two weak references the count goes from 3 to 2 here, and the last of them frees the
        // memory. Nothing may touch the object after this call.
        _releaseWeak();
    }
}

void SoundObject::_releaseWeak() {
    if (--_weakCount == 0) {
        _stores().objects.destroy(this);
    }
}

SoundObjectPtr WeakSoundObjectPtr::lock() const {
    uint32_t count = _object ? _object->_strongCount.load() : 0;
    // A failed exchange reloads the count, so if the last handle goes meanwhile the loop sees 0
    // and the object isn't revived.
    while (count != 0 && !_object->_strongCount.compare_exchange_weak(count, count + 1)) {
    }
    return SoundObjectPtr::adopt(count != 0 ? _object : nullptr);
}

void SoundObject::postEvent(SoundEvent const& event) {
    EventProcessor::instance()->post(*this, event);
}

void SoundObject::postEventById(unsigned id) {
    if (SoundEvent const* const event = SoundEvent::findById(id)) {
        postEvent(*event);
    } else {
        OVS_LOG_ERROR(engineChannel) << "Can not find sound event with ID = " << id;
    }
}

void SoundObject::postEventByName(char const* name) {
    if (SoundEvent const* const event = SoundEvent::findByName(name)) {
        postEvent(*event);
    } else {
        OVS_LOG_ERROR(engineChannel) << "Can not find sound event: " << name;
    }
}

void SoundObject::setParameter(char const* name, float value) {
    GameParameter const* const parameter = findGameParameter(name);
    if (!parameter) {
        return;
    }
    // NaN fails the comparison and so gets the minimum. In a range of 0 to 10, 12 becomes 10.
    value = value >= parameter->minValue ? std::min(value, parameter->maxValue) : parameter->minValue;
    LocalParameter* const local = std::ranges::find(*_parameters, parameter, &LocalParameter::parameter);
    if (local != _parameters->end()) {
        local->value = value;
    } else {
        _parameters->push_back({parameter, value});
    }
}

float SoundObject::getParameter(GameParameter const& parameter) const {
    LocalParameter const* const local =
        std::ranges::find(*_parameters, &parameter, &LocalParameter::parameter);
    return local != _parameters->end() ? local->value : parameter.value;
}

} // namespace sound2
