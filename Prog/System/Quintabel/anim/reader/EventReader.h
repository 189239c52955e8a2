#pragma once

#include "anim/Event.h"

#include <pugixml.hpp>

#include <map>
#include <set>
#include <span>
#include <vector>

namespace anim {

class EventOwner;
class ParameterReader;

/// An event that has been declared, for whatever is built below its element. Its texts are the document's.
struct EventDescription {
    char const* name;
    /// The kinds of target that it is for; empty for all.
    std::set<std::string_view> nodes;
    /// Whether the segment is in fractions of the target's range.
    bool relative;
    TimeSeg segment;
};

/// The events that are in scope while a description is read, outermost first.
class EventReader {
public:
    /// Pops what has been pushed during its life.
    class [[nodiscard]] Scope {
    public:
        explicit Scope(EventReader& reader) : _reader(reader), _outerCount(reader.size()) {}
        Scope(Scope const&) = delete;
        Scope& operator=(Scope const&) = delete;
        ~Scope() { _reader.pop(_reader.size() - _outerCount); }

    private:
        EventReader& _reader;
        uint32_t _outerCount;
    };

    uint32_t size() const { return static_cast<uint32_t>(_stack.size()); }

    /// Pushes the element's "event" children. A faulty one is logged and skipped.
    void pushElementEvents(pugi::xml_node element, ParameterReader const& parameters);

    /// The sources of a machine's transitions that wait for an "_auto" event, by the name of their state.
    using AutoSources = std::map<std::string_view, std::vector<pugi::xml_node>>;
    static AutoSources collectAutoSources(pugi::xml_node stateMachineElement);

    /// Pushes the events of such sources. Each goes to the nodes that play the clip it is named after.
    void pushAutoTransitionEvents(std::span<pugi::xml_node const> sources, ParameterReader const& parameters);

    void pop(uint32_t count);

    /// Gives `owner` the events that are for its kind or, unless that is null, are named `autoEventName`.
    /// Answers how many they are.
    size_t attachEvents(std::string_view targetKind, EventOwner& owner, TimeSeg const& range,
                        char const* autoEventName = nullptr) const;

private:
    std::vector<EventDescription> _stack;
};

} // namespace anim
