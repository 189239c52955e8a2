#pragma once

#include <concepts>
#include <cstdint>

namespace cstl {

/// A list of `char` stands in images for lists of anything. Only whoever refers to it can follow its links.
template <class T>
inline constexpr bool isTypedList = !std::same_as<T, char>;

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
