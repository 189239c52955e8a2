for name, helper in pairs(lua_math_helper) do
    if math[name] ~= nil then
        print("Error: math table already have item " .. name)
    else
        math[name] = helper
    end
end
