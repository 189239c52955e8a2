#pragma once

namespace lua::bind {

/// How a bound function departs from the usual rules. Combine with `|`.
enum Options : unsigned {
    NoOptions = 0,
    /// Pointer and text parameters take nil, as null. References and values never do.
    NilAllowed = 1,
    /// A result that is returned by reference reaches the script as a copy that Lua owns.
    ReturnsCopy = 2,
    /// The result lies outside self's own bytes, and its handle dies with self all the same.
    DiesWithSelf = 4,
    /// The result's handle keeps self from being collected.
    KeepsSelfAlive = 8,
};

constexpr Options operator|(Options left, Options right) {
    return static_cast<Options>(static_cast<unsigned>(left) | static_cast<unsigned>(right));
}

} // namespace lua::bind
