#pragma once

#include "net/rpc/AddressableBase.h"
#include "net/rpc/StreamBoth.h"

namespace net::rpc {

/// One callable member function of one object, without its types. Declare it with RPC_METHOD.
/// Methods are members of their owner and are numbered in the order of their construction.
class Method {
public:
    Method(Method const&) = delete;
    Method& operator=(Method const&) = delete;

    AddressableBase& owner() const { return _owner; }
    char const* name() const { return _name; }
    uint32_t index() const { return _index; }

    /// The CRC-32 of the name.
    uint32_t hash() const { return _hash; }

    /// Whether an argument is an address, so that calls must stay inside this process.
    bool isLocal() const { return _thunks.isLocal; }

    /// Reads the arguments and runs the member function. False, with nothing run, when they are malformed.
    bool invoke(StreamBoth& arguments) const { return _thunks.invoke(_owner, arguments); }

    /// Gives back the references that a call which will never run has taken with it.
    void discard(StreamBoth& arguments) const { _thunks.discard(arguments); }

    /// For composing a call by hand: begin, write the arguments, end. A stream that has overflowed is dropped
    /// with an error in the log; a call to a detached object is dropped silently.
    void beginCall(StreamBoth& stream);
    void endCall(StreamBoth& stream);

protected:
    /// Not virtual functions, because queued calls are discarded while this object is being destroyed.
    struct Thunks {
        bool (*invoke)(AddressableBase& owner, StreamBoth& arguments);
        void (*discard)(StreamBoth& arguments);
        bool isLocal;
    };

    /// `name` must outlive the method.
    Method(AddressableBase& owner, char const* name, Thunks const& thunks);

    /// Detaches the owner, which can take no more calls once its members begin to go.
    ~Method() { _owner.detach(); }

    /// Whether the finished call may be handed to `group`; logs why not.
    bool _isDeliverable(Group const& group, StreamBoth const& stream) const;

private:
    friend class AddressableBase;

    AddressableBase& _owner;
    Thunks const& _thunks;
    Method* _previous;
    char const* _name;
    uint32_t _index;
    uint32_t _hash;
};

} // namespace net::rpc
