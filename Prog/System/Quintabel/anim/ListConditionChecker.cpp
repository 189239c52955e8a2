/*
 * Combines up to eight condition checkers into one answer, with either all or any of them having
 * to agree. Items fill the front of a fixed array, and count marks how many are in use; checking,
 * validation and destruction go through that same stretch. Lists can be nested, so validation
 * walks the whole tree with one shared budget.
 */
#include "anim/ListConditionChecker.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::ListConditionChecker);

namespace anim {
namespace {

/// Bounds the recursion through a stored list, and so refuses one that holds itself.
constexpr uint32_t maxStoredLists = 256;

} // namespace

ListConditionChecker::ListConditionChecker(Mode listMode,
                                           std::initializer_list<TransitionConditionChecker*> checkers)
    : items{}, count(0), mode(listMode) {
    for (TransitionConditionChecker* const checker : checkers) {
        add(checker);
    }
}

ListConditionChecker::ListConditionChecker(datacompile::Input& in) : TransitionConditionChecker(in) {
    for (TransitionConditionChecker*& item : items) {
        in.relocate(item);
    }
    // The loops over the items trust count, so a stored value above 8 is cut to 8 to stay inside
    // the array.
    count = std::min(count, maxItems);
    in.record(this);
}

ListConditionChecker::~ListConditionChecker() {
    for (TransitionConditionChecker* const item : _inUse()) {
        delete item;
    }
}

bool ListConditionChecker::add(TransitionConditionChecker* checker) {
    if (count == maxItems) {
        return false;
    }
    items[count++] = checker;
    return true;
}

void ListConditionChecker::remove(TransitionConditionChecker const* checker) {
    auto* const found = std::find(items, items + count, checker);
    if (found != items + count) {
        *found = items[--count];
    }
}

bool ListConditionChecker::check(StateMachineNode const& machine, Transition const& transition) const {
    auto const allows = [&](auto const* item) { return item->check(machine, transition); };
    // An empty list allows the transition in mode All and refuses it in mode Any. A mode that is
    // neither refuses too.
    return mode == Mode::All ? std::ranges::all_of(_inUse(), allows)
                             : mode == Mode::Any && std::ranges::any_of(_inUse(), allows);
}

bool ListConditionChecker::_Validator() const {
    uint32_t listsLeft = maxStoredLists;
    return _fits(listsLeft);
}

bool ListConditionChecker::_fits(uint32_t& listsLeft) const {
    if (listsLeft == 0) {
        return false;
    }
    // The budget counts lists over the whole tree, not depth: 256 lists pass, this one included,
    // and the next is refused. A list that holds itself uses it up in the same way.
    --listsLeft;
    return std::ranges::all_of(_inUse(), [&](TransitionConditionChecker const* item) {
        auto const* const list = dynamic_cast<ListConditionChecker const*>(item);
        return list ? list->_fits(listsLeft) : item != nullptr;
    });
}

} // namespace anim
