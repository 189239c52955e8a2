#pragma once

#include "datacompile/saver/Field.h"

namespace datacompile {

/// Writes one image for a target platform from descriptions of its objects. The game never does;
/// tools/builder/ has the convenient interface on top of this.
class Saver {
public:
    explicit Saver(Platform const& platform = Platform::running()) : _platform(platform) {}

    /// Adds an object, an array or plain data to the image. Within a class, they keep the order of adding.
    template <class Field, class... Args>
    Field& add(Args&&... args) {
        return _objects.add<Field>(std::forward<Args>(args)...);
    }

    /// The description of a live object that was added, by itself or as part of another, as a target for
    /// pointers; or null.
    detail::ObjectField* find(void const* object, rtti::TypeId typeId) const;

    /// What the image's address and its position in the output must agree in.
    uint32_t alignment() const;

    /// The size of the image when it is written at position 0.
    uint32_t measure();

    /// Writes at the sink's position and leaves it at the end. Afterwards every field knows its position.
    /// False, with an error logged, when a pointer's target was never added.
    bool write(IWriter& sink, ISaverPackingListener& listener = DummyListener::object);

private:
    struct ClassTable {
        struct Entry {
            rtti::TypeId typeId;
            uint32_t total;
        };

        uint32_t position;
        std::vector<Entry> entries;
    };

    ClassTable _writeHeaderAndObjects(detail::WritePass& pass);

    Platform const& _platform;
    detail::LiveObjects _liveObjects;
    /// What lies at the top level. It is never written as an array.
    detail::ArrayField _objects{&_liveObjects};
};

} // namespace datacompile
