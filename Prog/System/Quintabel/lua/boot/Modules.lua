local imported = {}

-- Runs a file of the script folder in the globals table, once for each state, so scripts may import each other.
-- False when it cannot be read or compiled. The host passes the `chunk` that it has compiled already.
function loadAndImport(name, chunk)
    if not imported[name] then
        chunk = chunk or lua.loadModule(name)
        if not chunk then
            return false
        end
        imported[name] = true
        chunk(name)
    end
    return true
end
