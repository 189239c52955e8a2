-- The three-dimensional scene: the island, the rival who stands on it, the camera and the particles.

Stage = class()

local CHEST_HEIGHT = 1.4
local CHEST_RADIUS = 0.25

function Stage:construct()
    local assets = asset.AssetManager.instance()
    self.island = assets:getAsset("assets/island")
    self.warden = assets:getAsset("assets/warden")
    assets:addToScene(self.island, asset.SCENE_ID_SCENE, true)
    assets:addToScene(self.warden, asset.SCENE_ID_CHAR, true)

    self.gemGlow = vfx.Particle.create("glow_trail") or fatalError("The particle effects are missing")
    asset.attach(self.gemGlow:getRoot(), self.warden:findNode("gem"))

    -- An orb that meets this area raises "onRivalHit" in its listener.
    self.target = target.Target.new_local()
    self.target:addArea(self.warden:getRoot(), vector3(0, CHEST_HEIGHT, 0), CHEST_RADIUS, 0, "onRivalHit")
end

function Stage:useCamera(name)
    cam.GameCamera.instance():stopAllShake()
    cam.GameCamera.instance():set(self.island:findSceneCamera(name))
end

function Stage:shake(amplitude)
    cam.GameCamera.instance():startShaker(luax.Table({ time = 0.35, amplitude = amplitude, count = 4, rotate = 0 }))
end

-- Blends into an animation state where the network has a way there, and else cuts to it.
function Stage:animate(state)
    if not self.warden:tryAnimTransition(state) then
        self.warden:setAnimState(state)
    end
end

-- These two give pixels.
function Stage:chestPosition()
    return self.target:getAreaCenter(0)
end

function Stage:gemPosition()
    return ap.UCSToScreen(asset.getScreenPos(self.warden:findNode("gem"), vector3(0, 0, 0)))
end

function Stage:showHit(weight)
    local sparks = vfx.Particle.create("spark_burst")
    asset.setPos(sparks:getRoot(), vector3(0, CHEST_HEIGHT, 1))
    asset.scale(sparks:getRoot(), 0.4 + 0.3 * weight)
    sparks:playAndForget(nil)
    self:animate("hurt")
    self:shake(0.03 * weight)
end

function Stage:close()
    self.gemGlow:destroy()
    self.target:clearAll()
    asset.AssetManager.instance():deleteAssetRef(self.island)
    asset.AssetManager.instance():deleteAssetRef(self.warden)
end
