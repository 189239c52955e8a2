#include "game/model/NodeSupp.h"

#include "cstl/VectorFixArray.h"
#include "game/model/BaseNode.h"
#include "ovs/Log.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <map>
#include <span>

namespace model {
namespace {

constexpr size_t maxPathLength = 1023;
constexpr size_t maxComponents = 32;
constexpr std::string_view separators = "./\\";

using Components = std::span<std::string_view const>;

/// False when there are too many components.
bool split(std::string_view path, cstl::VectorFixArray<std::string_view, maxComponents>& components) {
    do {
        if (path.find_first_of(separators) == 0) {
            path.remove_prefix(1);
        }
        std::string_view const component = path.substr(0, path.find_first_of(separators));
        if (!components.push_back(component)) {
            return false;
        }
        path.remove_prefix(std::min(component.size() + 1, path.size()));
    } while (!path.empty());
    return true;
}

BaseNode* findChild(BaseNode const& node, std::string_view component) {
    size_t const digitsEnd = component.find_first_not_of("0123456789", 1);
    if (!component.starts_with('[') || digitsEnd == component.npos || component[digitsEnd] != ']') {
        return node.lookup(component);
    }
    uint32_t index = 0;
    auto const parsed = std::from_chars(component.data() + 1, component.data() + digitsEnd, index);
    return parsed.ec == std::errc::result_out_of_range ? nullptr : node.getSub(index);
}

bool isWildcard(std::string_view component) {
    return component.starts_with('*');
}

/// One search for a path. Its functions answer whether the search goes on.
class Search {
public:
    Search(Components path, FindHandler& handler)
        : _handler(handler), _hasSeveralWildcards(std::ranges::count_if(path, isWildcard) > 1) {}

    bool match(BaseNode& node, Components path) {
        std::string_view const component = path.front();
        if (path.size() == 1) {
            BaseNode* const found = component.empty() ? &node : findChild(node, component);
            return !found || _handler.foundNode(found) == FoundNodeCommand_Continue;
        }
        if (isWildcard(component)) {
            return _matchAtAnyDepth(node, path.subspan(1));
        }
        BaseNode* const child = findChild(node, component);
        return !child || match(*child, path.subspan(1));
    }

private:
    bool _matchAtAnyDepth(BaseNode& node, Components path) {
        if (_hasSeveralWildcards && !_searched.try_emplace({&node, path.size()}, node).second) {
            return true;
        }
        BaseNode::UseScope const nodeInUse(node);
        if (!match(node, path)) {
            return false;
        }
        for (uint32_t index = 0; BaseNode* const child = node.getSub(index);) {
            BaseNode::UseScope const childInUse(*child);
            if (!_matchAtAnyDepth(*child, path)) {
                return false;
            }
            // When the handler has deleted the child, the next one has moved into its place.
            index = child->getSubIndex() + (child->getParent() ? 1 : 0);
        }
        return true;
    }

    FindHandler& _handler;
    bool const _hasSeveralWildcards;
    /// The subtrees that were searched, each with the length of the path's end that it was searched for.
    /// Several wildcards lead to the same ones in more ways than anybody could wait for. A node that is
    /// deleted meanwhile keeps its memory, so that no new one passes for it.
    std::map<std::pair<BaseNode const*, size_t>, BaseNode::UseScope> _searched;
};

/// Gives the path's length, or more than `maxPathLength` when it was cut.
size_t writePath(BaseNode const* node, char (&text)[maxPathLength + 1]) {
    if (!node || !node->getParent()) {
        text[0] = '\0';
        return 0;
    }
    size_t const length = writePath(node->getParent(), text);
    if (length > maxPathLength) {
        return length;
    }
    size_t const room = sizeof(text) - length;
    return length + (node->getName() ? std::snprintf(text + length, room, ".%s", node->getName())
                                     : std::snprintf(text + length, room, ".[%u]", node->getSubIndex()));
}

struct FindAnyHandler final : FindHandler {
    FoundNodeCommand foundNode(BaseNode* node) override {
        found = node;
        return FoundNodeCommand_Finish;
    }

    BaseNode* found = nullptr;
};

class FindOneOrErrorHandler final : public FindHandler {
public:
    FindOneOrErrorHandler(BaseNode* start, char const* pattern) : _start(start), _pattern(pattern) {}

    BaseNode* result() const { return _isAmbiguous ? nullptr : _found; }

    FoundNodeCommand foundNode(BaseNode* node) override {
        if (!_found) {
            _found = node;
            return FoundNodeCommand_Continue;
        }
        if (!std::exchange(_isAmbiguous, true)) {
            OVS_LOG_ERROR(logChannel) << "findOneOrError: too many nodes found for root: '"
                                      << NodeSupp::getPath(_start) << "' with pattern '" << _pattern << "'";
            _logMatch(_found);
        }
        _logMatch(node);
        return FoundNodeCommand_Continue;
    }

private:
    static void _logMatch(BaseNode* node) {
        OVS_LOG_ERROR(logChannel) << "findOneOrError: found '" << NodeSupp::getPath(node) << "'";
    }

    BaseNode* _start;
    char const* _pattern;
    bool _isAmbiguous = false;
    BaseNode* _found = nullptr;
};

} // namespace

char const* NodeSupp::getPath(BaseNode const* node) {
    static char path[maxPathLength + 1];
    if (writePath(node, path) > maxPathLength) {
        OVS_LOG_ERROR(logChannel) << "NodeSupp not enough place to store node's path";
    }
    return path;
}

void NodeSupp::find(BaseNode* start, char const* path, FindHandler* handler) {
    if (!start || !path || !handler) {
        return;
    }
    // A copy, because the path may be getPath's text or a node's, which the handler can change.
    char copy[maxPathLength];
    size_t const length = strnlen(path, maxPathLength);
    std::memcpy(copy, path, length);

    cstl::VectorFixArray<std::string_view, maxComponents> components;
    if (split({copy, length}, components)) {
        Components const all(components.begin(), components.end());
        Search(all, *handler).match(*start, all);
    }
}

BaseNode* NodeSupp::findAny(BaseNode* start, char const* path) {
    FindAnyHandler handler;
    find(start, path, &handler);
    return handler.found;
}

BaseNode* NodeSupp::findOneOrError(BaseNode* start, char const* path) {
    FindOneOrErrorHandler handler(start, path);
    find(start, path, &handler);
    return handler.result();
}

} // namespace model
