#pragma once

#include <cstdint>

namespace cstl {

/// Whether the stored links of a doubly linked list form one chain of `count` nodes from `first` to `last`.
template <class Node, class Next, class Previous>
bool isLinkChain(Node* first, Node* last, uint32_t count, Next next, Previous previous) {
    uint32_t found = 0;
    Node* before = nullptr;
    // Matching back links also rule out a cycle.
    for (Node* node = first; node; before = node, node = next(*node), ++found) {
        if (previous(*node) != before) {
            return false;
        }
    }
    return before == last && found == count;
}

} // namespace cstl
