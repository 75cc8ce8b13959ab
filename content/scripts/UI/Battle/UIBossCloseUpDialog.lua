-- Announces a boss with its portrait and name. The large panel, which veils the field, holds the game meanwhile.
UIBossCloseUpDialog = {}

local SECONDS = 1.6
local BIRTH_SECONDS = 0.6 -- a wave announces its boss this long before it stands

local holdsPause

local function SlideIn(root, path, fromX)
    local part = Panel.Find(root, path).Transform
    local place = part.LocalPosition
    part.LocalPosition = place + Engine.Vec3(fromX, 0, 0)
    Engine.Tween.LocalMove(part, place, 0.35):SetEase("OutCubic"):SetUnscaled()
end

-- The Monster row. Nil while the boss isn't on the field: the battle may still have the row of the one before.
local function PresentBoss()
    local boss = Battle.Manager().bossMonsterData
    local entities = LumoFramework.InjectorFactory.GetInstanceInLua("EntityManager")
    for _, enemy in ipairs(boss and entities:GetEntityGroup(EntityType.Enemy) or {}) do
        if enemy.ActorData.ID == boss.ActorId then
            return boss
        end
    end
end

local function Introduce(root)
    local boss = PresentBoss()
    if not boss then
        return false
    end
    Panel.SetText(root, "Window/Name", CommonUtil.Text(boss.BossDescription))
    SlideIn(root, "Window/Name", 700)
    SlideIn(root, "Window/Portrait", -400)
    -- Last, since it throws for a boss without a portrait, who then keeps the template's.
    local portrait = Panel.Find(root, "Window/Portrait", Engine.Image)
    portrait.Sprite = Panel.Sprite("Boss_" .. boss.ActorId) or portrait.Sprite
    return true
end

function UIBossCloseUpDialog.Awake(root, panel)
    holdsPause = root:GetComponent(Engine.Image) ~= nil
    if holdsPause then
        GameLogic.SetPause(true)
    end
    if Battle.Manager().LevelFinish then -- a run that was resumed after its boss
        Panel.Find(root, "Window"):SetActive(false)
        return Panel.CloseAfter(panel, 0.01)
    end
    Panel.CloseAfter(panel, SECONDS)

    SlideIn(root, "Window/Kind", 500)
    if not Introduce(root) then
        Panel.After(panel, BIRTH_SECONDS, function()
            Introduce(root)
        end)
    end
end

function UIBossCloseUpDialog.OnDestroy()
    if holdsPause then
        GameLogic.SetPause(false)
    end
end
