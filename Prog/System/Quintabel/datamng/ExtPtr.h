#pragma once

#include "datacompile/ImageDirectory.h"

namespace datamng {

class FileRecord;

/// The untyped part of `ExtPtr`. One word: null, a counted reference to a file's record, or, with its lowest
/// bit set, a pointer to data that the data manager doesn't own.
class ExtPointerData {
public:
    constexpr ExtPointerData() : _value(0) {}
    /// Takes a reference. `record` may be null.
    explicit ExtPointerData(FileRecord* record);
    explicit ExtPointerData(datacompile::Input& in);
    ExtPointerData(ExtPointerData const& other);
    ExtPointerData& operator=(ExtPointerData const& other);
    ~ExtPointerData() { reset(); }

    /// Refers to a file without loading it; to nothing for a null name. False, leaving null, when the table
    /// is full.
    bool assignFile(char const* name);

    /// Refers to data that the caller keeps alive. Its address must be even.
    void setPointer(void const* data);

    /// The last reference to a file unloads it.
    void reset();

    bool isNull() const { return _value == 0; }

    /// True for a direct pointer, and for a file that is loaded with all it refers to. Only the hooks of its
    /// own objects see it while they are being built.
    bool isLoaded() const;

    /// Null for null and for a direct pointer.
    char const* getFileName() const;
    FileRecord* getRecord() const { return _isDirect() ? nullptr : reinterpret_cast<FileRecord*>(_value); }

    /// The root of the file's data, or the direct pointer; null while nothing is loaded.
    void* get() const;

    bool operator==(ExtPointerData const&) const = default;

    /// Image hook.
    void _Destructor() { reset(); }

protected:
    /// Whether the root of a post-loaded file is what the caller takes it for. `directory` is null for plain
    /// data, of which `size` bytes follow the root.
    using RootTest = bool (*)(datacompile::ImageDirectory const* directory, void* root, size_t size);

    void* _getChecked(RootTest isWanted) const;

private:
    static constexpr uintptr_t directTag = 1;

    bool _isDirect() const { return (_value & directTag) != 0; }

    uintptr_t _value;
};

/// A reference to the data of a file by the file's name, which keeps that data loaded; see `loadFile` for
/// loading it. It may be a field of a data image, and so lead from one file into another. Main thread only.
template <class T = char>
class ExtPtr : public ExtPointerData {
public:
    DECLARE_TYPE_ID(ExtPtr, rtti::containerId("datamng::ExtPtr"));

    constexpr ExtPtr() = default;
    explicit ExtPtr(char const* fileName) { assignFile(fileName); }
    explicit ExtPtr(ExtPointerData const& other) : ExtPointerData(other) {}

    template <cstl::ImageInput Input>
    explicit ExtPtr(Input& in) : ExtPointerData(in) {
        in.record(this);
    }

    /// Trusts that the file holds a `T`. Ask `getChecked` once before relying on it.
    T* get() const { return static_cast<T*>(ExtPointerData::get()); }
    T* operator->() const { return get(); }

    /// Like `get`, but null unless the file is completely loaded and its root really is a `T`.
    T* getChecked() const {
        return static_cast<T*>(
            _getChecked([](datacompile::ImageDirectory const* directory, void* root, size_t size) {
                if (directory) {
                    return directory->holds(static_cast<T*>(root));
                }
                return !datacompile::ImageType<T> && sizeof(T) <= size &&
                       reinterpret_cast<uintptr_t>(root) % alignof(T) == 0;
            }));
    }
};

IMAGE_LAYOUT(ExtPtr<>, 4);

} // namespace datamng
