#pragma once

#include <pugixml.hpp>

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string_view>
#include <vector>

namespace anim {

class NetworkReader;
class State;

/// The states and state groups that the element of one machine declares. Its texts are the document's.
class StateTable {
public:
    using Names = std::set<std::string_view>;

    struct StateEntry {
        /// Null for a state that is only linked.
        pugi::xml_node definition;
        /// All that it is in, however deeply.
        Names groups;
        State* state = nullptr;
    };

    static constexpr char const* logChannel = "StateMachineNodeReader";

    /// Logs why it fails.
    bool collect(pugi::xml_node machineElement, NetworkReader& reader);

    /// In the order of their names, which are terminated.
    std::map<std::string_view, StateEntry> const& states() const { return _states; }

    /// A group may be written in several places.
    std::vector<pugi::xml_node> const& elementsOf(std::string_view group) const {
        return _groups.at(group).elements;
    }

    /// What has been made of one of the entries.
    void setState(std::string_view name, State& state);

    /// The states of that group or else that one state; nothing, with an error, when it is neither.
    std::optional<std::span<State* const>> resolve(std::string_view name) const;

private:
    struct GroupEntry {
        std::vector<pugi::xml_node> elements;
        Names enclosing;
        std::vector<State*> members;
    };

    /// `group` is empty for the machine's own element.
    bool _collectStates(pugi::xml_node parent, std::string_view group);
    void _addEnclosingGroups(Names& groups) const;

    std::map<std::string_view, StateEntry> _states;
    std::map<std::string_view, GroupEntry> _groups;
};

} // namespace anim
