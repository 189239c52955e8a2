#pragma once

#include "cstl/Singleton.h"
#include "lua/bind/Scope.h"
#include "lua/bind/Thunk.h"

namespace lua::wrap {
class MessengerSlot;

namespace detail {
void addMessengerField(bind::ClassScope& scope, std::string_view method, lua_CFunction getter,
                       lua_CFunction setter);
}
} // namespace lua::wrap

namespace lua::bind {

/// Describes the Lua class of `T`, one member a line. docs/lua-api.md has the rules and examples.
///
/// Wherever a function is named as a template argument, a lambda without captures may be passed instead.
template <class T>
class Class : public ClassScope {
public:
    Class(NamespaceScope const& parent, std::string_view name) : ClassScope(parent, name, classOf<T>()) {}

    /// Lets this class's handles stand for a `Base`. It does not bring in the base's members.
    template <class Base>
    Class& base() {
        declareBase<T, Base>();
        return *this;
    }

    /// `new_local` and `new` over `T(Args...)`, with `delete` and `__gc`.
    template <class... Args>
    Class& constructor() {
        return _addConstructors<NoOptions, Args...>();
    }

    template <Options options, class... Args>
    Class& constructor() {
        return _addConstructors<options, Args...>();
    }

    /// `delete` and `__gc` alone, for a class whose objects come from factories or as value results.
    Class& destructible() {
        addDestructors();
        return *this;
    }

    /// A member function, or a function whose first parameter is self.
    template <auto Function, Options options = NoOptions>
    Class& method(std::string_view name) {
        addFunction(name, detail::methodThunk<T, Function, options>());
        return *this;
    }

    template <Options options = NoOptions, class Lambda>
    Class& method(std::string_view name, Lambda) {
        return method<&detail::LambdaFunction<Lambda>::call, options>(name);
    }

    /// A function of the class table that has no self.
    template <auto Function, Options options = NoOptions>
    Class& function(std::string_view name) {
        addFunction(name, detail::functionThunk<Function, options>());
        return *this;
    }

    template <Options options = NoOptions, class Lambda>
    Class& function(std::string_view name, Lambda) {
        return function<&detail::LambdaFunction<Lambda>::call, options>(name);
    }

    /// The accessor of the one instance of `T`.
    Class& singleton(std::string_view name) requires std::derived_from<T, cstl::Singleton<T>> {
        return function<&cstl::Singleton<T>::instance>(name);
    }

    /// A function that frees the object of its last argument, unless native code owns that.
    Class& destroyFunction(std::string_view name) { return function<&_destroy>(name); }

    /// A data member that scripts read and write. A pointer takes nil.
    template <auto Member>
    Class& field(std::string_view name) {
        using Field = std::remove_reference_t<decltype(std::declval<T&>().*Member)>;
        static_assert(!std::same_as<Field, char const*>, "the member would outlive the script's string");
        return property<&_read<Member>, &_write<Member, Field>, NilAllowed>(name);
    }

    template <auto Member>
    Class& readOnlyField(std::string_view name) {
        return property<&_read<Member>>(name);
    }

    /// A field made of two methods; read-only without the second.
    template <auto Getter, auto Setter = nullptr, Options options = NoOptions>
    Class& property(std::string_view name) {
        if constexpr (std::is_null_pointer_v<decltype(Setter)>) {
            addProperty(name, detail::methodThunk<T, Getter, options>(), nullptr);
        } else {
            addProperty(name, detail::methodThunk<T, Getter, options>(),
                        detail::methodThunk<T, Setter, Options(options & NilAllowed)>());
        }
        return *this;
    }

    /// The field through which scripts override `method`; see "lua/wrap/MessengerSlot.h".
    template <auto Slot>
    Class& messenger(std::string_view method) {
        using SlotType = std::remove_reference_t<decltype(std::declval<T&>().*Slot)>;
        wrap::detail::addMessengerField(
            *this, method, detail::methodThunk<T, &SlotType::template get<T, Slot>>(),
            detail::methodThunk<T, &SlotType::template set<T, Slot>, NilAllowed>());
        return *this;
    }

    template <Number Value>
    Class& constant(std::string_view name, Value value) {
        addConstant(name, static_cast<float>(value));
        return *this;
    }

    /// Adds the members that several classes share, which `describe(Class&)` lists.
    template <class Describe>
    Class& with(Describe describe) {
        describe(*this);
        return *this;
    }

private:
    template <bool owned, class... Args>
    struct Constructor {
        static Pushed call(Args... args, lua_State* state) {
            pushEmptyHandle(state, classOf<T>());
            adopt(state, createInLuaHeap<T>(std::forward<Args>(args)...),
                  &detail::destroyAndReport<T, &destroyInLuaHeap<T>>, owned);
            return {1};
        }
    };

    template <Options options, class... Args>
    Class& _addConstructors() {
        function<&Constructor<true, Args...>::call, options>("new_local");
        function<&Constructor<false, Args...>::call, options>("new");
        return destructible();
    }

    static void _destroy(HandleOf<T> handle) { handle.destroy(); }

    template <auto Member>
    static auto& _read(T& self) {
        return self.*Member;
    }

    template <auto Member, class Field>
    static void _write(T& self, Field value) {
        self.*Member = std::move(value);
    }
};

} // namespace lua::bind
