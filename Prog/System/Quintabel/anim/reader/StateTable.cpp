/*
 * Indexes the states and the nested groups of one machine by name, so that a transition can name
 * either. collect gathers the elements and then widens each state's groups to all enclosing ones;
 * setState files each finished state under those groups; resolve reads the result. The calls must
 * come in that order, and a span from resolve must not be kept across a later setState, which can
 * reallocate a group's members.
 */
#include "anim/reader/StateTable.h"

#include "anim/reader/NetworkReader.h"
#include "anim/reader/XmlText.h"

#include <algorithm>

namespace anim {

bool StateTable::collect(pugi::xml_node machineElement, NetworkReader& reader) {
    if (!_collectStates(machineElement, {})) {
        return false;
    }
    // Depth first, without recursion: groups nest to any depth.
    std::vector<pugi::xml_node> pending{machineElement.child("state_group")};
    while (!pending.empty()) {
        pugi::xml_node const element = pending.back();
        pending.pop_back();
        // Siblings and children are pushed without a test, so the null elements that end each
        // chain are dropped here.
        if (!element) {
            continue;
        }
        std::string_view const name = element.attribute("name").value();
        if (name.empty()) {
            OVS_LOG_ERROR(logChannel) << "No name attribute in state_group node" << xml::Offset{element};
            return false;
        }
        // Places that share a name are merged into one group, with all their elements and all the
        // groups around them.
        _groups[name].elements.push_back(element);
        // The parent of a nested group was visited earlier, so its name is known to be non-empty
        // and to have an entry.
        if (element.parent() != machineElement) {
            _groups[name].enclosing.insert(element.parent().attribute("name").value());
        }
        if (!_collectStates(element, name)) {
            return false;
        }
        // The child is pushed last and so taken first: A holding B, followed by C, is visited as
        // A, B, C.
        pending.insert(pending.end(), {element.next_sibling("state_group"), element.child("state_group")});
    }

    // Waits until every group has been seen, since a later place of the same group may add another
    // enclosing one.
    return std::ranges::all_of(_states, [&](auto& named) {
        Names& groups = named.second.groups;
        _addEnclosingGroups(groups);
        return reader.allowParts(groups.size());
    });
}

void StateTable::setState(std::string_view name, State& state) {
    StateEntry& entry = _states.at(name);
    entry.state = &state;
    // The groups include the enclosing ones, so a state in B inside A becomes a member of both.
    for (std::string_view const group : entry.groups) {
        _groups.at(group).members.push_back(&state);
    }
}

std::optional<std::span<State* const>> StateTable::resolve(std::string_view name) const {
    // Groups are searched first, so a group hides a state of the same name.
    if (auto const group = _groups.find(name); group != _groups.end()) {
        return group->second.members;
    }
    if (auto const state = _states.find(name); state != _states.end()) {
        // A span of one over the entry's own pointer. It stays valid because map entries do not
        // move.
        return std::span(&state->second.state, 1);
    }
    OVS_LOG_ERROR(logChannel) << "There is no state or state group named " << name
                              << " in this state machine.";
    return {};
}

bool StateTable::_collectStates(pugi::xml_node parent, std::string_view group) {
    for (pugi::xml_node const element : parent.children("state")) {
        std::string_view const name = element.attribute(element.attribute("name") ? "name" : "link").value();
        if (name.empty()) {
            OVS_LOG_ERROR(logChannel) << "No name or link attributes in state node" << xml::Offset{element};
            return false;
        }
        // Links and definitions share one entry by name, in whatever order they come, and a link
        // also adds its group.
        StateEntry& state = _states[name];
        if (!group.empty()) {
            state.groups.insert(group);
        }
        if (element.attribute("link")) {
            continue;
        }
        if (state.definition) {
            OVS_LOG_ERROR(logChannel)
                << "State " << name
                << " is defined twice. First occurence: " << state.definition.offset_debug()
                << ", second occurence: " << element.offset_debug();
            return false;
        }
        state.definition = element;
    }
    return true;
}

void StateTable::_addEnclosingGroups(Names& groups) const {
    std::vector<std::string_view> pending(groups.begin(), groups.end());
    // Goes by index because the list grows during the loop. A state in C, with C in B and B in A,
    // goes from {C} to {A, B, C}. Only newly inserted names are queued, so the loop ends even if
    // merged groups enclose each other.
    for (size_t i = 0; i < pending.size(); ++i) {
        for (std::string_view const outer : _groups.at(pending[i]).enclosing) {
            if (groups.insert(outer).second) {
                pending.push_back(outer);
            }
        }
    }
}

} // namespace anim
