-- The waiting mask. It takes all touches at once, but shows itself only when the answer is slow.
UIToastLoadingPanel = {}

local PATIENCE_SECONDS = 0.3
local FOREVER = -1

function UIToastLoadingPanel.Awake(root)
    LuaHelper.SetTimer(PATIENCE_SECONDS, function()
        if IsNull(root) then
            return
        end
        Panel.Find(root, "Window"):SetActive(true)
        Engine.Tween.LocalRotate(Panel.Find(root, "Window/Spinner"), Engine.Vec3(0, 0, -360), 0.9)
            :SetEase("Linear"):SetLoops(FOREVER):SetUnscaled()
    end)
end
