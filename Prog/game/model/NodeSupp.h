#pragma once

namespace model {

class BaseNode;

enum FoundNodeCommand { FoundNodeCommand_Continue, FoundNodeCommand_Finish };

/// Visits the matches of a search. It may delete nodes, the found one included.
class FindHandler {
public:
    virtual ~FindHandler() = default;
    virtual FoundNodeCommand foundNode(BaseNode* node) = 0;
};

/// Paths through the tree.
///
/// Components are separated by '.', '/' or a backslash. Each is a child's name, "[n]" for the child at that
/// index, or, anywhere but at the end, "*" for any number of levels. The empty path is the start node. A path
/// is cut to 1023 characters, and one of more than 32 components matches nothing. So does a null path or
/// start node.
class NodeSupp {
public:
    /// Such as ".players.[2].name", from the top of the node's tree. The text lasts until the next call.
    static char const* getPath(BaseNode const* node);

    /// Reports each match once, depth first and in the order of the children.
    static void find(BaseNode* start, char const* path, FindHandler* handler);
    static BaseNode* findAny(BaseNode* start, char const* path);

    /// Null unless there is exactly one match; several are logged.
    static BaseNode* findOneOrError(BaseNode* start, char const* path);
};

} // namespace model
