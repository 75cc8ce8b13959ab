-- The account has logged in elsewhere. The client stays offline until the player asks to take it back.
UILogOutTip = {}

local holdsPause = false

-- Nobody can steer below it. A fight that is only being entered is held once it has begun, since the entry gives back a
-- pause.
local function HoldTheFight(panel)
    if GameLogic.BattleState == EBattleState.Fighting then
        GameLogic.SetPause(true)
        holdsPause = true
    else
        Panel.After(panel, 0.1, function()
            HoldTheFight(panel)
        end)
    end
end

function UILogOutTip.Awake(root, panel)
    HoldTheFight(panel)
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.CloseOnClick(panel, "Window/Ok")
    Panel.PopIn(root)
end

-- The player takes the account back.
function UILogOutTip.OnClose()
    Panel.PostEvent(GameCommandEvent.GameUserReLoginEvent)
end

function UILogOutTip.OnDestroy()
    if holdsPause then
        GameLogic.SetPause(false)
    end
end
