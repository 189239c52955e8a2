/*
 * Keeps a stack of the events declared around the node being read and hands each new node those
 * meant for it. Descriptions come from an element's "event" children or from the sources of
 * "_auto" transitions, and keep their times as written. attachEvents later picks the matching ones
 * and fits relative times to the target's range. Names and kinds point into the XML document, so
 * it has to outlive the entries.
 */
#include "anim/reader/EventReader.h"

#include "anim/EventOwner.h"
#include "anim/reader/ParameterReader.h"
#include "anim/reader/XmlText.h"
#include "math/Scalar.h"
#include "str/CString.h"

#include <cstring>
#include <optional>

namespace anim {
namespace {

constexpr char const* logChannel = "EventReader";
constexpr char const* transitionLogModule = "StateMachineNodeReader";

// Gives fractions of the target's range, so START is the single point 0 and END the single point
// 1. An unknown type is logged and gives nothing, which makes pushElementEvents drop the event.
std::optional<TimeSeg> segmentOfType(char const* type) {
    constexpr std::pair<std::string_view, TimeSeg> types[] = {
        {"START", {0, 0}}, {"ALL", {0, 1}}, {"END", {1, 1}}};
    for (auto const& [name, segment] : types) {
        if (str::equalsI(type, name)) {
            return segment;
        }
    }
    OVS_LOG_ERROR(logChannel) << "Unsupported event duration type " << type;
    return {};
}

// A type takes precedence over start and end, which are then not looked at. Without a type, both
// ends must be there.
std::optional<TimeSeg> readSegment(pugi::xml_node element, ParameterReader const& parameters) {
    if (pugi::xml_attribute const type = element.attribute("type")) {
        return segmentOfType(type.value());
    }
    if (!element.attribute("start") || !element.attribute("end")) {
        OVS_LOG_ERROR(logChannel)
            << "Event node with no 'type' attribute should have both 'start' and 'end' attributes defined";
        return {};
    }
    return TimeSeg{parameters.readValueFromGlobalParam(element, "start"),
                   parameters.readValueFromGlobalParam(element, "end")};
}

std::set<std::string_view> splitKinds(std::string_view list) {
    std::set<std::string_view> kinds;
    while (!list.empty()) {
        std::string_view const kind = list.substr(0, list.find(','));
        kinds.insert(kind);
        // The last kind has no comma after it, so its size plus one would pass the end of the
        // list: for "a,b" the steps are 2 and then 1.
        list.remove_prefix(std::min(kind.size() + 1, list.size()));
    }
    return kinds;
}

float readRangeEnd(pugi::xml_node source, char const* attributeName, ParameterReader const& parameters) {
    if (!source.attribute(attributeName)) {
        OVS_LOG_ERROR(transitionLogModule)
            << "Transition source node is missing " << attributeName << " attribute";
    }
    return parameters.readValueFromGlobalParam(source, attributeName);
}

// A relative segment of 0.25 to 0.5 in a range of 2 to 6 becomes 3 to 4. An absolute one is passed
// on as it is, without being clipped to the range.
TimeSeg segmentIn(EventDescription const& description, TimeSeg const& range) {
    if (!description.relative) {
        return description.segment;
    }
    return {math::lerp(range.start, range.end, description.segment.start),
            math::lerp(range.start, range.end, description.segment.end)};
}

} // namespace

void EventReader::pushElementEvents(pugi::xml_node element, ParameterReader const& parameters) {
    for (pugi::xml_node const event : element.children("event")) {
        char const* const name = event.attribute("name").value();
        if (*name == '\0') {
            OVS_LOG_ERROR(logChannel) << "Event name can not be empty";
        } else if (std::optional<TimeSeg> const segment = readSegment(event, parameters)) {
            // Named types are given as fractions, so they are relative whatever the "relative"
            // attribute says.
            bool const isRelative = event.attribute("type") || xml::isOne(event.attribute("relative"));
            _stack.push_back({name, splitKinds(event.attribute("nodes").value()), isRelative, *segment});
        }
    }
}

EventReader::AutoSources EventReader::collectAutoSources(pugi::xml_node stateMachineElement) {
    AutoSources sources;
    for (pugi::xml_node const transition : stateMachineElement.children("transition")) {
        pugi::xml_node const source = transition.child("source");
        if (!source) {
            OVS_LOG_ERROR(transitionLogModule)
                << "Transition node is missing its source child" << xml::Offset{transition};
        } else if (std::strstr(source.attribute("event").value(), "_auto")) {
            // The key is a view of the document's text. Sources of one state stay in document
            // order.
            sources[source.attribute("name").value()].push_back(source);
        }
    }
    return sources;
}

void EventReader::pushAutoTransitionEvents(std::span<pugi::xml_node const> sources,
                                           ParameterReader const& parameters) {
    for (pugi::xml_node const source : sources) {
        TimeSeg const segment{readRangeEnd(source, "range_from", parameters),
                              readRangeEnd(source, "range_to", parameters)};
        // No target is of this kind, so only the name can select the event.
        _stack.push_back({source.attribute("event").value(),
                          {"Animation"},
                          xml::isOne(source.attribute("relative")),
                          segment});
    }
}

void EventReader::pop(uint32_t count) {
    if (count > size()) {
        OVS_LOG_ERROR(logChannel) << "Attempting to pop more events than available in stack (" << count
                                  << ")";
    }
    // Without the limit, popping 5 of 3 would wrap the unsigned difference round and ask for a
    // huge stack.
    _stack.resize(size() - std::min(count, size()));
}

// Kinds are compared with case and names without. An event that lists no kinds suits each target.
size_t EventReader::attachEvents(std::string_view targetKind, EventOwner& owner, TimeSeg const& range,
                                 char const* autoEventName) const {
    std::vector<EventDescription const*> selected;
    for (EventDescription const& description : _stack) {
        if (description.nodes.empty() || description.nodes.contains(targetKind) ||
            (autoEventName && str::equalsI(description.name, autoEventName))) {
            selected.push_back(&description);
        }
    }
    // With nothing selected, the owner isn't touched.
    if (selected.empty()) {
        return 0;
    }
    auto list = std::make_unique<EventList>(static_cast<int32_t>(selected.size()));
    // The list follows the stack, so events of outer elements come before those of inner ones.
    for (size_t i = 0; i < selected.size(); ++i) {
        TimeSeg const segment = segmentIn(*selected[i], range);
        list->events[i].assign(selected[i]->name, {&segment, 1});
    }
    owner.setEventList(std::move(list));
    return selected.size();
}

} // namespace anim
