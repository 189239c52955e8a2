#pragma once

#include <cstdint>
#include <utility>

struct lua_State;

namespace lua {

/// Holds one Lua value from native code, by a reference in the registry. A copy takes a reference of its own.
///
/// A reference that outlives its state counts as empty from then on: it is never pushed or released in a
/// later state. UI thread only, unless it is empty.
class RegistryRef {
public:
    constexpr RegistryRef() = default;
    RegistryRef(RegistryRef const& other);
    RegistryRef(RegistryRef&& other) noexcept
        : _ref(std::exchange(other._ref, none)), _serial(other._serial) {}
    ~RegistryRef() { release(); }

    RegistryRef& operator=(RegistryRef other) noexcept {
        std::swap(_ref, other._ref);
        std::swap(_serial, other._serial);
        return *this;
    }

    /// Refers to the value on top of the stack, and pops it. nil leaves the reference empty.
    void setFromTop(lua_State* state);

    /// Pushes nil when empty.
    void push(lua_State* state) const;

    void release();
    bool isSet() const;

private:
    static constexpr int none = -2;

    int _ref = none;
    uint32_t _serial = 0; ///< of the state that `_ref` belongs to
};

namespace system {
using Ref = RegistryRef;
}

} // namespace lua
