#pragma once

#include "cstl/SafeExclusiveBDList.h"

namespace gmp {

/// The priority of a handler that has no reason to come early or late.
inline constexpr int defaultPriority = 500;

/// Base of the kernel's handler kinds. A handler is in its collection from construction to destruction; lower
/// priorities are called first, equal ones in the order of their creation. Handlers may be made and destroyed
/// while the collection is being called; what a frame's handler makes of its own kind waits for the next
/// frame. Main thread only.
template <class Kind>
class Handler : public cstl::SafeExclusiveBDList<Kind>::Item {
public:
    using Collection = cstl::SafeExclusiveBDList<Kind>;

    Handler(Handler const&) = delete;
    Handler& operator=(Handler const&) = delete;
    virtual ~Handler() = default;

    int getPriority() const { return _priority; }

    /// Handlers of this kind are numbered as they are made.
    uint64_t getNumber() const { return _number; }
    static uint64_t getNewestNumber() { return _newestNumber; }

protected:
    explicit Handler(int priority) : _priority(priority) {}

    /// For the constructor of `Kind`. Without a collection (no kernel runs) the handler is never called.
    void join(Collection* collection) {
        if (!collection) {
            return;
        }
        Kind* following = nullptr;
        for (Kind* other = collection->last(); other && other->getPriority() > _priority;
             other = Collection::previous(*other)) {
            following = other;
        }
        collection->insertBefore(following, static_cast<Kind&>(*this));
    }

private:
    static inline uint64_t _newestNumber = 0;

    int _priority;
    uint64_t _number = ++_newestNumber;
};

} // namespace gmp
