-- Logging in again has failed, and the client has stopped trying. Data: the reason.
UIReloginTip = {}

local NO_ANSWER = "Net Error" -- the one reason that compiled code doesn't translate
local RETRY_SECONDS = 5

local root

local function LogInAgain()
    Panel.PostEvent(GameCommandEvent.GameUserReLoginEvent)
end

-- A server that didn't answer may come back, so the player needn't ask for as long as this panel is there.
local function KeepTrying(panelRoot)
    LuaHelper.SetTimer(RETRY_SECONDS, function()
        if not IsNull(panelRoot) then
            LogInAgain()
            KeepTrying(panelRoot)
        end
    end)
end

function UIReloginTip.Awake(rect, panel)
    root = rect
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.CloseOnClick(panel, "Window/Ok")
    Net.On("GameLogin", function()
        panel:Close(true)
    end, panel)
    Panel.PopIn(root)
end

function UIReloginTip.SetData(data)
    Panel.SetText(root, "Window/Message", data[1] == NO_ANSWER and CommonUtil.Text(620001) or data[1])
    if data[1] == NO_ANSWER then
        KeepTrying(root)
    end
end

-- Also when the back key or a battle's end closes it: nothing else would ever try again.
function UIReloginTip.OnClose()
    if not NetResponse.IsConnected then
        LogInAgain()
    end
end
