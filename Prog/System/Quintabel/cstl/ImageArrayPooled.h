#pragma once

#include "cstl/ArrayDynamicBase.h"
#include "mem/New.h"

namespace cstl {

/// The pooled array as data images store it: unlike `ArrayPooled` it has no capacity. Its elements belong to
/// the pool when it has one, and otherwise to the image.
template <class T>
class ImageArrayPooled : public ArrayDynamicBase<T> {
public:
    DECLARE_TYPE_ID(ImageArrayPooled, rtti::containerId("datacompile::ArrayPooled"));

    constexpr ImageArrayPooled() = default;
    ImageArrayPooled(ImageArrayPooled const&) = delete;
    ImageArrayPooled& operator=(ImageArrayPooled const&) = delete;
    ~ImageArrayPooled() { clear(); }

    template <ImageInput Input>
    explicit ImageArrayPooled(Input& in) : ArrayDynamicBase<T>(in) {
        in.record(this);
    }

    /// Replaces the contents by `count` value-initialised elements. Running out of memory changes nothing.
    bool reset(uint32_t count, mem::PoolPtr pool, size_t alignment = alignof(T)) {
        T* const data = count != 0 ? mem::createArray<T>(pool, count, alignment) : nullptr;
        if (count != 0 && !data) {
            return false;
        }
        clear();
        this->_data = data;
        this->_count = count;
        _pool = std::move(pool);
        return true;
    }

    void clear() {
        if (_pool) {
            mem::destroyArray(_pool, this->_data, this->_count);
            _pool.reset();
        }
        this->_data = nullptr;
        this->_count = 0;
    }

    /// Image hook.
    void _Destructor() { clear(); }

private:
    mem::PoolPtr _pool;
};

IMAGE_LAYOUT(ImageArrayPooled<char>, 12);

} // namespace cstl
