#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/WeakHandle.h"
#include "math/Matrix.h"

namespace builder {
class MeshBuilder;
}

namespace datainstance {
class PointerTranslator;
}

namespace gfx {

/// A place in the scene, relative to its parent's. Nodes don't own each other; one that is destroyed or
/// unloaded leaves its parent and lets its children go, which stay in their places until they are moved.
/// World matrices change only when an update is asked for. UI thread.
class SceneNode : public cstl::HandleTarget<SceneNode> {
public:
    SceneNode();
    explicit SceneNode(datacompile::Input& in);
    /// Copies the subtree too, and joins the parent's copy if this pass has one.
    SceneNode(SceneNode const& source, datainstance::PointerTranslator& translator);
    SceneNode(SceneNode const&) = delete;
    SceneNode& operator=(SceneNode const&) = delete;
    /// Logs when the node still has a parent.
    ~SceneNode();

    /// Destroys the children that were copied with it; any that were attached since are only let go.
    void destroyMembers(datainstance::PointerTranslator& translator);

    /// As of the last update.
    math::Matrix43 const& getWorldMatrix() const { return _world; }
    math::Matrix43 const& getLocalMatrix() const { return _local; }
    void setLocalMatrix(math::Matrix43 const& local);
    /// For writing many nodes at once. Nothing is marked stale, so follow it with `forceUpdateWorldMatrix`.
    math::Matrix43& editLocalMatrix() { return _local; }

    /// The translation of the world matrix, as of the last update.
    math::Vector3 getPos() const { return _world.translation(); }
    /// Replaces the local translation. Unlike the setters below, it updates the world matrices at once.
    void setPos(math::Vector3 const& position);
    /// Makes the local matrix the view matrix of a camera that stands here and looks at `target`. That is the
    /// inverse of the node's place, but scripts are tuned to it.
    void setLookAt(math::Vector3 const& target);
    /// Points the Y axis along `up`, with the Z axis in the plane of `up` and `hint`.
    void orientYBy(math::Vector3 const& up, math::Vector3 const& hint);
    /// These change the node's own axes, and keep its translation.
    void scale(float factor);
    void rotateX(float degrees) { _turn(1, 2, degrees); }
    void rotateY(float degrees) { _turn(2, 0, degrees); }
    void rotateZ(float degrees) { _turn(0, 1, degrees); }

    /// Recomputes the stale world matrices of the tree that the node is in.
    void updateWorldMatrix();
    /// The same, taking the node and everything below it as stale.
    void forceUpdateWorldMatrix();

    /// Makes the node the last child of `parent`. False, with an error logged, when that lies in its own
    /// subtree.
    bool attachTo(SceneNode& parent, bool invalidate = true);
    void detach();

    SceneNode* getParent() const { return _parent; }
    SceneNode* getFirstChild() const { return _firstChild; }
    SceneNode* getNextSibling() const { return _next; }

    /// Added to the squared distance from the camera when transparent items are sorted.
    float getSortBias() const { return _sortBias; }
    void setSortBias(float bias) { _sortBias = bias; }

    /// Image hooks.
    bool _Validator() const;
    void _PostCreator() { _isLoaded = true; }
    void _Destructor();

private:
    friend builder::MeshBuilder;

    void _turn(int fromAxis, int towardsAxis, float degrees);
    void _unlink();
    void _invalidate();
    void _invalidateAncestors();
    void _update(bool parentMoved);
    void _adoptCopy(SceneNode& child);
    void _leaveTree();

    math::Matrix43 _world;
    math::Matrix43 _local;
    SceneNode* _next;
    SceneNode* _previous;
    SceneNode* _firstChild;
    SceneNode* _lastChild;
    SceneNode* _parent;
    float _sortBias;
    bool _isWorldValid = false;
    bool _isSubtreeValid = false;
    bool _wasCopiedWithParent = false;
    /// Set once an image has been accepted, and the links can be trusted.
    bool _isLoaded = false;
};

} // namespace gfx
