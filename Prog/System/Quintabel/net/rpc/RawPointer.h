#pragma once

namespace net::rpc {

/// An address as the argument of a call. The poster sees to it that the object lives until the call has run.
/// A method that takes one can only be called inside this process.
template <class T>
class RawPointer {
public:
    RawPointer(T* object = nullptr) : _object(object) {}

    T* get() const { return _object; }
    T* operator->() const { return _object; }
    operator T*() const { return _object; }

private:
    T* _object;
};

} // namespace net::rpc
