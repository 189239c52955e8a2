/*
 * Keeps the tree of nodes consistent while observers react to its changes. `addSub` checks, links
 * and then notifies; `delSub` empties the child, tells the parent's observers, unlinks the child,
 * tells its own observers and retires it. Two arrays describe the children: `_subs` in order, with
 * each position repeated in the child's `_subIndex`, and `_subsByName`, sorted for binary search.
 * Notifications can delete nodes, hence the `UseScope` objects around them.
 */
#include "game/model/BaseNode.h"

#include "ovs/Log.h"

#include <algorithm>

namespace model {
namespace {

constexpr char const* nodeChannel = "model::BaseNode";
constexpr uint32_t initialSubCapacity = 8;

} // namespace

BaseNode::BaseNode(char const* name) : _subs(pool()), _subsByName(pool()) {
    _subs.setCapacity(initialSubCapacity);
    if (name && !_name.assign(name)) {
        OVS_LOG_ERROR(nodeChannel) << "Creating node with name " << name
                                   << ". Failed allocation to copy the name.";
    }
}

size_t BaseNode::_namePosition(std::string_view name) const {
    auto const nameOf = [](BaseNode const* node) { return std::string_view(node->getName()); };
    return std::ranges::lower_bound(_subsByName, name, {}, nameOf) - _subsByName.begin();
}

BaseNode* BaseNode::lookup(std::string_view name) const {
    size_t const position = _namePosition(name);
    bool const isThere = position < _subsByName.size() && _subsByName[position]->getName() == name;
    return isThere ? _subsByName[position] : nullptr;
}

bool BaseNode::addSub(BaseNode* child) {
    if (!child || !_canTake(*child) || !_attach(*child)) {
        return false;
    }
    UseScope const selfInUse(*this);
    UseScope const childInUse(*child);
    child->notify(child, Event_OnAdd);
    notify(child, Event_OnSubAdd);
    return true;
}

bool BaseNode::addSubOrDestroy(BaseNode* child) {
    bool const isAdded = addSub(child);
    if (child && !isAdded) {
        child->destroy();
    }
    return isAdded;
}

bool BaseNode::_canTake(BaseNode const& child) const {
    BaseNode const* top = this;
    while (top->_parent) {
        top = top->_parent;
    }
    // The child has no parent at this point, so it could be this node or an ancestor of it only as
    // the top of the tree. One comparison therefore rules out a cycle.
    return !_isLeaving && !child._isLeaving && !child._parent && !child._isRoot && &child != top;
}

bool BaseNode::_attach(BaseNode& child) {
    char const* const name = child.getName();
    if (!_subs.pushGrowing(&child)) {
        OVS_LOG_ERROR(nodeChannel) << "Failed to add node: " << name << ". Vector allocation failure";
        return false;
    }
    if (name) {
        // Found before the push: among "a" and "c", a new "b" belongs at 1. It is appended as "a",
        // "c", "b" and then rotated into "a", "b", "c".
        size_t const position = _namePosition(name);
        if (lookup(name) || !_subsByName.pushGrowing(&child)) {
            OVS_LOG_ERROR(nodeChannel) << "Failed to index named node: " << name << ". Map violation";
            _subs.pop_back();
            return false;
        }
        std::rotate(_subsByName.begin() + position, _subsByName.end() - 1, _subsByName.end());
    }
    child._parent = this;
    child._subIndex = _subs.size() - 1;
    return true;
}

void BaseNode::_detach(BaseNode& child) {
    _subs.erase(&_subs[child._subIndex]);
    // Later siblings have moved down one place, and their stored indexes must follow.
    for (uint32_t index = child._subIndex; index < _subs.size(); ++index) {
        _subs[index]->_subIndex = index;
    }
    if (char const* const name = child.getName()) {
        _subsByName.erase(&_subsByName[_namePosition(name)]);
    }
    child._parent = nullptr;
}

bool BaseNode::delSub(BaseNode* child) {
    if (!child || child->_parent != this || child->_isLeaving) {
        return false;
    }
    UseScope const selfInUse(*this);
    UseScope const childInUse(*child);
    // Set before any observer runs, so that nested calls can neither delete the child again nor
    // add to it.
    child->_isLeaving = true;
    child->clear();
    // The parent's observers still find the child in its place; its own observers, told after
    // `_detach`, see no parent.
    notify(child, Event_OnSubDelete);
    _detach(*child);
    child->notify(child, Event_OnDelete);
    child->_retire();
    return true;
}

void BaseNode::clear() {
    UseScope const inUse(*this);
    // Observers may delete further children meanwhile. One that is leaving already stays for its own delSub
    // to remove.
    for (uint32_t left = _subs.size(); left > 0; left = std::min(left - 1, _subs.size())) {
        // If deleting the last of five makes an observer delete two more, two are left, and
        // `min(4, 2)` goes on from there.
        delSub(_subs[left - 1]);
    }
}

void BaseNode::destroy() {
    if (_parent) {
        _parent->delSub(this);
    } else if (!_isRoot && !_isLeaving) {
        UseScope const inUse(*this);
        _isLeaving = true;
        clear();
        _retire();
    }
}

void BaseNode::_retire() {
    _observers.clear();
    cstl::notifyDestroyed(this);
    requestDeletion();
}

void BaseNode::_deleteNow() {
    mem::destroy(_subs.pool(), this);
}

void BaseNode::addObserver(Observer* observer) {
    if (observer && !isDeletionRequested()) {
        _observers.push_front(*observer);
    }
}

void BaseNode::remObserver(Observer* observer) {
    if (observer) {
        _observers.erase(*observer);
    }
}

void BaseNode::notify(BaseNode* subject, EventCode code) {
    UseScope const selfInUse(*this);
    UseScope const subjectInUse(*subject);
    for (Observer& observer : _observers) {
        // An observer may have deleted the subject, and the remaining ones are not told about a
        // node that has gone.
        if (subject->isDeletionRequested()) {
            break;
        }
        observer.onEvent(subject, code);
    }
}

void BaseNode::_notifyChange() {
    UseScope const inUse(*this);
    notify(this, Event_OnChange);
    // If an observer has just deleted this node, `_detach` has cleared `_parent`, and the parent
    // hears of no change.
    if (_parent) {
        _parent->notify(this, Event_OnSubChange);
    }
}

} // namespace model
