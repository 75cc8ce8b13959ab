-- One free spin of a wheel with six prizes. Data: a StageGateStoreLuaData, or nothing.
UIInGameTurntableDialog = {}

local Text = CommonUtil.Text

local root, self

-- A prize has an Icon and a Label for its sector, a Name for the winner, and Grant.
local function Coins(amount)
    return { Icon = "Token", Label = amount, Name = Text(2046, amount), Grant = function()
        Battle.Manager().CurGold = Battle.Manager().CurGold + amount
    end }
end

local function Repair()
    return { Icon = "Wrench", Label = Text(2045), Name = Text(1805), Grant = function()
        Battle.Repair(0.5)
    end }
end

local function IsTeamWhole()
    local entities = LumoFramework.InjectorFactory.GetInstanceInLua("EntityManager")
    for _, tank in ipairs(entities:GetEntityGroup(EntityType.Hero)) do
        if tank.EntityHealth.LuaCurHP < tank.EntityHealth.LuaFullHP then
            return false
        end
    end
    return true
end

-- Coins, when the store has run out of skills.
local function Skill(offer)
    if not offer then
        return Coins(30)
    end
    local look = Battle.Skills():GetSkillLook(offer.PassiveSkillID)
    return { Icon = look.Icon, Label = Text(2044), Name = Text(look.Name) .. "\n" .. Text(look.Des), Grant = function()
        Battle.Skills():LearnSkill(offer.PassiveSkillID)
    end }
end

local function Spin(prizes)
    local won = Util.Random(1, #prizes + 1)
    Panel.Find(root, "Window/Spin", Engine.Button).Interactable = false
    Panel.Find(root, "Window/Wheel", UIRotate):Go(won - 1, function()
        -- Together with the close: a program that is killed before has given nothing, and the wheel is there again.
        Panel.OnClick(self, "Window/Ok", function()
            prizes[won].Grant()
            self:Close(true)
        end)
        Panel.SetText(root, "Window/Message", Text(2043, prizes[won].Name))
        Panel.Grow(Panel.Find(root, "Window/Wheel/Prize" .. won .. "/Icon").Transform, 1.6, 0.4)
        Panel.Find(root, "Window/Spin"):SetActive(false)
        Panel.Find(root, "Window/Ok"):SetActive(true)
    end)
end

function UIInGameTurntableDialog.Awake(rect, panel)
    root, self = rect, panel
    GameLogic.SetPause(true)
    Panel.PopIn(root)
end

function UIInGameTurntableDialog.SetData(data)
    local offers = Battle.Skills():RandomNpcSkill(data[1] and data[1].interactId or NpcDataList.DefaultStore)
    local fourth = IsTeamWhole() and Coins(75) or Repair()
    local prizes = { Skill(offers[1]), Coins(50), Skill(offers[2]), fourth, Skill(offers[3]), Coins(100) }
    for index, prize in ipairs(prizes) do
        Panel.SetSprite(root, "Window/Wheel/Prize" .. index .. "/Icon", prize.Icon)
        Panel.SetText(root, "Window/Wheel/Prize" .. index .. "/Label", prize.Label)
    end
    Panel.OnClick(self, "Window/Spin", function()
        Spin(prizes)
    end)
end

function UIInGameTurntableDialog.OnDestroy()
    GameLogic.SetPause(false)
end
