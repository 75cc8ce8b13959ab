-- Logging in again has failed, and the client has stopped trying. Data: the reason.
UIReloginTip = {}

local NO_ANSWER = "Net Error" -- the one reason that compiled code doesn't translate

local root

function UIReloginTip.Awake(rect, panel)
    root = rect
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.OnClick(panel, "Window/Ok", function()
        panel:Close(true)
        Panel.PostEvent(GameCommandEvent.GameUserReLoginEvent)
    end)
    Net.On("GameLogin", function() -- the space key reconnects too
        panel:Close(true)
    end, panel)
    Panel.PopIn(root)
end

function UIReloginTip.SetData(data)
    Panel.SetText(root, "Window/Message", data[1] == NO_ANSWER and CommonUtil.Text(620001) or data[1])
end
