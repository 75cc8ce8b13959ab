-- How models tell screens that something has changed. Keys are the constants below, or opcodes (see Net.On).
Events = {
    PlayerChanged = "PlayerChanged",
    TanksChanged = "TanksChanged",
    TankDropped = "TankDropped", -- with the transform of the picture that was dragged
    ArenaChanged = "ArenaChanged",
    LanguageChanged = "LanguageChanged",
    ConnectionChanged = "ConnectionChanged",
    Unanswered = "Unanswered", -- a request has timed out, or came before the login
    Unusable = "Unusable", -- a message doesn't decode, or asks for what there isn't; with its name
}

local listeners = {}

local function HasEnded(entry)
    return entry.owner ~= nil and IsNull(entry.owner)
end

local function Traceback(problem)
    return debug.traceback(tostring(problem), 2)
end

-- With an owner (a panel, any engine object) the listener ends when that is destroyed.
function Events.On(key, listener, owner)
    -- A new list, so that a running Emit goes on over the old one.
    local list = {}
    for _, entry in ipairs(listeners[key] or {}) do
        if not HasEnded(entry) then
            list[#list + 1] = entry
        end
    end
    list[#list + 1] = { call = listener, owner = owner }
    listeners[key] = list
end

-- A listener's error is logged, and the others still hear.
function Events.Emit(key, ...)
    for _, entry in ipairs(listeners[key] or {}) do
        if not HasEnded(entry) then
            local ok, message = xpcall(entry.call, Traceback, ...)
            if not ok then
                Util.LogError(message)
            end
        end
    end
end
