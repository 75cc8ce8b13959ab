-- The scripts' side of a battle: starting one, and showing how it ended. Compiled code does all between.
Battle = { TutorialStageId = 10100, TestDriveStageId = 90102 }

local Prefs = LumoFramework.UPlayerPrefs
local UIManager = LumoFramework.UIManager
local REPORT_OPCODE = 1112
local REWARD_ICONS = { "Coin", "Ingot", "Energy" } -- by item id

local function Instance(name)
    return LumoFramework.InjectorFactory.GetInstanceInLua(name)
end

function Battle.Manager()
    return LuaHelper.GetBattleManager()
end

function Battle.Skills()
    return Instance("SkillManager")
end

function Battle.Signal(name)
    Instance(name):Dispatch()
end

-- Asks the server for a stage; its answer enters the battle. `testTankId` is for a test drive.
function Battle.Start(stageId, testTankId)
    Battle.Signal("LumoFramework.BattleClearInGameDataSignal")
    local manager = Battle.Manager()
    manager.TestTankID = testTankId or -1
    local tankIds = {}
    for index, tank in ipairs(TeamModel.GetCurrentTanks()) do
        tankIds[index] = tank.tankId
    end
    manager.TankRecordString = table.concat(tankIds, ",")
    manager.EquipRecordString, manager.TankAttrRecordString = "", ""
    Prefs.SetInt("LastStayTeamIndex", 1)
    Net.Send("Challenge", { stageId = stageId })
end

-- The tutorial until it has been won.
function Battle.NextStageId()
    return Prefs.GetBool("Newbie_Battle_1", false) and PlayerModel.mainStageId or Battle.TutorialStageId
end

function Battle.StartIdle()
    Battle.Signal("LumoFramework.BattleClearInGameDataSignal")
    Net.Send("AskHookState")
end

-- Only the first call of a process asks: the question clears a run that can't be resumed.
local askedToResume = false
function Battle.OfferToResume()
    if not askedToResume and CommonUtility.HasArchive() then
        Panel.Show("prefab_UIContinueGame")
    end
    askedToResume = true
end

local function ShowDefeat()
    Panel.Show("prefab_UIGameDefeatedDialog")
end

-- The dialog has made an empty item for each reward. Only trials are rated; another win shows all stars.
local function FillResult(root, result)
    local items = Panel.Find(root, "Window/Rewards").Transform
    for index, reward in ipairs(result.rewardList) do
        local item = items:GetChild(index - 1)
        Panel.Find(item, "Icon", Engine.Image).Sprite = Panel.Sprite(REWARD_ICONS[reward.rewardId] or "Chest")
        Panel.SetText(item, "Amount", CommonUtil.ToBigNumber(reward.rewardNum))
    end
    for star = result.star > 0 and result.star or 3, 2 do
        Panel.Find(root, "Window/Star" .. star, Engine.Image).Color = "#00000030"
    end
end

Net.On("BattleResult", function(result, body)
    Battle.Manager().HasRevNormalBattleReport = true
    if result.result ~= 1 then
        return ShowDefeat()
    end
    UIManager.ShowUI("prefab_UIGameResultDialog", LumoFramework.UIOpenType.Stack, function(panel)
        FillResult(panel.Transform, result)
    end, { BattleReportResult.Parse(body) })
    if not GameLogic.Paused then -- leaving the battle gives exactly one pause back
        GameLogic.SetPause(true)
    end
end)

-- A refused report would leave the player on an empty field.
Net.On("Refusal", function(refusal)
    if refusal.requestId == REPORT_OPCODE then
        ShowDefeat()
    end
end)
