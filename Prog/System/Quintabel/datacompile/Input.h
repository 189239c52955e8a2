#pragma once

#include "cstl/Unaligned.h"
#include "datacompile/ImageDirectory.h"
#include "datacompile/ImageFormat.h"

#include <algorithm>

namespace datacompile {

/// Vouches for the references to other files that the data manager has put into an image.
class IExternalReferences {
public:
    /// Hands the reference in `slot` over to the object that is being built there. False when there is none.
    virtual bool claim(void const* slot) = 0;

protected:
    ~IExternalReferences() = default;
};

/// What an object is built from when its image is loaded. The object is constructed over its stored bytes:
///
///     struct Clip : Resource {
///         explicit Clip(datacompile::Input& in) : Resource(in), keys(in), playCount(0) {
///             in.relocateString(name);
///             in.relocate(next);
///             in.record(this);
///         }
///
///         bool _Validator() const { return firstKey < keys.size(); }
///
///         char const* name;
///         Clip* next;
///         cstl::ArrayRuntime<Key> keys;
///         uint32_t firstKey;
///         uint32_t playCount;
///     };
///     IMAGE_LAYOUT(Clip, 28, (name, 4), (next, 8), (keys, 12));
///     DATACOMPILE_REGISTER(Clip); // in the .cpp; see AutoRegister.h
///
/// The constructor passes `in` to every base and member that takes it, relocates every pointer, resets the
/// run-time fields and ends with `record`. Stored fields have no default member initialisers. It doesn't
/// follow pointers, whose targets may not be built yet. The C++ destructor never runs. Instead a type may
/// have these public hooks:
///
/// - `bool _Validator() const` checks indices and the like, once all objects are built and all pointers have
///   been found to designate what their types say. A pointer may still be null, and other objects may not be
///   validated yet.
/// - `void _PostCreator()` runs once the whole image has been accepted, after those of the object's own
///   parts. That is in pass 0, unless `static constexpr uint8_t postCreatePhases` is a mask of other passes.
/// - `void _Destructor()` releases what this class itself acquired; its bases and members follow by
///   themselves. It also runs when the image is refused, without the post-creator and with pointers that must
///   not be followed.
///
/// Whatever is wrong with the stored bytes makes the load fail as a whole.
class Input {
public:
    /// `references` may be null.
    explicit Input(ImageDirectory const& directory, IExternalReferences* references = nullptr)
        : _directory(directory), _references(references) {}

    Input(Input const&) = delete;
    Input& operator=(Input const&) = delete;

    /// Turns a stored pointer into an address, or null.
    template <class T>
    void relocate(T*& field) {
        field = target<T>(&field);
    }

    /// The same for the first of `count` elements. A refused array is left null, with a count of 0.
    template <class T, class Count>
    void relocateArray(T*& field, Count&& count) {
        T* const first = static_cast<T*>(_decode(&field));
        if (count != 0 && _accept(first, static_cast<uint64_t>(count))) [[likely]] {
            field = first;
            return;
        }
        field = nullptr;
        if constexpr (std::is_assignable_v<Count, int>) {
            count = 0;
        }
    }

    /// The same for a terminated text, or null.
    template <class C>
    void relocateString(C*& field) {
        field = static_cast<C*>(_stringTarget(&field, sizeof(C)));
    }

    /// What the stored pointer in `slot` designates. The slot is left as it is.
    template <class T>
    T* target(void const* slot) {
        T* const object = static_cast<T*>(_decode(slot));
        if constexpr (std::is_void_v<T>) {
            return object && _accept(static_cast<char const*>(object), 1) ? object : nullptr;
        } else {
            return object && _accept(object, 1) ? object : nullptr;
        }
    }

    char const* stringTarget(void const* slot) { return static_cast<char const*>(_stringTarget(slot, 1)); }

    /// Notes that a `T` lies here, so that its hooks run and pointers to it are accepted. Every object of a
    /// class must record the same parts.
    template <class T>
    void record(T const* object) {
        if (_survey) [[unlikely]] {
            _noteNested(typeInfo<T>, object);
        }
    }

    /// Refuses the image unless `condition` holds. `problem` is a literal for the log.
    bool require(bool condition, char const* problem) {
        if (!condition) [[unlikely]] {
            _fail(problem);
        }
        return condition;
    }

