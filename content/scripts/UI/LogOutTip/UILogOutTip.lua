-- The account has logged in elsewhere. The client stays offline until the player asks to take it back.
UILogOutTip = {}

function UILogOutTip.Awake(root, panel)
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.OnClick(panel, "Window/Ok", function()
        panel:Close(true)
        Panel.PostEvent(GameCommandEvent.GameUserReLoginEvent)
    end)
    Panel.PopIn(root)
end
