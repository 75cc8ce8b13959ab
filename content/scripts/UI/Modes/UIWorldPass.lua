-- A world has been won: its picture leaves, and uncovers the next. Data: the old world's id and the new one's.
UIWorldPass = {}

local root, self

function UIWorldPass.Awake(rect, panel)
    root, self = rect, panel
    PlayerModel.IsUnlockNewWorld = false
    Panel.CloseOnClick(panel, "Window/Ok")
    Panel.PopIn(root)
end

function UIWorldPass.SetData(data)
    local old, new = Panel.Find(root, "Window/Old").Transform, Panel.Find(root, "Window/New").Transform
    Worlds.Show(old, data[1])
    Worlds.Show(new, data[2])
    Panel.SetSprite(new, "Tank", TankModel.PictureOf(TankModel.CurTankId))
    Panel.SetText(root, "Window/Message",
        CommonUtil.Text(2113, Panel.Find(old, "World", Engine.Text).Text, Panel.Find(new, "World", Engine.Text).Text))
    Engine.Tween.LocalMove(old, old.LocalPosition - Engine.Vec3(760, 0, 0), 0.5):SetDelay(1):SetUnscaled()
        :OnComplete(function()
            old.Object:SetActive(false)
        end)
end

-- A press beside the window.
function UIWorldPass.AnyClickDo()
    self:Close(true)
end
