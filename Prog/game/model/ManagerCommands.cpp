/*
 * Carries out "model" command lines: `executeCommand` checks the token count, looks the verb up in
 * a table, resolves the path and runs the verb's function on the node found. The adding verbs
 * create a child under that node; the setting verbs parse the argument and need a node of exactly
 * the matching kind.
 */
#include "game/model/Manager.h"
#include "game/model/NodeSupp.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

#include <algorithm>
#include <cstdlib>

namespace model {
namespace {

enum TokenIndex { verbToken = 1, pathToken, argumentToken };

template <class Node>
bool add(BaseNode& parent, char const* name) {
    // `create` gives null when the pool is exhausted; `addSubOrDestroy` accepts that and returns
    // false.
    return parent.addSubOrDestroy(create<Node>(name));
}

template <class Node, auto parse>
bool set(BaseNode& target, char const* value) {
    Node* const node = nodeCast<Node>(&target);
    if (!node || !value) {
        return false;
    }
    node->setValue(parse(value));
    return true;
}

bool parseBool(char const* text) {
    // "true" and "t" give true; "True", "1" and an empty text give false.
    return text[0] == 't';
}

int32_t parseInt(char const* text) {
    // 3000000000 becomes 2147483647, "12ab" gives 12, and text that does not start with a number
    // gives 0.
    return static_cast<int32_t>(std::clamp<long long>(std::strtoll(text, nullptr, 10), INT32_MIN, INT32_MAX));
}

float parseFloat(char const* text) {
    return static_cast<float>(std::strtod(text, nullptr));
}

char const* parseText(char const* text) {
    return text;
}

struct Verb {
    char const* name;
    /// `argument` is null when the line has none.
    bool (*run)(BaseNode& target, char const* argument);
};

constexpr Verb verbs[] = {
    {"addg", add<GroupNode>},
    {"addb", add<BoolNode>},
    {"addi", add<IntNode>},
    {"addf", add<FloatNode>},
    {"addc", add<CharNode>},
    {"setb", set<BoolNode, parseBool>},
    {"seti", set<IntNode, parseInt>},
    {"setf", set<FloatNode, parseFloat>},
    {"setc", set<CharNode, parseText>},
};

} // namespace

gmp::CommandResult Manager::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    return str::equalsI(commandWord, "model") ? executeCommand(_root, tokens) : gmp::CMD_NOT_MINE;
}

gmp::CommandResult Manager::executeCommand(BaseNode* root, ovs::TOKEN_LIST const& tokens) {
    // Token 0 is the command word, so three or four tokens pass. `model addg PARENT` has three,
    // and its missing argument makes an unnamed node.
    if (tokens.getCount() <= pathToken || tokens.getCount() > argumentToken + 1) {
        return gmp::CMD_FAILED;
    }
    for (Verb const& verb : verbs) {
        if (str::equalsI(verb.name, tokens.getToken(verbToken))) {
            BaseNode* const target = NodeSupp::findOneOrError(root, tokens.getToken(pathToken));
            return gmp::commandResult(target && verb.run(*target, tokens.getToken(argumentToken)));
        }
    }
    return gmp::CMD_FAILED;
}

} // namespace model
