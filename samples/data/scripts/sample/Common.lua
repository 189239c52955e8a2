-- Small helpers that the other files share.

-- The engine's vectors have no constructor with arguments.
function vector2(x, y)
    local vector = math.Vector2.new_local()
    vector.x, vector.y = x, y
    return vector
end

function vector3(x, y, z)
    local vector = math.Vector3.new_local()
    vector.x, vector.y, vector.z = x, y, z
    return vector
end

-- The art is made for a screen that is 1280 pixels wide.
function artScale()
    return ap.UCSToScreen(vector2(1, 1)).x / 1280
end

function playSound(event)
    gm.MusicController.get():fireEvent(event)
end

-- Shows a movie over the whole screen. Gives the reference, which the caller deletes, and its instance.
function showMovie(name, level)
    local reference = swf.FlashRef:new(name)
    local movie = reference:getFlashInstance() or fatalError("The movie " .. name .. " is missing")
    reference:setLevel(level)
    movie:setRect(0, 0, 1, 1)
    return reference, movie
end

-- Gives an action point a glowing tail. `color` is { red, green, blue }.
function addTrail(point, color)
    local tint = gfx.Color.new_local(color[1], color[2], color[3], 1)
    ap.Manager.instance():setPointTrail(point, ap.APT_RECT, "Textures/ribbon.tex", 0.4, tint)
end

-- Sends an action point into the depth of the screen or out of it, drawn as `flight.movie`. `from` and `to` are pixels.
function launch(point, flight)
    local points = ap.Manager.instance()
    local onArrival = luax.Object(flight.onArrival)
    points:setComponentToActionPoint(point, ap.ShootPhysicZ.create(flight.from, flight.to, flight.seconds,
        flight.fromDepth, flight.toDepth, onArrival))
    points:setComponentToActionPoint(point, ap.drawing.ScaleFlashDrawing.createZ(flight.movie, artScale(),
        "grow", "-grow", nil, "spin", flight.fromDepth, flight.toDepth))
end

-- The value of "-name=value" on the command line, or nil.
function getOption(name)
    local commandLine = ovs.App:getCommandLine()
    local prefix = "-" .. name .. "="
    for index = 0, commandLine:GetNArg() - 1 do
        local argument = commandLine:GetArg(index)
        if argument:sub(1, #prefix) == prefix then
            return argument:sub(#prefix + 1)
        end
    end
end

-- The host and the port number of "host:port". Anything else gives nil.
function splitAddress(address)
    local host, port = (address or ""):match("^(.+):(%d+)$")
    return host, tonumber(port or "")
end
