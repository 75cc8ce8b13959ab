-- What compiled code calls when something happens on the connection.
NetResponse = { IsConnected = false }

NetResponse.HandleMessage = Net.Receive

local function SetConnected(connected)
    NetResponse.IsConnected = connected
    Events.Emit(Events.ConnectionChanged)
end

local WAITING_MASK = "prefab_UIToastLoadingPanel"
local MASK_SECONDS = 15
local watchesMask = false

-- Time-outs stand still in a pause, and the back key can open the pause dialog under the mask that waits for one.
local function WatchMask(seenBefore)
    local mask = LumoFramework.UIManager.GetUI(WAITING_MASK)
    if mask and mask == seenBefore and GameLogic.Paused then
        LumoFramework.UIManager.CloseUI(WAITING_MASK, true)
    end
    LuaHelper.SetTimer(MASK_SECONDS, function()
        WatchMask(mask)
    end)
end

function NetResponse.SocketConnected()
    if not watchesMask then
        watchesMask = true
        WatchMask()
    end
    SetConnected(true)
end

function NetResponse.SocketDisConnect()
    SetConnected(false)
end
