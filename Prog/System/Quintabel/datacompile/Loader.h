#pragma once

#include "datacompile/ImageDirectory.h"

namespace datacompile {

class IExternalReferences;

/// Turns an image into live objects where it lies. They live until an `Unloader` is given the same image.
/// Only one thread at a time may load or unload.
class Loader {
public:
    /// Touches no more than `available` bytes. An image that is refused is logged, has nothing to unload, and
    /// cannot be tried again, because its bytes have been changed.
    Loader(void* image, size_t available, IExternalReferences* references = nullptr);

    bool isLoaded() const { return _isLoaded; }

    /// The size of the image as written, also of one that was refused; 0 when not even its header is sound.
    size_t size() const { return _directory.imageSize(); }

    /// The `T` that starts `offset` bytes into the image; null when there is none.
    template <class T>
    T* getObject(size_t offset) const {
        T* const object = reinterpret_cast<T*>(reinterpret_cast<uintptr_t>(_image) + offset);
        return _isLoaded && _directory.holds(object) ? object : nullptr;
    }

    ImageDirectory const& directory() const { return _directory; }

private:
    void _buildObjects(Input& in);
    rtti::TypeId _findInvalidClass() const;
    void _runPostCreators() const;

    void* _image;
    ImageDirectory _directory;
    bool _isLoaded = false;
};

/// Destroys the objects of a loaded image and kills the script handles into it. The memory stays the
/// caller's.
class Unloader {
public:
    /// Does nothing to an image that was refused or is unloaded already.
    Unloader(void* image, size_t available);

    size_t size() const { return _size; }

private:
    size_t _size;
};

} // namespace datacompile
