-- Announces a boss. The large panel, which has a child "Shade", holds the game meanwhile.
UIBossCloseUpDialog = {}

local holdsPause

function UIBossCloseUpDialog.Awake(root, panel)
    holdsPause = Util.Child(root, "Shade") ~= nil
    if holdsPause then
        GameLogic.SetPause(true)
    end
    Panel.PopIn(root)
    Panel.CloseAfter(panel, 1.4)
end

function UIBossCloseUpDialog.OnDestroy()
    if holdsPause then
        GameLogic.SetPause(false)
    end
end
