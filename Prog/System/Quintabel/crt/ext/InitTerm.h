#pragma once

#include "cstl/Singleton.h"

#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

/// Ordered start-up lists:
///
///     steps.add("callback executor", SingletonInit<CallbackExecutor>(16384));
///     steps.add("line renderer", ComponentInit<LineRenderer>());
///     steps.add("Lua host", FunctionsInit(lua::system::init, lua::system::term, "/scripts", heapBytes));
namespace crt::ext {

/// One step. A failed `init` leaves nothing behind; `term` is called only after one that succeeded.
class InitTermBase {
public:
    virtual ~InitTermBase() = default;
    virtual bool init() = 0;
    virtual void term() = 0;
};

/// A step made of two callables; the functions below make the usual kinds.
template <class Init, class Term>
class CallableStep final : public InitTermBase {
public:
    CallableStep(Init init, Term term) : _init(std::move(init)), _term(std::move(term)) {}

    bool init() override { return _init(); }
    void term() override { _term(); }

private:
    Init _init;
    Term _term;
};

template <class Init, class Term>
std::unique_ptr<InitTermBase> makeStep(Init init, Term term) {
    return std::make_unique<CallableStep<Init, Term>>(std::move(init), std::move(term));
}

/// Creates `cstl::Singleton<T>` from the arguments, unless it exists, and destroys it.
template <class T, class... Arguments>
std::unique_ptr<InitTermBase> SingletonInit(Arguments... arguments) {
    return makeStep([=] { return cstl::Singleton<T>::createInstance(arguments...) != nullptr; },
                    [] { cstl::Singleton<T>::destroyInstance(); });
}

/// Takes and releases one use of the component `T`.
template <class T, class... Arguments>
std::unique_ptr<InitTermBase> ComponentInit(Arguments... arguments) {
    return makeStep([=] { return T::componentInit(arguments...) != nullptr; }, [] { T::componentTerm(); });
}

/// Calls `init` with the arguments; one that returns nothing can't fail. `term` may be null.
template <class Init, class... Arguments>
std::unique_ptr<InitTermBase> FunctionsInit(Init init, void (*term)() = nullptr, Arguments... arguments) {
    auto const start = [=]() -> bool {
        if constexpr (std::is_void_v<decltype(init(arguments...))>) {
            init(arguments...);
            return true;
        } else {
            return init(arguments...);
        }
    };
    auto const stop = [term] {
        if (term) {
            term();
        }
    };
    return makeStep(start, stop);
}

/// Starts its steps in order and stops them in reverse, logging each at the Info level. For one thread.
class InitTermController {
public:
    /// The name, which must outlive the list, is for the log.
    void add(char const* name, std::unique_ptr<InitTermBase> step);

    /// Starts the steps that haven't started yet, and stops at the first that fails.
    bool init();

    /// Stops the steps that have started, last one first.
    void term();

    /// Stops the steps and forgets them.
    void clear();

private:
    struct Entry {
        char const* name;
        std::unique_ptr<InitTermBase> step;
    };

    std::vector<Entry> _entries;
    size_t _startedCount = 0;
};

} // namespace crt::ext
