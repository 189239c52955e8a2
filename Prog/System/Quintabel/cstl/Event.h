#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "thread/CriticalSection.h"

#include <functional>
#include <mutex>
#include <new>
#include <tuple>

namespace cstl {

/// For an event that one thread uses.
struct PolicyMultithreadUnsafe {
    struct Mutex {
        void lock() {}
        void unlock() {}
    };
};

/// For an event that any thread uses: a recursive mutex covers connect, disconnect and the whole of an
/// emission.
struct PolicyMultithreadCriticalSection {
    using Mutex = thread::CriticalSection;
};

/// A signal. `emit` calls the connected handlers in the order of connection and allocates nothing.
///
/// A handler may disconnect any handler, destroy its own object, connect new handlers (which run later in the
/// same emission) or emit again. Subscribers disconnect before they die. Use it through `Event0` to `Event3`.
template <class Policy, class... Args>
class Event {
public:
    Event() = default;

    ~Event() {
        while (Connection* const connection = _connections.pop_front()) {
            delete connection;
        }
    }

    /// A handler that is connected twice runs twice. False, with nothing changed, when memory has run out.
    bool connect(void (*function)(Args...)) { return _connect(std::tuple(function)); }

    template <class Object, class Class, class Method>
    bool connect(Object* object, Method Class::*method) {
        return _connect(std::tuple(method, _asReceiver<Class>(object)));
    }

    /// Removes the first connection of this handler, if there is one.
    void disconnect(void (*function)(Args...)) { _disconnect(std::tuple(function)); }

    template <class Object, class Class, class Method>
    void disconnect(Object* object, Method Class::*method) {
        _disconnect(std::tuple(method, _asReceiver<Class>(object)));
    }

    /// Each handler gets its own copy of an argument that is declared by value.
    void emit(Args const&... args) {
        std::lock_guard const lock(_mutex);
        for (Connection& connection : _connections) {
            connection.invoke(args...);
        }
    }

    uint32_t connectionCount() const {
        std::lock_guard const lock(_mutex);
        return _connections.size();
    }

private:
    struct Connection : SafeExclusiveBDList<Connection>::Item {
        virtual ~Connection() = default;
        virtual void invoke(Args const&... args) = 0;
        /// Equal for connections of the same concrete type.
        virtual void const* kind() const = 0;
    };

    /// `Handler` is a tuple of a function, or of a member function and its object.
    template <class Handler>
    struct HandlerConnection final : Connection {
        static inline char kindTag = 0;

        explicit HandlerConnection(Handler const& handler) : handler(handler) {}

        void invoke(Args const&... args) override {
            // The parts are passed by value, because the handler may delete this connection.
            std::apply([&](auto... parts) { std::invoke(parts..., args...); }, handler);
        }

        void const* kind() const override { return &kindTag; }

        Handler handler;
    };

    /// Makes a handler compare equal whichever derived class its object is named through.
    template <class Class, class Object>
    static auto _asReceiver(Object* object) {
        return static_cast<std::conditional_t<std::is_const_v<Object>, Class const, Class>*>(object);
    }

    template <class Handler>
    bool _connect(Handler const& handler) {
        Connection* const connection = new (std::nothrow) HandlerConnection<Handler>(handler);
        if (!connection) {
            return false;
        }
        std::lock_guard const lock(_mutex);
        _connections.push_back(*connection);
        return true;
    }

    template <class Handler>
    void _disconnect(Handler const& handler) {
        delete _unlink(handler);
    }

    template <class Handler>
    Connection* _unlink(Handler const& handler) {
        using Wanted = HandlerConnection<Handler>;
        std::lock_guard const lock(_mutex);
        for (Connection& connection : _connections) {
            if (connection.kind() == &Wanted::kindTag &&
                static_cast<Wanted&>(connection).handler == handler) {
                _connections.erase(connection);
                return &connection;
            }
        }
        return nullptr;
    }

    [[no_unique_address]] mutable typename Policy::Mutex _mutex;
    SafeExclusiveBDList<Connection> _connections;
};

template <class Policy = PolicyMultithreadUnsafe>
using Event0 = Event<Policy>;

template <class A, class Policy = PolicyMultithreadUnsafe>
using Event1 = Event<Policy, A>;

template <class A, class B, class Policy = PolicyMultithreadUnsafe>
using Event2 = Event<Policy, A, B>;

template <class A, class B, class C, class Policy = PolicyMultithreadUnsafe>
using Event3 = Event<Policy, A, B, C>;

} // namespace cstl
