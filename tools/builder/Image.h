#pragma once

#include "cstl/BidirectionalList.h"
#include "cstl/BitSet.h"
#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/Pointer.h"
#include "cstl/RefPtr.h"
#include "cstl/StringDC.h"
#include "datacompile/AutoRegister.h"
#include "datacompile/ExportArray.h"
#include "datamng/ExtPtr.h"
#include "str/Prop.h"
#include "tools/builder/ImageArena.h"

#include <ranges>

namespace builder {

/// A data image under construction, made of the engine's own structs.
///
///     builder::Image image;
///     auto& clip = image.add<anim::Clip>();      // the first object is the root
///     clip.duration = 2.5f;                      // plain fields are assigned
///     image.setText(clip.name, "walk");          // whatever leads elsewhere goes through the image
///     image.setArray(clip.times, {0.0f, 2.5f});
///     image.link(clip.next, image.add<anim::Clip>());
///     image.linkFile(clip.texture, "Textures/skin.tex");
///     builder::writeFile(path, builder::dataFile("clips/walk", image));
///
/// Objects start out as if loaded from zeros, stay where they are, and can be read through their links,
/// `Prop`s and `ExtPtr`s aside. Their destructors never run. A mistake ends the program with a message.
class Image {
public:
    template <class T>
    T& add() {
        return addArray<T>(1).front();
    }

    /// Only plain data can ask for more than its own alignment.
    template <class T>
    std::span<T> addArray(size_t count, size_t alignment = alignof(T)) {
        static_assert(!std::is_abstract_v<T>);
        if (count == 0) {
            return {};
        }
        if constexpr (datacompile::ImageType<T>) {
            if (alignment > alignof(T)) {
                fail("objects cannot be aligned beyond their type");
            }
            auto& type = datacompile::AutoRegister<T>::record;
            return {static_cast<T*>(_arena.allocateObjects(type, count, std::is_polymorphic_v<T>)), count};
        } else {
            static_assert(std::is_trivially_destructible_v<T>,
                          "plain data, or else a constructor that takes an Input");
            return {static_cast<T*>(_arena.allocatePlain(count * sizeof(T), std::max(alignment, alignof(T)))),
                    count};
        }
    }

    /// A copy of values that hold no pointers.
    template <std::ranges::sized_range Values>
    auto addCopy(Values const& values, size_t alignment = 1) {
        auto const copy = addArray<std::ranges::range_value_t<Values>>(std::ranges::size(values), alignment);
        std::ranges::copy(values, copy.begin());
        return copy;
    }

    /// A terminated copy.
    char* addString(std::string_view text) { return _addText(std::span(text)); }

    /// Pointers, to something in this image.
    template <class T>
    void link(T*& slot, std::type_identity_t<T>* target) {
        _arena.markPointer(&slot, target);
        slot = target;
    }

    template <class T>
    void link(cstl::Pointer<T>& slot, std::type_identity_t<T>* target) {
        link(slot._target, target);
    }

    /// Also counts the reference in the target.
    template <class T>
    void link(cstl::RefPtr<T>& slot, std::type_identity_t<T>* target) {
        link(slot._object, target);
        if (target) {
            target->addRef();
        }
    }

    template <class Slot, class Target>
    requires std::is_class_v<Target>
    void link(Slot& slot, Target& target) { link(slot, &target); }

    /// Makes an array designate elements that are in the image already.
    template <class T>
    void linkArray(cstl::ArrayDynamicBase<T>& array, std::type_identity_t<std::span<T>> elements) {
        link(array._data, elements.empty() ? nullptr : elements.data());
        array._count = static_cast<uint32_t>(elements.size());
    }

    template <class T>
    void linkArray(datacompile::ExportArray<T>& array, std::type_identity_t<std::span<T>> elements) {
        linkArray(static_cast<cstl::ArrayDynamicBase<T>&>(array), elements);
        array._capacity = array.size();
    }

    /// For an array that is a bare pointer; its count is the caller's to set.
    template <class T>
    void linkArray(T*& array, std::type_identity_t<std::span<T>> elements) {
        link(array, elements.empty() ? nullptr : elements.data());
    }

    /// The element type of an array field.
    template <class Array>
    using ElementOf = std::remove_cvref_t<decltype(std::declval<Array&>()[0])>;

    /// Gives an array field new elements, for the caller to fill in.
    template <class Array>
    std::span<ElementOf<Array>> makeArray(Array& array, size_t count, size_t alignment = 1) {
        auto const elements = addArray<ElementOf<Array>>(count, alignment);
        linkArray(array, elements);
        return elements;
    }

    /// Gives an array field a copy of values that hold no pointers.
    template <class Array, std::ranges::sized_range Values = std::initializer_list<ElementOf<Array>>>
    void setArray(Array& array, Values const& values, size_t alignment = 1) {
        std::ranges::copy(values, makeArray(array, std::ranges::size(values), alignment).begin());
    }

    void setText(char const*& slot, std::string_view text) { link(slot, addString(text)); }
    void setText(char*& slot, std::string_view text) { link(slot, addString(text)); }
    void setText(str::Prop& prop, std::string_view text);

    template <class C>
    void setText(cstl::StringDC<C>& string, cstl::StringView<C> text) {
        link(string._data, _addText(std::span(text)));
        string._capacity = cstl::StringDC<C>::notOwned;
    }

    /// Gives a set its bits, all clear, for the caller to set.
    cstl::BitSet& makeBits(cstl::BitSet& bits, uint32_t bitCount);

    /// Links an object of this image in at the end of a list.
    template <class T, class Owner>
    void append(cstl::ExclusiveBidirectionalList<T, Owner>& list, std::type_identity_t<T>& item) {
        T* const before = list._last;
        link(list._links(item)._previous, before);
        link(before ? list._links(*before)._next : list._first, &item);
        link(list._last, &item);
        ++list._count;
    }

    /// Adds a node at the end of a list, and gives its value for the caller to fill in.
    template <class T>
    T& append(cstl::BidirectionalList<T>& list) {
        auto& node = add<cstl::BidirectionalListStoreItem<T>>();
        link(node.previous, list._last);
        link(list._last ? list._last->next : list._first, &node);
        link(list._last, &node);
        ++list._count;
        return node.value;
    }

    /// A reference to another file. An image that has any can only be a section of a data-manager file.
    void linkFile(datamng::ExtPointerData& slot, std::string_view fileName) {
        _arena.markFileReference(&slot, fileName);
    }

    /// What a reference to this image designates, when that is not the first object added.
    template <class T>
    void setRoot(T const& root) {
        _root = &root;
    }

    /// The image for a file in which it will start at `position`, a multiple of 4.
    ImageBytes write(uint32_t position = 0) const { return _arena.write(_root, position); }

    /// Appends the root's offset and the image, as `datacompile::ext::sbf2::loadInPlace` reads them from a
    /// chunk file. Gives the alignment that the start of `file` needs in memory.
    uint32_t appendInPlace(Bytes& file) const;

private:
    template <class C>
    C* _addText(std::span<C const> text) {
        C* const copy = addArray<C>(text.size() + 1).data();
        std::ranges::copy(text, copy);
        return copy;
    }

    ImageArena _arena;
    void const* _root = nullptr;
};

} // namespace builder
