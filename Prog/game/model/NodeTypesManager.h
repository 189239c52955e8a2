#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "cstl/TypeId.h"

namespace model {

class BaseNode;

/// Lets peers and record files add nodes of one kind, for as long as it exists. The game makes none, so they
/// can only update nodes that are there already.
class NodeTypeFactory : public cstl::SafeExclusiveBDList<NodeTypeFactory>::Item {
public:
    explicit NodeTypeFactory(rtti::TypeId type);
    virtual ~NodeTypeFactory() = default;

    rtti::TypeId type() const { return _type; }
    virtual BaseNode* create(char const* name) = 0;

private:
    rtti::TypeId _type;
};

/// The factories that exist.
class NodeTypesManager {
public:
    static NodeTypesManager& instance();

    /// Null, with an error in the log, for a kind without a factory.
    BaseNode* createNode(char const* name, rtti::TypeId type);

private:
    friend NodeTypeFactory;

    cstl::SafeExclusiveBDList<NodeTypeFactory> _factories;
};

/// A type id in the form that the log and the scripts know it by.
inline void* asAddress(rtti::TypeId type) {
    return reinterpret_cast<void*>(uintptr_t{type});
}

} // namespace model
