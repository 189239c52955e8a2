#include "game/model/NodeTypesManager.h"

#include "game/model/ModelPool.h"
#include "ovs/Log.h"

namespace model {

NodeTypeFactory::NodeTypeFactory(rtti::TypeId type) : _type(type) {
    NodeTypesManager::instance()._factories.push_back(*this);
}

NodeTypesManager& NodeTypesManager::instance() {
    static NodeTypesManager manager;
    return manager;
}

BaseNode* NodeTypesManager::createNode(char const* name, rtti::TypeId type) {
    for (NodeTypeFactory& factory : _factories) {
        if (factory.type() == type) {
            return factory.create(name);
        }
    }
    OVS_LOG_ERROR(logChannel) << "NodeTypesManager failed to create node by unknown rtti: "
                              << asAddress(type);
    return nullptr;
}

} // namespace model
