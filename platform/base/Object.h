#pragma once

namespace Tizen::Base {

/// The base of whatever the untyped collections hold.
class Object {
public:
    Object() = default;
    Object(Object const&) = default;
    Object& operator=(Object const&) = default;
    virtual ~Object() = default;

    /// Identity, unless a class has a value to compare.
    virtual bool Equals(Object const& other) const { return this == &other; }
    /// Equal objects have equal hash codes.
    virtual int GetHashCode() const { return 0; }
};

} // namespace Tizen::Base
