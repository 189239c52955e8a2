#pragma once

#include "cstl/ImageLayout.h"

#include <atomic>
#include <cstdint>

namespace cstl {

/// Base of objects with several owners, who hold them through RefPtr. A new object has a count of 0.
/// References may be taken and dropped on any thread; the one that drops the last destroys the object.
class RefObject {
public:
    RefObject() : _count(0) {}

    /// Builds the object over its bytes in a data image, keeping the count stored there.
    template <ImageInput Input>
    explicit RefObject(Input& in) {
        in.record(this);
    }

    /// A copy has owners of its own.
    RefObject(RefObject const&) : _count(0) {}
    RefObject& operator=(RefObject const&) { return *this; }

    virtual ~RefObject() = default;

    void addRef() const { ++std::atomic_ref(_count); }

    /// For a thread that reaches the object without owning it: false once the last reference has gone.
    [[nodiscard]] bool tryAddRef() const {
        std::atomic_ref count(_count);
        uint32_t seen = count;
        while (seen != 0 && !count.compare_exchange_weak(seen, seen + 1)) {
        }
        return seen != 0;
    }

    void release() const {
        if (--std::atomic_ref(_count) == 0) {
            const_cast<RefObject*>(this)->destroy();
        }
    }

    uint32_t getRefCount() const { return std::atomic_ref(_count).load(); }

protected:
    /// Frees the object into the default pool, where `new` puts it too. A class that lives in another pool
    /// overrides this with `mem::destroy(itsPool, this)`.
    virtual void destroy();

private:
    // A std::atomic could not be constructed without overwriting a stored count.
    mutable uint32_t _count;
};

IMAGE_LAYOUT(RefObject, 8);

} // namespace cstl
