#pragma once

#include "asset/AssetData.h"
#include "datamng/ExtPtr.h"

#include <memory>

namespace asset {

class LuaAnimEventHandler;

/// The handle to a loaded asset, or to a private clone of one. It keeps the file loaded. References to one
/// file share its nodes and its animation; a clone has its own. UI thread.
///
/// Whoever obtains a reference owns it and ends it with `delete`, for which a `std::unique_ptr` will do. An
/// asset that is freed by that leaves the scenes first.
///
/// An operation on an asset that isn't loaded, or an animation operation on one without a network, logs an
/// error and gives false, null or 0. A name that is null, or longer than `maxNameLength`, matches nothing.
class AssetRef : public cstl::HandleTarget<AssetRef> {
public:
    static constexpr size_t maxNameLength = 127;

    explicit AssetRef(datamng::ExtPtr<AssetRoot> const& asset);
    AssetRef(AssetRef const&) = delete;
    AssetRef& operator=(AssetRef const&) = delete;
    ~AssetRef();

    /// Null, with an error logged, when the asset isn't loaded.
    AssetRoot* getAssetData() const;

    /// A new reference to a copy of everything that can change, in no scene. Null when the copy fails.
    AssetRef* clone() const;
    /// Deletes a clone. Any other reference logs an error and lives on.
    void deleteInst();

    /// The name of the file.
    char const* getMeshName() const;
    gfx::SceneNode* getRoot() const;
    /// These three act on the first of the name.
    gfx::SceneNode* findNode(char const* name) const;
    gfx::camera::SceneCamera* findSceneCamera(char const* name) const;
    void setSubMeshVisibility(char const* name, bool visible);
    void hideAllSubMeshes();

    /// Starts the transitions that lead to the state now; false when there is none.
    bool tryAnimTransition(char const* state);
    /// Forces every machine that has the state into it.
    void setAnimState(char const* state);
    bool hasAnimState(char const* state) const;
    /// "NULL" for a machine without a state; null, with a warning, when there is no such machine.
    char const* getCurrentAnimState(int machineIndex) const;
    unsigned getAnimStateMachinesCount() const;
    /// The first machine that has the state; 0, with a warning, when none has.
    unsigned getAnimStateMachineIndex(char const* state) const;
    void setAnimRate(float rate);
    /// -1 on failure.
    float getAnimRate() const;
    /// Made on the first call, and owned by the reference.
    LuaAnimEventHandler* getLuaAnimEventHandler();

    // An asset without effect links ignores these. In one that has some, a name without a match logs an
    // error.
    void playAllVfx() { _forAllVfx(&VfxLink::play); }
    void stopAllVfx() { _forAllVfx(&VfxLink::stop); }
    /// The node's first link only.
    void playVfxOnNode(char const* node) { _forVfxOnNode(node, &VfxLink::play); }
    void stopVfxOnNode(char const* node) { _forVfxOnNode(node, &VfxLink::stop); }
    void playVfxByType(char const* emitter) { _forVfxOfType(emitter, Match::Whole, &VfxLink::play); }
    void stopVfxByType(char const* emitter) { _forVfxOfType(emitter, Match::Whole, &VfxLink::stop); }
    void playVfxByTypePrefix(char const* prefix) { _forVfxOfType(prefix, Match::Prefix, &VfxLink::play); }
    void stopVfxByTypePrefix(char const* prefix) { _forVfxOfType(prefix, Match::Prefix, &VfxLink::stop); }

private:
    enum class Match { Whole, Prefix };
    using VfxAction = void (VfxLink::*)();

    char const* _fileName() const;
    anim::Network* _network() const;
    /// Null also for an asset without links.
    AssetData const* _dataWithVfx() const;

    void _forAllVfx(VfxAction action);
    void _forVfxOnNode(char const* node, VfxAction action);
    void _forVfxOfType(char const* emitter, Match match, VfxAction action);

    datamng::ExtPtr<AssetRoot> _asset;
    AssetRoot* _root;
    bool _isClone = false;
    std::unique_ptr<LuaAnimEventHandler> _animEventHandler;
};

} // namespace asset