    /// Has `container->isValidIn(directory)` checked once all objects are built. The instances of a container
    /// share one type id, so those that are objects in their own right are built without knowing their
    /// element type. `cost` is the number of elements that each check has to look at.
    template <class T>
    void checkLater(T const* container, size_t count = 1, size_t cost = 1) {
        _checkedElements += uint64_t{count} * cost;
        if (!require(_checkedElements <= maxCheckedElements, "too many elements are shared")) {
            return;
        }
        auto const areValid = [](ImageDirectory const& directory, void const* first, size_t size) {
            auto const isValid = [&](T const& item) { return item.isValidIn(directory); };
            return std::ranges::all_of(std::span(static_cast<T const*>(first), size), isValid);
        };
        _pendingChecks.push_back({container, count, areValid, true});
    }

    bool claimExternalReference(void const* slot) {
        return require(_references && _references->claim(slot), "unresolved reference to another file");
    }

    // The rest is for the loader and for tools.

    /// Constructs the objects of a block.
    void build(ClassBlock const& block);

    /// Makes the checks that had to wait until everything was built.
    void finishChecks();

    /// The first thing that was wrong, or null; and the class being built at the time, or 0.
    char const* problem() const { return _problem; }
    rtti::TypeId problemClass() const { return _problemClass; }

private:
    struct Survey;

    struct PendingCheck {
        void const* first;
        size_t count;
        bool (*isMet)(ImageDirectory const& directory, void const* first, size_t count);
        /// Such a check runs only after all the others have passed.
        bool followsPointers;
    };

    static constexpr size_t likelyBlockCount = 61;
    /// Far more than images have. But any number of arrays may designate the same elements.
    static constexpr uint64_t maxCheckedElements = 1 << 25;
    static constexpr char const* badPointer = "a pointer designates no object of its type";

    static void* _decode(void const* slot) {
        auto const stored = cstl::loadUnaligned<uint32_t>(slot);
        auto const distance = static_cast<uintptr_t>(intptr_t{format::pointerDistance(stored)});
        return stored != 0 ? reinterpret_cast<void*>(reinterpret_cast<uintptr_t>(slot) + distance) : nullptr;
    }

    template <class T>
    bool _accept(T* first, uint64_t count) {
        // Pointers to one type mostly lead into one block.
        constexpr size_t slot = typeIdOfName(rtti::typeName<T>()) % likelyBlockCount;
        ClassBlock const*& likely = _likelyBlocks[slot];
        if (!_isIn(likely, first, count) && !_acceptElsewhere(first, count, likely)) [[unlikely]] {
            return false;
        }
        if constexpr (requires { first->isValidIn(_directory); }) {
            checkLater(first, static_cast<size_t>(count));
        }
        return true;
    }

    template <class T>
    [[gnu::noinline]] bool _acceptElsewhere(T* first, uint64_t count, ClassBlock const*& block) {
        block = _directory.blockAt(first);
        if (_isIn(block, first, count)) {
            return true;
        }
        // Until an object of the target's class has been built, nothing shows what it consists of.
        bool const isUndecided = ImageType<T> && block && block->type && !block->type->isLayoutKnown();
        if (!require(isUndecided && count <= block->size, badPointer)) {
            return false;
        }
        auto const isHeld = [](ImageDirectory const& directory, void const* address, size_t size) {
            return directory.holds(static_cast<T const*>(address), size);
        };
        _pendingChecks.push_back({first, static_cast<size_t>(count), isHeld, false});
        return true;
    }

    template <class T>
    static bool _isIn(ClassBlock const* block, T* first, uint64_t count) {
        return block && block->contains(first) && count <= block->size &&
               ImageDirectory::holdsIn(*block, first, static_cast<size_t>(count));
    }

    void* _stringTarget(void const* slot, size_t unitSize);
    void _buildFirstOfType(ClassBlock const& block);
    void _noteNested(TypeInfo const& type, void const* object);
    [[gnu::cold]] void _fail(char const* problem);

    ImageDirectory const& _directory;
    IExternalReferences* _references;
    /// Where the latest pointer led, by a hash of its type.
    ClassBlock const* _likelyBlocks[likelyBlockCount] = {};
    /// Set while the first object of a type is being built.
    Survey* _survey = nullptr;
    std::vector<PendingCheck> _pendingChecks;
    uint64_t _checkedElements = 0;
    rtti::TypeId _currentClass = 0;
    char const* _problem = nullptr;
    rtti::TypeId _problemClass = 0;
};

} // namespace datacompile
