/*
 * Gives scripts the namespace `asset`: the manager that loads assets and hands out references, the
 * references with their animation, mesh and effect controls, and functions that move scene nodes.
 * A script loads through `AssetManager`, gets an `AssetRef` from `getAsset` and reaches nodes
 * through `getRoot` or `findNode`. It then passes those nodes to the free functions, which also
 * tell where a point of a node lies on the screen.
 */
#include "asset/AssetManager.h"
#include "asset/LuaAnimEventHandler.h"
#include "game/cam/GameCamera.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;
using asset::AssetManager;
using asset::AssetRef;
using asset::LuaAnimEventHandler;
using gfx::SceneNode;

namespace {

// References are the script's to give back, so those that it forgets go with its state.

Adopted getAsset(AssetManager& manager, char const* name) {
    // The result of the manager is wrapped before it reaches Lua, because a bare pointer would not
    // tell that the script now has a reference to give back.
    return toScript(manager.getAsset(name));
}

// A clone is a further reference, so it is handed over in the same way as one from `getAsset` and
// has to be given back separately.
Adopted cloneAsset(AssetRef const& reference) {
    return toScript(reference.clone());
}

/// In fractions of the screen, which a point outside it exceeds. Nothing while there is no camera.
std::optional<math::Vector2> getScreenPos2(SceneNode const& node, math::Vector3 const& point) {
    // The instance is checked on each call, since scripts may ask before the game camera exists or
    // after it has gone.
    if (!cam::GameCamera::instance()) {
        return std::nullopt;
    }
    cam::Camera const& camera = *cam::GameCamera::instance()->getCamera();
    // The point is given in the node's own space. The world matrix takes it into the world first,
    // and the camera then projects that; the depth of the result is dropped. The matrix is used as
    // it stands, so a node that has moved needs an up-to-date one.
    math::Vector3 const onScreen = camera.project(math::transformPoint(point, node.getWorldMatrix()));
    return math::Vector2(onScreen.x, onScreen.y);
}

std::optional<math::Vector2> getScreenPos(SceneNode const& node, math::Vector3 const& point) {
    std::optional<math::Vector2> const position = getScreenPos2(node, point);
    if (!position) {
        return std::nullopt;
    }
    // Each axis is clamped by itself, so (1.25, 0.4) becomes (1, 0.4) on the right edge. A script
    // that has to know whether the point is outside uses `getScreenPos2`.
    return math::Vector2(std::clamp(position->x, 0.0f, 1.0f), std::clamp(position->y, 0.0f, 1.0f));
}

void attach(SceneNode& node, SceneNode& parent) {
    // The world matrix depends on the parent, so it is refreshed at once, but only when the node
    // was really attached.
    if (node.attachTo(parent)) {
        node.updateWorldMatrix();
    }
}

// The refresh follows the detaching, so that the matrix is worked out without the former parent.
void detach(SceneNode& node) {
    node.detach();
    node.updateWorldMatrix();
}

// Kept apart from the registrar, which passes it to `with`. `cloneAsset` stands in for the member
// `clone` so that Lua receives an adopted reference.
void describeReference(Class<AssetRef>& reference) {
    reference.method<&AssetRef::tryAnimTransition, NilAllowed>("tryAnimTransition")
        .method<&AssetRef::setAnimState, NilAllowed>("setAnimState")
        .method<&AssetRef::getCurrentAnimState>("getAnimState")
        .method<&AssetRef::hasAnimState, NilAllowed>("hasAnimState")
        .method<&AssetRef::setAnimRate>("setAnimRate")
        .method<&AssetRef::getAnimRate>("getAnimRate")
        .method<&AssetRef::getAnimStateMachinesCount>("getAnimStateMachinesCount")
        .method<&AssetRef::getAnimStateMachineIndex, NilAllowed>("getAnimStateMachineIndex")
        .method<&AssetRef::getMeshName>("getMeshName")
        .method<&AssetRef::setSubMeshVisibility, NilAllowed>("setSubMeshVisibility")
        .method<&AssetRef::hideAllSubMeshes>("hideAllSubMeshes")
        .method<&AssetRef::findSceneCamera, NilAllowed>("findSceneCamera")
        .method<&AssetRef::getRoot>("getRoot")
        .method<&AssetRef::findNode, NilAllowed>("findNode")
        .method<&AssetRef::getLuaAnimEventHandler>("getLuaAnimEventHandler")
        .method<&cloneAsset>("clone")
        .method<&AssetRef::deleteInst>("deleteInst")
        .method<&AssetRef::playAllVfx>("playAllVfx")
        .method<&AssetRef::stopAllVfx>("stopAllVfx")
        .method<&AssetRef::playVfxOnNode, NilAllowed>("playVfxOnNode")
        .method<&AssetRef::stopVfxOnNode, NilAllowed>("stopVfxOnNode")
        .method<&AssetRef::playVfxByType, NilAllowed>("playVfxByType")
        .method<&AssetRef::stopVfxByType, NilAllowed>("stopVfxByType")
        .method<&AssetRef::playVfxByTypePrefix, NilAllowed>("playVfxByTypePrefix")
        .method<&AssetRef::stopVfxByTypePrefix, NilAllowed>("stopVfxByTypePrefix");
}

// `SceneNode` is registered without methods, so scripts write `asset.setPos(node, position)` and
// not `node:setPos(position)`. The lambdas also settle the exact parameter types that a script has
// to supply.
void addNodeFunctions(Namespace& asset) {
    asset.function("getPos", [](SceneNode const& node) { return node.getPos(); })
        .function("setPos", [](SceneNode& node, math::Vector3 const& position) { node.setPos(position); })
        .function("setLookAt", [](SceneNode& node, math::Vector3 const& target) { node.setLookAt(target); })
        .function("scale", [](SceneNode& node, float factor) { node.scale(factor); })
        .function("rotateX", [](SceneNode& node, float degrees) { node.rotateX(degrees); })
        .function("rotateY", [](SceneNode& node, float degrees) { node.rotateY(degrees); })
        .function("rotateZ", [](SceneNode& node, float degrees) { node.rotateZ(degrees); })
        .function<&getScreenPos>("getScreenPos")
        .function<&getScreenPos2>("getScreenPos2")
        .function<&attach>("attach")
        .function<&detach>("detach")
        .function("orientYBy", [](SceneNode& node, math::Vector3 const& up,
                                  math::Vector3 const& hint) { node.orientYBy(up, hint); })
        .function("getL2W", [](SceneNode const& node) { return node.getWorldMatrix(); });
}

} // namespace

