-- The back key at home asks before it quits.
UIGameExitTip = {}

function UIGameExitTip.Awake(root, panel)
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.CloseOnClick(panel, "Window/Ok")
    Panel.PopIn(root)
end
