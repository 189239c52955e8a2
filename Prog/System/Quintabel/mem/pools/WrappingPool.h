#pragma once

#include "mem/Pool.h"

namespace mem::pools {

/// Base of the pools that take their memory from another pool, which they keep alive.
class WrappingPool : public Pool {
public:
    ~WrappingPool() override;

    char const* className() const final { return _className; }
    WrappingPool* asWrapping() final { return this; }
    PoolPtr const& host() const { return _host; }

protected:
    /// `className` is a literal.
    WrappingPool(PoolPtr const& host, char const* className, char const* name);

private:
    PoolPtr _host;
    char const* _className;
};

/// The next pool of a chain of wrappers; null at its end.
Pool* hostOf(Pool& pool);

/// The pool at the end of a chain of wrappers.
Pool& innermost(Pool& pool);

} // namespace mem::pools