void registerAssetBindings(lua_State* state) {
    // The class is empty but gives nodes a type in Lua, by which they can be passed from an
    // `AssetRef` to the functions below.
    Namespace(state, "gfx").emptyClass<SceneNode>("SceneNode");

    Namespace assets(state, "asset");
    assets.beginClass<LuaAnimEventHandler>("LuaAnimEventHandler")
        .method<&LuaAnimEventHandler::registerListener, NilAllowed>("registerListener")
        .method<&LuaAnimEventHandler::unregisterListener, NilAllowed>("unregisterListener");

    // `getAsset` is the free function above and not the member, so that its result is adopted; the
    // other entries are the manager's own members.
    assets.beginClass<AssetManager>("AssetManager")
        .singleton("instance")
        .method<&AssetManager::load, NilAllowed>("load")
        .method<&AssetManager::unload, NilAllowed>("unload")
        .method<&getAsset, NilAllowed>("getAsset")
        .method<&AssetManager::deleteAssetRef, NilAllowed>("deleteAssetRef")
        .method<&AssetManager::addToScene, NilAllowed>("addToScene")
        .method<&AssetManager::removeFromScene, NilAllowed>("removeFromScene");

    assets.beginClass<AssetRef>("AssetRef").with(describeReference);

    addNodeFunctions(assets);
    assets.constant("SCENE_ID_SCENE", asset::SCENE_ID_SCENE)
        .constant("SCENE_ID_CHAR", asset::SCENE_ID_CHAR)
        .constant("SCENE_ID_LAST", asset::SCENE_ID_LAST);
}
