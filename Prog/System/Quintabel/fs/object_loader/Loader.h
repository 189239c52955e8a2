#pragma once

#include "cstl/VectorFixArray.h"

#include <span>

namespace cstl {
class ByteReader;
}

namespace fs::object_loader {

/// Builds, where they lie, the objects of a stream that `fs::object_saver` laid out. Main thread only.
class Loader {
public:
    static constexpr uint32_t maxTypes = 100;
    static constexpr uint32_t maxPostConstructors = 1024;

    /// Work for when all the objects exist.
    class IPostContructor {
    public:
        virtual void run() {}
        virtual ~IPostContructor() = default;
    };

    /// Builds one object at the start of `room`, which reaches to the end of its block, and gives the
    /// object's size. 0 refuses the object.
    using Creator = size_t (*)(std::span<std::byte> room, Loader& loader);

    /// False when the table is full.
    static bool registerType(uint32_t typeId, Creator creator);

    /// How many objects of a type have been built so far.
    static uint32_t getObjectCount(uint32_t typeId);

    /// Alignments count from the start of `bytes`.
    explicit Loader(std::span<std::byte> bytes) : _bytes(bytes) {}

    /// False, with an error logged and no post-constructor run, for a damaged stream or an unknown type.
    bool load();

    /// What stored references are positions in.
    std::span<std::byte> bytes() const { return _bytes; }

    /// For creators. The work must live until the load has ended. One too many makes the load fail.
    void addPostConstructor(IPostContructor& work);

private:
    bool _loadBlock(cstl::ByteReader& stream);

    std::span<std::byte> _bytes;
    cstl::VectorFixArray<IPostContructor*, maxPostConstructors> _postConstructors;
    bool _hasLostWork = false;
};

} // namespace fs::object_loader
