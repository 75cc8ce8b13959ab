-- The account has logged in elsewhere. The client stays offline until the player asks to take it back.
UILogOutTip = {}

function UILogOutTip.Awake(root, panel)
    GameLogic.SetPause(true) -- it may cover a fight, which can't be steered meanwhile
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.CloseOnClick(panel, "Window/Ok")
    Panel.PopIn(root)
end

-- Whoever closes it with the back key wants to play on too, and has no other way to say so.
function UILogOutTip.OnClose()
    Panel.PostEvent(GameCommandEvent.GameUserReLoginEvent)
end

function UILogOutTip.OnDestroy()
    GameLogic.SetPause(false)
end
