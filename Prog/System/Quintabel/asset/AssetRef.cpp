/*
 * Looks things up in one asset by name and acts on them: nodes, cameras, submeshes, animation
 * states and effect links. Most operations first pass a gate, `getAssetData`, `_network` or
 * `_dataWithVfx`, which logs what is missing and returns null, so that the caller only has to give
 * its fallback value. `_root` points to the shared data behind `_asset`, or in a clone to a
 * private copy that the destructor destroys. A clone holds `_asset` as well, which keeps the file
 * referenced and supplies the name for messages.
 */
#include "asset/AssetRef.h"

#include "anim/Network.h"
#include "asset/LuaAnimEventHandler.h"
#include "ovs/Log.h"

#include <cstring>

namespace asset {
namespace {

constexpr char const* logChannel = "AssetRef";

/// Null for a name that can match nothing.
char const* searchable(char const* name) {
    // A name of 127 characters passes and one of 128 becomes null, which the lookups below receive
    // in place of the name.
    return name && std::strlen(name) <= AssetRef::maxNameLength ? name : nullptr;
}

} // namespace

AssetRef::AssetRef(datamng::ExtPtr<AssetRoot> const& asset) : _asset(asset), _root(asset.getChecked()) {}

AssetRef::~AssetRef() {
    // The handler's destructor takes itself off the network, so it has to run while the network
    // still exists. Left to the destruction of members, it would run after this body, when a
    // clone's data is already destroyed.
    _animEventHandler.reset();
    if (_isClone) {
        datainstance::destroy(_root);
    }
}

AssetRoot* AssetRef::getAssetData() const {
    if (!_root) {
        OVS_LOG_ERROR(logChannel) << "Asset " << _fileName() << " isn't loaded";
    }
    return _root;
}

AssetRef* AssetRef::clone() const {
    AssetRoot* const copy = datainstance::clone(_root);
    // Only a loaded asset whose copy came out null counts as a failure. Without a `_root` there is
    // nothing to copy, and the caller still gets a reference, on which operations log that the
    // asset isn't loaded.
    if (_root && !copy) {
        return nullptr;
    }
    auto* const reference = new AssetRef(_asset);
    // The constructor has pointed `_root` at the shared data. Both fields must change together,
    // because `_isClone` is what makes the destructor destroy `_root`.
    reference->_root = copy;
    reference->_isClone = true;
    // Copied links start without a particle, and `play` and `stop` would skip them until their
    // effects are made here.
    if (copy) {
        copy->data->createVfxLinks();
    }
    return reference;
}

void AssetRef::deleteInst() {
    if (!_isClone) {
        OVS_LOG_ERROR(logChannel) << "deleteInst(): asset " << _fileName() << " isn't a clone";
        return;
    }
    // The object is gone after this, so neither this method nor its caller may touch the reference
    // again.
    delete this;
}

char const* AssetRef::getMeshName() const {
    return getAssetData() ? _fileName() : nullptr;
}

gfx::SceneNode* AssetRef::getRoot() const {
    return getAssetData() ? _root->mesh->root : nullptr;
}

gfx::SceneNode* AssetRef::findNode(char const* name) const {
    return getAssetData() ? _root->mesh->findNode(searchable(name)) : nullptr;
}

gfx::camera::SceneCamera* AssetRef::findSceneCamera(char const* name) const {
    // An asset without a camera table gives null without logging, just like a name that isn't
    // found.
    return getAssetData() && _root->data->cameras ? _root->data->cameras->find(searchable(name)).item()
                                                  : nullptr;
}

void AssetRef::setSubMeshVisibility(char const* name, bool visible) {
    if (!getAssetData()) {
        return;
    }
    if (mesh::SubMesh* const subMesh = _root->mesh->findSubMesh(searchable(name))) {
        subMesh->setVisible(visible);
    } else {
        OVS_LOG_ERROR(logChannel) << "No submesh with name " << name << " found in asset " << _fileName();
    }
}

void AssetRef::hideAllSubMeshes() {
    if (getAssetData()) {
        for (mesh::SubMesh& subMesh : _root->mesh->subMeshes) {
            subMesh.setVisible(false);
        }
    }
}

bool AssetRef::tryAnimTransition(char const* state) {
    anim::Network* const network = _network();
    return network && network->tryTransition(state);
}

void AssetRef::setAnimState(char const* state) {
    if (anim::Network* const network = _network()) {
        network->setState(state);
    }
}

bool AssetRef::hasAnimState(char const* state) const {
    if (anim::Network* const network = _network()) {
        for (anim::StateMachineNode const& machine : network->stateMachines) {
            if (machine.findState(state)) {
                return true;
            }
        }
    }
    return false;
}

char const* AssetRef::getCurrentAnimState(int machineIndex) const {
    anim::Network* const network = _network();
    if (!network) {
        return nullptr;
    }
    int index = 0;
    for (anim::StateMachineNode const& machine : network->stateMachines) {
        // Counts along with the loop: for index 1, the first machine compares 0 and moves on, and
        // the second compares 1 and is returned. A negative index matches no machine and ends in
        // the warning, where -1 prints as a huge unsigned number.
        if (index++ == machineIndex) {
            return machine.currentStateName();
        }
    }
    OVS_LOG_WARNING(logChannel) << "getCurrentAnimState(): incorrect state machine index "
                                << static_cast<unsigned>(machineIndex);
    return nullptr;
}

unsigned AssetRef::getAnimStateMachinesCount() const {
    anim::Network const* const network = _network();
    return network ? network->stateMachines.size() : 0;
}

unsigned AssetRef::getAnimStateMachineIndex(char const* state) const {
    anim::Network* const network = _network();
    if (!network) {
        return 0;
    }
    unsigned index = 0;
    for (anim::StateMachineNode const& machine : network->stateMachines) {
        if (machine.findState(state)) {
            return index;
        }
        ++index;
    }
    OVS_LOG_WARNING("Anim") << "getAnimStateMachineIndex(): cannot find state " << state;
    // This is also the index of the first machine. A caller that must tell the two apart can ask
    // `hasAnimState` first.
    return 0;
}

void AssetRef::setAnimRate(float rate) {
    if (anim::Network* const network = _network()) {
        // The rate is kept in the network, so it changes for every reference that shares this
        // data, but not for clones.
        network->rate = rate;
    }
}

float AssetRef::getAnimRate() const {
    anim::Network const* const network = _network();
    return network ? network->rate : -1;
}

LuaAnimEventHandler* AssetRef::getLuaAnimEventHandler() {
    anim::Network* const network = _network();
    if (network && !_animEventHandler) {
        // The handler subscribes to the network when it is constructed, so it is made only on
        // demand. Later calls return the same one, with the functions registered so far.
        _animEventHandler = std::make_unique<LuaAnimEventHandler>(*network);
    }
    return _animEventHandler.get();
}

char const* AssetRef::_fileName() const {
    char const* const name = _asset.getFileName();
    return name ? name : "";
}

anim::Network* AssetRef::_network() const {
    if (!getAssetData()) {
        return nullptr;
    }
    if (!_root->mesh->network) {
        OVS_LOG_ERROR(logChannel) << "Asset " << _fileName() << " doesn't have anim network";
    }
    return _root->mesh->network;
}

AssetData const* AssetRef::_dataWithVfx() const {
    // Null has two causes: an asset that isn't loaded, which has been logged by now, and one
    // without links, which stays silent. Callers treat both as nothing to do.
    return getAssetData() && _root->data->vfxLinks ? _root->data : nullptr;
}

void AssetRef::_forAllVfx(VfxAction action) {
    if (AssetData const* const data = _dataWithVfx()) {
        for (VfxLink* link : data->allVfxLinks()) {
            (link->*action)();
        }
    }
}

void AssetRef::_forVfxOnNode(char const* node, VfxAction action) {
    AssetData const* const data = _dataWithVfx();
    if (!data) {
        return;
    }
    if (VfxLink* const link = data->vfxLinks->find(searchable(node)).item()) {
        (link->*action)();
    } else {
        OVS_LOG_ERROR(logChannel) << "Failed to find vfxLink for node " << node << " in " << _fileName();
    }
}

void AssetRef::_forVfxOfType(char const* emitter, Match match, VfxAction action) {
    AssetData const* const data = _dataWithVfx();
    if (!data) {
        return;
    }
    bool found = false;
    for (VfxLink* link : data->allVfxLinks()) {
        std::string_view const name = link->emitterName;
        // With links named "fire" and "fire_big", the emitter "fire" reaches only the first as a
        // whole name, but both as a prefix. The comparison is case-sensitive.
        if (emitter && (match == Match::Whole ? name == emitter : name.starts_with(emitter))) {
            (link->*action)();
            found = true;
        }
    }
    if (!found) {
        OVS_LOG_ERROR(logChannel) << "Failed to find any vfxLink with "
                                  << (match == Match::Whole ? "emitter " : "prefix ") << emitter << " in "
                                  << _fileName();
    }
}

} // namespace asset
