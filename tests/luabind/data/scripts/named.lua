loads = (loads or 0) + 1
seesGlobals = class ~= nil
