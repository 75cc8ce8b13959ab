-- How models tell screens that something has changed. Keys are the constants below, or opcodes (see Net.On).
Events = {
    PlayerChanged = "PlayerChanged",
    TanksChanged = "TanksChanged",
    LanguageChanged = "LanguageChanged",
    ConnectionChanged = "ConnectionChanged",
}

local listeners = {}

-- With an owner (a panel, any engine object) the listener ends when that is destroyed.
function Events.On(key, listener, owner)
    -- A new list, so that a running Emit goes on over the old one.
    local list = {}
    for _, entry in ipairs(listeners[key] or {}) do
        if not (entry.owner and IsNull(entry.owner)) then
            list[#list + 1] = entry
        end
    end
    list[#list + 1] = { call = listener, owner = owner }
    listeners[key] = list
end

-- A listener's error is logged, and the others still hear.
function Events.Emit(key, ...)
    for _, entry in ipairs(listeners[key] or {}) do
        if not (entry.owner and IsNull(entry.owner)) then
            local ok, message = xpcall(entry.call, debug.traceback, ...)
            if not ok then
                Util.LogError(tostring(message))
            end
        end
    end
end
