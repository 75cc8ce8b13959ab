-- What each tank dealt, took and healed. The result dialog opens it without data. With the result of an arena fight
-- (1: won) it also lists the rival's tanks, and is the way home.
UIDamageRecord = {}

local Text = CommonUtil.Text
local ROWS = 3
-- Of the template: the window without its lists, a list's heading, and a row.
local FRAME_HEIGHT, HEADING_HEIGHT, ROW_HEIGHT = 380, 48, 80

-- The tabs, by the type that GetMaxCombatValue takes.
local MEASURES = {
    function(data) return data.NormalDamage + data.SkillDamage end,
    function(data) return data.TakeDamage end,
    function(data) return data.CureHealth end,
}

local root, self, arenaResult

-- Answers the list's height.
local function ShowList(path, tankIds, datas, measure, most)
    for index = 1, ROWS do
        local row, tankId = path .. "/Row" .. index, tankIds[index]
        Panel.Find(root, row):SetActive(tankId ~= nil)
        if tankId then
            local amount = MEASURES[measure](datas[tankId])
            Panel.SetSprite(root, row .. "/Picture", TankModel.PictureOf(tankId))
            Panel.SetText(root, row .. "/Name", Text(TankDataList.GetById(tankId).Name))
            Panel.SetText(root, row .. "/Amount", CommonUtil.ToBigNumber(amount))
            Panel.Find(root, row .. "/Bar/Fill", Engine.Image).FillAmount = amount / math.max(most, 1)
        end
    end
    return HEADING_HEIGHT + ROW_HEIGHT * math.min(#tankIds, ROWS)
end

-- Both sides are drawn to one scale.
local function Show(measure)
    for tab = 1, #MEASURES do
        Panel.Find(root, "Window/Tab" .. tab .. "/Chosen"):SetActive(tab == measure)
    end
    local manager = Battle.Manager()
    local most = math.max(manager:GetMaxCombatValue(measure, true), manager:GetMaxCombatValue(measure, false))
    local height = ShowList("Window/Own", manager:GetSelfTankList(), manager.HeroCombatDatas, measure, most)
    local rivals = Panel.Find(root, "Window/Rival")
    rivals:SetActive(arenaResult ~= nil)
    if arenaResult then
        rivals.Transform.AnchoredPosition =
            Panel.Find(root, "Window/Own").Transform.AnchoredPosition - Engine.Vec2(0, height)
        height = height
            + ShowList("Window/Rival", manager:GetOtherTankList(), manager.OppositeHeroCombatDatas, measure, most)
    end
    local window = Panel.Find(root, "Window").Transform
    window.SizeDelta = Engine.Vec2(window.SizeDelta.x, FRAME_HEIGHT + height)
end

local function ShowReward()
    local reward = arenaResult and ArenaModel.Rewards[1]
    Panel.Find(root, "Window/Reward"):SetActive(reward ~= nil)
    Panel.SetText(root, "Window/Reward/Amount", reward and "+" .. reward.rewardNum or "")
end

function UIDamageRecord.Awake(rect, panel)
    root, self = rect, panel
    UIEscManager.IsKillEsc = true -- it would open the pause dialog of a battle that is over
    for tab = 1, #MEASURES do
        Panel.OnClick(panel, "Window/Tab" .. tab, function()
            Show(tab)
        end)
    end
    Panel.OnClick(panel, "Window/Ok", function()
        panel:Close(true)
        if arenaResult then
            Battle.Signal("LumoFramework.BattleFinishSignal")
        end
    end)
    Events.On(Events.ArenaChanged, ShowReward, panel)
    Panel.PopIn(root)
end

function UIDamageRecord.SetData(data)
    arenaResult = data and data[1]
end

function UIDamageRecord.OnOpen()
    Panel.SetText(root, "Window/Title", Text(arenaResult == 1 and 1850 or arenaResult and 1852 or 2420))
    Panel.SetText(root, "Window/Ok/Label", Text(arenaResult and 1817 or 2426))
    Panel.SetText(root, "Window/Rival/Heading", arenaResult and Text(2425, ArenaModel.Rival.name) or "")
    ShowReward()
    Show(1)
    if arenaResult then
        BattleMusic.End(self, arenaResult == 1)
    end
end

function UIDamageRecord.OnDestroy()
    UIEscManager.IsKillEsc = false
end
