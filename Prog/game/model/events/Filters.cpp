/*
 * Decides by one parameter whether an event is heard. ParamFilter looks the parameter up by name
 * under the event's node, and MatchFilter casts it to the node kind that belongs to T and compares
 * the values. The template's members are defined here, so a new T needs its own instantiation at
 * the end.
 */
#include "game/model/events/Filters.h"

#include "ovs/Log.h"

namespace model::events {
namespace {

constexpr char const* filterLibName = "model::events::ParamFilter";

template <class Node, class T>
bool passes(BaseNode* param, T const& value, int32_t mode) {
    Node const* const node = nodeCast<Node>(param);
    if (!node) {
        return false;
    }
    T const actual = node->getValue();
    // With a filter value of 5, an actual 5 passes in any mode, 7 only when the mode is negative,
    // and 3 only when it is positive.
    return actual == value || (actual > value ? mode < 0 : mode > 0);
}

} // namespace

ParamFilter::ParamFilter(char const* name) {
    if (name && !_name.assign(name)) {
        OVS_LOG_ERROR(filterLibName) << "Creating filter with name " << name
                                     << ". Failed allocation to copy the name";
    }
}

bool ParamFilter::accept(BaseNode* eventNode) const {
    BaseNode* const param = eventNode ? eventNode->lookup(getKey()) : nullptr;
    return param && match(param);
}

template <class T>
void MatchFilter<T>::setValue(T value) {
    if constexpr (!std::is_pointer_v<T>) {
        _value = value;
    } else if (!_value.assign(value ? value : "")) {
        OVS_LOG_ERROR(filterLibName) << "Failed allocation to copy the filter's value: " << value;
    }
}

template <class T>
bool MatchFilter<T>::match(BaseNode* param) const {
    if constexpr (std::is_same_v<T, int32_t>) {
        return passes<IntNode>(param, _value, _mode);
    } else if constexpr (std::is_same_v<T, float>) {
        return passes<FloatNode>(param, _value, _mode);
    } else if constexpr (std::is_same_v<T, bool>) {
        return passes<BoolNode>(param, _value, _mode);
    } else {
        // The string_view makes the comparison go by characters; with plain pointers it would
        // compare addresses.
        return passes<CharNode>(param, std::string_view(_value.orEmpty()), _mode);
    }
}

template class MatchFilter<int32_t>;
template class MatchFilter<float>;
template class MatchFilter<bool>;
template class MatchFilter<char const*>;

} // namespace model::events
