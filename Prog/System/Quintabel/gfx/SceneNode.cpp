/*
 * Links nodes into a tree through sibling and parent pointers, and derives world matrices from
 * local ones on request. A change marks the node's own matrix stale and flags its ancestors; an
 * update then walks down from the root, passes over branches without marks, and recomputes all
 * that lies below a node that moved. Copies find their relatives through the translator, while
 * links from an image are relocated and then checked by the validator.
 */
#include "gfx/SceneNode.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "ovs/Log.h"

DATACOMPILE_REGISTER(gfx::SceneNode);

namespace gfx {
namespace {

constexpr char const* logChannel = "SceneNode";

/// Trees are walked recursively, so a stored one must not be deeper than the stack allows.
constexpr int maxStoredDepth = 256;

} // namespace

SceneNode::SceneNode()
    : _world(math::mIdentity),
      _local(math::mIdentity),
      _next(nullptr),
      _previous(nullptr),
      _firstChild(nullptr),
      _lastChild(nullptr),
      _parent(nullptr),
      _sortBias(0) {}

// The matrices and the bias are left as the image holds them. The validity flags start out false,
// so the first update recomputes the loaded nodes.
SceneNode::SceneNode(datacompile::Input& in) {
    IMAGE_LAYOUT(SceneNode, 160, (_world, 0), (_local, 64), (_next, 128), (_parent, 144), (_sortBias, 148));
    for (SceneNode** link : {&_next, &_previous, &_firstChild, &_lastChild, &_parent}) {
        in.relocate(*link);
    }
    in.record(this);
}

SceneNode::SceneNode(SceneNode const& source, datainstance::PointerTranslator& translator) : SceneNode() {
    _world = source._world;
    _local = source._local;
    _sortBias = source._sortBias;
    // Parent and child may be copied in either order. If the parent came first, this copy joins it
    // here; otherwise the parent's loop over its children fetches it.
    if (void* const parent = source._parent ? translator.find(source._parent) : nullptr) {
        static_cast<SceneNode*>(parent)->_adoptCopy(*this);
    }
    for (SceneNode const* child = source._firstChild; child; child = child->_next) {
        // A child that was copied before its parent has not joined it yet.
        if (SceneNode* const copy = datainstance::cloneRef(child, translator)) {
            // A copy that has already joined is moved to the end, so the children finish in the
            // source's order.
            _adoptCopy(*copy);
        }
    }
}

SceneNode::~SceneNode() {
    if (_parent) {
        OVS_LOG_ERROR(logChannel) << "destructing node is not detached " << static_cast<void const*>(this)
                                  << ' ' << static_cast<void const*>(_parent);
    }
    _leaveTree();
}

void SceneNode::destroyMembers(datainstance::PointerTranslator& translator) {
    detach();
    while (SceneNode* child = _firstChild) {
        // Read before unlinking, which clears the flag.
        bool const isOwn = child->_wasCopiedWithParent;
        // Moves _firstChild on, so the loop ends, and leaves the child without a parent, so its
        // destructor logs no error.
        child->_unlink();
        if (isOwn) {
            datainstance::destroyRef(child, translator);
        }
    }
}

void SceneNode::setLocalMatrix(math::Matrix43 const& local) {
    _local = local;
    _invalidate();
}

void SceneNode::setPos(math::Vector3 const& position) {
    _local.translation() = position;
    forceUpdateWorldMatrix();
}

void SceneNode::setLookAt(math::Vector3 const& target) {
    math::Matrix43 view;
    // The present Y axis goes in as the up direction, so the result depends on the earlier
    // rotation.
    math::lookAt(view, _local.translation(), target, _local.rows[1]);
    setLocalMatrix(view);
}

void SceneNode::orientYBy(math::Vector3 const& up, math::Vector3 const& hint) {
    math::Vector3 const y = normalized(up);
    // The hint must not be parallel to up, or the cross product has no direction. Up (0, 1, 0)
    // with hint (0, 0, 1) gives x (1, 0, 0) and z (0, 0, 1). The axes come out with unit length,
    // so an earlier scale is lost.
    math::Vector3 const x = normalized(cross(y, hint));
    setLocalMatrix({{x, y, normalized(cross(x, y)), _local.translation()}});
}

void SceneNode::scale(float factor) {
    auto const& [x, y, z, translation] = _local.rows;
    setLocalMatrix({{x * factor, y * factor, z * factor, translation}});
}

void SceneNode::_turn(int fromAxis, int towardsAxis, float degrees) {
    float const cosine = std::cos(degrees * math::radiansPerDegree);
    float const sine = std::sin(degrees * math::radiansPerDegree);
    // Both rows are copied, because the first assignment would otherwise feed the second. At 90
    // degrees, the first axis becomes the old second, and the second becomes the old first
    // negated.
    math::Vector3 const from = _local.rows[fromAxis];
    math::Vector3 const towards = _local.rows[towardsAxis];
    _local.rows[fromAxis] = from * cosine + towards * sine;
    _local.rows[towardsAxis] = towards * cosine - from * sine;
    _invalidate();
}

void SceneNode::updateWorldMatrix() {
    // Starts at the root, since a world matrix is built from the parent's, which may be stale too.
    SceneNode* root = this;
    while (root->_parent) {
        root = root->_parent;
    }
    root->_update(false);
}

void SceneNode::forceUpdateWorldMatrix() {
    _invalidate();
    updateWorldMatrix();
}

bool SceneNode::attachTo(SceneNode& parent, bool invalidate) {
    // Begins with the parent itself, so a node can't be attached to itself either. A circle would
    // make the walks up the tree endless.
    for (SceneNode const* above = &parent; above; above = above->_parent) {
        if (above == this) {
            OVS_LOG_ERROR(logChannel) << "cannot attach a node to its own subtree";
            return false;
        }
    }
    // Marks nothing stale, unlike detach, so a caller who passes false for invalidate keeps a
    // valid world matrix as it is.
    _unlink();
    _parent = &parent;
    _previous = parent._lastChild;
    (_previous ? _previous->_next : parent._firstChild) = this;
    parent._lastChild = this;
    if (invalidate) {
        _invalidate();
    } else if (!_isWorldValid || !_isSubtreeValid) {
        // The node brings stale marks along. Its new ancestors must show them, or an update would
        // pass over this branch.
        _invalidateAncestors();
    }
    return true;
}

void SceneNode::detach() {
    if (_parent) {
        _unlink();
        _invalidate();
    }
}

bool SceneNode::_Validator() const {
    int depth = 0;
    for (SceneNode const* above = _parent; above; above = above->_parent) {
        // 256 ancestors still pass. A circle of parents runs past the limit, so the loop ends
        // there too.
        if (++depth > maxStoredDepth) {
            return false;
        }
    }
    // When every node's neighbours point back at it, no walk from a first child can run in a circle.
    bool const childrenFit = _firstChild
                                 ? _lastChild && _firstChild->_parent == this && !_firstChild->_previous &&
                                       _lastChild->_parent == this && !_lastChild->_next
                                 : !_lastChild;
    if (!_parent) {
        return childrenFit && !_previous && !_next;
    }
    // At either end of the row, the parent's pointer takes the neighbour's place: an only child
    // must be both first and last.
    return childrenFit && (_previous ? _previous->_next : _parent->_firstChild) == this &&
           (_next ? _next->_previous : _parent->_lastChild) == this && (!_next || _next->_parent == _parent);
}

void SceneNode::_Destructor() {
    if (_isLoaded) {
        _leaveTree();
    }
}

// Closes the gap between the neighbours, or moves the parent's ends where there is none. Marking
// matrices stale is left to the caller.
void SceneNode::_unlink() {
    if (_parent) {
        (_previous ? _previous->_next : _parent->_firstChild) = _next;
        (_next ? _next->_previous : _parent->_lastChild) = _previous;
        _parent = _previous = _next = nullptr;
        _wasCopiedWithParent = false;
    }
}

// Children need no mark, as the update recomputes everything below a node that moved.
void SceneNode::_invalidate() {
    _isWorldValid = false;
    _invalidateAncestors();
}

void SceneNode::_invalidateAncestors() {
    // Above a node that is marked already, all are.
    for (SceneNode* above = _parent; above && above->_isSubtreeValid; above = above->_parent) {
        above->_isSubtreeValid = false;
    }
}

void SceneNode::_update(bool parentMoved) {
    // Handed down to the children. If only A is stale among the children A and B of a valid root,
    // the walk visits both but recomputes just A and what is below it.
    bool const moved = parentMoved || !_isWorldValid;
    if (moved) {
        // The local matrix applies first, then the parent's, which is up to date by now.
        _world = _parent ? _local * _parent->_world : _local;
    }
    if (moved || !_isSubtreeValid) {
        for (SceneNode* child = _firstChild; child; child = child->_next) {
            child->_update(moved);
        }
    }
    _isWorldValid = _isSubtreeValid = true;
}

void SceneNode::_adoptCopy(SceneNode& child) {
    child._wasCopiedWithParent = child.attachTo(*this);
}

void SceneNode::_leaveTree() {
    detach();
    while (_firstChild) {
        // Detaching instead would mark the child stale, and its next update would replace its
        // world matrix with the local one.
        _firstChild->_unlink();
    }
}

} // namespace gfx
