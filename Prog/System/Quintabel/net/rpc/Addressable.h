#pragma once

#include "net/rpc/BoundMethod.h"
#include "net/rpc/RawPointer.h"

/// Makes a member function, declared further up in an Addressable class, callable as `rpc_<function>(...)`.
/// The order of these lines numbers the methods, so peers must agree on it.
#define RPC_METHOD(function)                                                                                 \
    ::net::rpc::BoundMethod<RpcOwner, &RpcOwner::function> rpc_##function {                                  \
        *this, #function                                                                                     \
    }

namespace net::rpc {

/// The public base of a class T whose methods can be called through a group.
///
///     class Chat : public net::rpc::Addressable<Chat> {
///     public:
///         void onLine(uint32_t player, char const* text);
///         RPC_METHOD(onLine);
///     };
///
///     chat.attach(&group);
///     chat.rpc_onLine(7, "hello"); // the group queues, runs or sends the call
///
/// "net/rpc/Argument.h" has the parameter types. A method returns nothing.
template <class T>
class Addressable : public AddressableBase {
public:
    using RpcOwner = T;

    virtual ~Addressable() = default;
};

} // namespace net::rpc
