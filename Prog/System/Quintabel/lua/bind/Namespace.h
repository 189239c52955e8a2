#pragma once

#include "lua/bind/Class.h"

namespace lua::bind {

/// Describes a Lua namespace, one member a line. docs/lua-api.md has the rules and examples.
///
///     Namespace(state, "gm_time")
///         .beginClass<gm_time::Timer>("Timer")
///         .singleton("instance")
///         .method<&gm_time::Timer::getTime>("getTime");
///
/// A class ends with its statement; for several, give the namespace a name and write one statement for each.
class Namespace : public NamespaceScope {
public:
    using NamespaceScope::NamespaceScope;

    /// The globals table.
    explicit Namespace(lua_State* state) : NamespaceScope(state, "") {}

    template <auto Function, Options options = NoOptions>
    Namespace& function(std::string_view name) {
        addFunction(name, detail::functionThunk<Function, options>());
        return *this;
    }

    template <Options options = NoOptions, class Lambda>
    Namespace& function(std::string_view name, Lambda) {
        return function<&detail::LambdaFunction<Lambda>::call, options>(name);
    }

    template <Number Value>
    Namespace& constant(std::string_view name, Value value) {
        addConstant(name, static_cast<float>(value));
        return *this;
    }

    /// A native global that scripts read and write. A pointer takes nil.
    template <auto* Variable>
    Namespace& variable(std::string_view name) {
        addProperty(name, detail::functionThunk<&_read<Variable>>(),
                    detail::functionThunk<&_write<Variable>, NilAllowed>());
        return *this;
    }

    /// A class without objects, which only groups functions, may name any type as `T`, also an incomplete
    /// one.
    template <class T>
    Class<T> beginClass(std::string_view name) {
        return Class<T>(*this, name);
    }

    /// A class table with nothing in it, not even `__index`.
    template <class T>
    Namespace& emptyClass(std::string_view name) {
        ClassScope const scope(*this, name, classOf<T>(), false);
        return *this;
    }

private:
    template <auto* Variable>
    static auto _read() {
        return *Variable;
    }

    template <auto* Variable>
    static void _write(std::remove_reference_t<decltype(*Variable)> value) {
        *Variable = value;
    }
};

} // namespace lua::bind
