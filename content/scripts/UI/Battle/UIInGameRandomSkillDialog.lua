-- The pick of a level-up or a skill box. It can be rolled again: for free at first, then for an ad.
UIInGameRandomSkillDialog = {}

local REROLL_AD = 107

local root, self, show

local function IsFree(manager)
    return manager.CurRollFreeTime < manager.MaxRollFreeTime
end

local function Offer()
    local offers = Battle.Skills():RandomNormalSkill()
    if #offers == 0 then
        return Panel.CloseAfter(self, 0.01)
    end
    show(offers)
    local manager = Battle.Manager()
    local byAd = manager.CurGameWatchAdTime < LuaHelper.GetBattleLeftAdTime()
    Panel.Find(root, "Window/Action"):SetActive(IsFree(manager) or byAd)
    Panel.Find(root, "Window/Action/Video"):SetActive(not IsFree(manager))
end

local function Reroll(counter)
    local manager = Battle.Manager()
    manager[counter] = manager[counter] + 1
    manager.CurRollSkillTime = manager.CurRollSkillTime + 1
    Offer()
end

function UIInGameRandomSkillDialog.Awake(rect, panel)
    root, self = rect, panel
    GameLogic.SetPause(true)
    show = SkillCards.Bind(panel, "Window", function(offer)
        Battle.Skills():LearnSkill(offer.PassiveSkillID)
        panel:Close(true)
    end)
    Panel.OnClick(panel, "Window/Action", function()
        if IsFree(Battle.Manager()) then
            return Reroll("CurRollFreeTime")
        end
        Panel.WatchAd(panel, REROLL_AD, function()
            Reroll("CurGameWatchAdTime")
        end)
    end)
    Panel.PopIn(root)
    Offer()
end

-- A level can fill up while another dialog is open: that one stays in front, and the pick waits below it.
function UIInGameRandomSkillDialog.OnOpen()
    root:SetAsFirstSibling()
end

function UIInGameRandomSkillDialog.OnDestroy()
    GameLogic.SetPause(false)
end
