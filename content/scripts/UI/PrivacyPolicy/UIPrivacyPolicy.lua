-- The start-up waits here until the player agrees.
UIPrivacyPolicy = {}

function UIPrivacyPolicy.Awake(root, panel)
    Panel.OnClick(panel, "Window/Quit", Engine.System.Quit)
    Panel.OnClick(panel, "Window/Ok", function()
        panel:Close(true)
        Panel.PostEvent(GameCommandEvent.GameAcceptPrivacyEvent)
        LumoFramework.UPlayerPrefs.Save()
    end)
    Panel.PopIn(root)
end
