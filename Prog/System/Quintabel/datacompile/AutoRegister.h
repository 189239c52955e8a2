#pragma once

#include "datacompile/ClassesTable.h"
#include "datacompile/Input.h"

#include <new>

namespace datacompile {

/// The registry record of `T`. `DATACOMPILE_REGISTER` puts it into the table.
template <class T>
class AutoRegister {
    static constexpr bool isUntyped = rtti::typeName<T>().find("<char>") != std::string_view::npos;
    /// Also true of a class that only exists at run time.
    static constexpr bool isInterface =
        std::is_abstract_v<T> || !(ImageType<T> || std::is_trivially_destructible_v<T>);

    static void _Creator(void* first, size_t count, Input& in) {
        for (T* object = static_cast<T*>(first); count > 0; --count, ++object) {
            ::new (static_cast<void*>(object)) T(in);
        }
    }

    static consteval TypeRecord::Creator _creatorOrNull() {
        if constexpr (ImageType<T> && !isInterface) {
            return _Creator;
        }
        return nullptr;
    }

public:
    static inline constinit TypeRecord record = {&typeInfo<T>,     sizeof(T),   alignof(T),
                                                 _creatorOrNull(), isInterface, isUntyped};

    static inline bool const registrator = ClassesTable::registerType(record);
};

} // namespace datacompile

/// Lets images hold objects of a type, which may be plain data. A type that only occurs as a base or member
/// needs no registration. Write it at namespace scope; more than once does no harm.
#define DATACOMPILE_REGISTER(...) DATACOMPILE_REGISTER_AT(__COUNTER__, __VA_ARGS__)
#define DATACOMPILE_REGISTER_AT(number, ...) DATACOMPILE_REGISTER_NAMED(number, __VA_ARGS__)
#define DATACOMPILE_REGISTER_NAMED(number, ...)                                                              \
    [[maybe_unused]] static bool const& datacompileRegistration##number =                                    \
        ::datacompile::AutoRegister<__VA_ARGS__>::registrator
