#pragma once

namespace Tizen::Base {

/// The base of whatever the untyped collections hold.
class Object {
public:
    Object() = default;
    Object(Object const&) = default;
    Object& operator=(Object const&) = default;
    virtual ~Object() = default;
};

} // namespace Tizen::Base
