#pragma once

#include "lua/bind/Options.h"
#include "lua/bind/Push.h"

#include <utility>

// Turns a native function into a lua_CFunction. Everything that does not depend on the signature is out of
// line, so that each bound function costs little code and little compile time.
namespace lua::bind::detail {

template <class R, class... P>
struct Signature {};

// Only their result types are used. A member function takes its object as a `Self`.
template <class Self, class R, class... P>
Signature<R, P...> signatureOf(R (*)(P...));
template <class Self, class R, class C, class... P>
Signature<R, Self&, P...> signatureOf(R (C::*)(P...));
template <class Self, class R, class C, class... P>
Signature<R, Self&, P...> signatureOf(R (C::*)(P...) const);

template <class Function, class... Values>
decltype(auto) callFunction(Function* function, Values&&... values) {
    return function(std::forward<Values>(values)...);
}

template <class Function, class C, class Self, class... Values>
decltype(auto) callFunction(Function C::*function, Self& self, Values&&... values) {
    return (self.*function)(std::forward<Values>(values)...);
}

/// Gives a lambda without captures a function whose address can be a template argument.
template <class Lambda, class Pointer = decltype(+Lambda())>
struct LambdaFunction;

template <class Lambda, class R, class... P>
struct LambdaFunction<Lambda, R (*)(P...)> {
    static R call(P... values) { return Lambda()(std::forward<P>(values)...); }
};

/// Pushes nothing for a parameter that is only an input.
template <class Held>
int pushOutput(lua_State* state, Held const& parameter) {
    if constexpr (requires { parameter.output(); }) {
        return push(state, parameter.output());
    } else {
        return 0;
    }
}

/// What a call that was not carried out answers.
template <class R>
int pushRefusal(lua_State* state) {
    if constexpr (std::is_void_v<R>) {
        return 0;
    } else if constexpr (std::same_as<std::remove_cvref_t<R>, bool>) {
        return push(state, false);
    } else {
        return push(state, nullptr);
    }
}

/// Applies DiesWithSelf and KeepsSelfAlive to the result on top of the stack.
void tieResultToSelf(lua_State* state, Options options);

template <auto Function, Options options, class R, class... Held>
int callAndPush(Arguments& arguments, Held&&... parameters) {
    lua_State* const state = arguments.state();
    if (arguments.isRefused()) {
        return pushRefusal<R>(state);
    }
    int results = 0;
    if constexpr (std::is_void_v<R>) {
        callFunction(Function, parameters.get()...);
    } else if constexpr ((options & ReturnsCopy) != 0) {
        results = push(state, std::remove_cvref_t<R>(callFunction(Function, parameters.get()...)));
    } else {
        results = push(state, callFunction(Function, parameters.get()...));
    }
    if constexpr ((options & (DiesWithSelf | KeepsSelfAlive)) != 0) {
        tieResultToSelf(state, options);
    }
    ((results += pushOutput(state, parameters)), ...);
    return results;
}

template <auto Function, bool isMethod, Options options, class Sig, class Indexes>
struct Thunk;

template <auto Function, bool isMethod, Options options, class R, class... P, size_t... I>
struct Thunk<Function, isMethod, options, Signature<R, P...>, std::index_sequence<I...>> {
    static int call(lua_State* state) {
        constexpr int count = (int{!std::same_as<P, lua_State*>} + ... + 0) - isMethod;
        Arguments arguments(state, count, isMethod, options & NilAllowed);
        return callAndPush<Function, options, R>(arguments, Parameter<P>(arguments, int{I} - isMethod)...);
    }
};

template <auto Function, bool isMethod, Options options, class R, class... P>
constexpr lua_CFunction makeThunk(Signature<R, P...>) {
    return &Thunk<Function, isMethod, options, Signature<R, P...>, std::index_sequence_for<P...>>::call;
}

/// `Function` with all its parameters taken from the top of the stack.
template <auto Function, Options options = NoOptions>
constexpr lua_CFunction functionThunk() {
    return makeThunk<Function, false, options>(decltype(signatureOf<void>(Function))());
}

/// A member function of `Self`, or a function whose first parameter is self.
template <class Self, auto Function, Options options = NoOptions>
constexpr lua_CFunction methodThunk() {
    return makeThunk<Function, true, options>(decltype(signatureOf<Self>(Function))());
}

} // namespace lua::bind::detail
