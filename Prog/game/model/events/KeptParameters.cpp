/*
 * Takes a snapshot of an event's named parameters as closures, each with its own copy of a name
 * and a value, and replays them later. Going by name allows for parameters that were deleted or
 * replaced meanwhile; ones added since then stay.
 */
#include "game/model/events/KeptParameters.h"

#include <string>
#include <utility>

namespace model::events {

template <class Node, class Value>
void KeptParameters::_keep(BaseNode* parameter) {
    if (Node* const node = nodeCast<Node>(parameter); node && node->getName()) {
        _restorers.push_back(
            [name = std::string(node->getName()), value = Value(node->getValue())](IntNode& event) {
                if (Node* const target = parameterOf<Node>(event, name.c_str())) {
                    target->restoreValue(value);
                }
            });
    }
}

KeptParameters::KeptParameters(IntNode& event) : _event(&event) {
    for (uint32_t index = 0; BaseNode* const parameter = event.getSub(index); ++index) {
        _keep<IntNode, int32_t>(parameter);
        _keep<BoolNode, bool>(parameter);
        _keep<FloatNode, float>(parameter);
        _keep<CharNode, std::string>(parameter);
    }
}

void KeptParameters::restore() {
    // The list is emptied first, and the event is tested on each turn, because recreating a
    // parameter can run observers that delete it.
    for (auto const& restorer : std::exchange(_restorers, {})) {
        if (_event) {
            restorer(*_event.get());
        }
    }
}

} // namespace model::events
