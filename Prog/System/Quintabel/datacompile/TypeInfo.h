#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

#include <span>

namespace datacompile {

/// A type that is built in place by a constructor taking `Input&`. All other types are plain data.
template <class T>
concept ImageType = std::is_polymorphic_v<T> || std::is_constructible_v<std::remove_cv_t<T>, Input&>;

/// The id and the hooks of one C++ type. A hook that the type doesn't declare itself is null.
struct TypeInfo {
    rtti::TypeId typeId = 0;
    bool (*validator)(void const* object) = nullptr;
    void (*postCreator)(void* object) = nullptr;
    void (*destructor)(void* object) = nullptr;
    /// Bit n: the post-creator runs in pass n.
    uint8_t phaseMask = 0;
};

namespace detail {

// An inherited hook is a member of the base, which runs it for itself, and so fails these tests.
template <class T>
consteval TypeInfo describe() {
    TypeInfo info{rtti::typeId<T>};
    if constexpr (requires { requires std::is_same_v<decltype(&T::_Validator), bool (T::*)() const>; }) {
        info.validator = [](void const* object) { return static_cast<T const*>(object)->_Validator(); };
    }
    if constexpr (requires { requires std::is_same_v<decltype(&T::_PostCreator), void (T::*)()>; }) {
        info.postCreator = [](void* object) { static_cast<T*>(object)->_PostCreator(); };
        info.phaseMask = 1;
        if constexpr (requires { T::postCreatePhases; }) {
            info.phaseMask = T::postCreatePhases;
        }
    }
    if constexpr (requires { requires std::is_same_v<decltype(&T::_Destructor), void (T::*)()>; }) {
        info.destructor = [](void* object) { static_cast<T*>(object)->_Destructor(); };
    }
    return info;
}

} // namespace detail

template <class T>
inline constexpr TypeInfo typeInfo = detail::describe<T>();

/// A base or member that called `Input::record`, at any depth, or the outermost object itself.
struct NestedObject {
    TypeInfo const* type;
    uint32_t offset;
};

/// A registered type: what the loader needs to build, check and destroy a class block.
struct TypeRecord {
    /// Builds `count` consecutive objects.
    using Creator = void (*)(void* first, size_t count, Input& in);

    bool isLayoutKnown() const { return !nested.empty(); }

    TypeInfo const* info;
    /// The stride of the type's objects in an image.
    uint32_t size;
    uint32_t alignment;
    /// Null for plain data.
    Creator creator;
    /// Images may name the type, but hold no objects of it.
    bool isInterface;
    /// The `char` instance of a container, which stands for all instances with its id.
    bool isUntyped;

    /// Learnt from the first object ever built, in the order in which the parts were completed.
    std::span<NestedObject const> nested = {};
    /// The hooks of all the nested objects together.
    uint8_t phaseMask = 0;
    bool hasValidators = false;
    bool hasDestructors = false;

    /// For diagnostics: how many objects the latest load built, or the latest unload destroyed.
    uint32_t objectCount = 0;
};

} // namespace datacompile
