-- The scripts' side of a battle's start. Compiled code does all up to the report, whose answer is BattleOutcome's.
Battle = { TutorialStageId = 10100, ArenaStageId = 80101, TestDriveStageId = 90102 }

local Prefs = LumoFramework.UPlayerPrefs
local CHALLENGE_OPCODE = 1110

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

-- The listener stays for as long as the process.
function Battle.OnSignal(name, listener)
    Instance(name):AddListener(listener)
end

-- Every living tank of the team gains that share of its full health. Below 0 it is a toll, which leaves each the last
-- point: with none it would neither die nor be hit.
function Battle.Repair(share)
    for _, tank in ipairs(Instance("EntityManager"):GetEntityGroup(EntityType.Hero)) do
        local health = tank.EntityHealth
        local before = health.LuaCurHP
        if before > 0 then
            health.CurHP = math.max(math.floor(before + share * health.LuaFullHP + 0.5), 1)
            health:BleedText({ Damage = before - health.LuaCurHP })
            tank.healthView:UpdateUI()
            if share > 0 then
                LuaHelper.SpawnFromPool("prefab_FX_Repair", tank.CenterTransform)
            end
        end
    end
end

-- The player can ask for a second thing before the first is answered: the back key and a time-out both take the waiting
-- mask away. Compiled code enters every stage that arrives, so a stage goes before all else.
local awaited -- the name of the answer that is to lead somewhere
local preparedStageId -- false once its record has come

-- The home screen stays while the idle mode's map loads, and a dialog that was loading opens over the map.
local function IsIdling()
    return Instance("HookManager").hooking
end

-- The shop has a test drive to offer, and a revive dialog opens it in the middle of a battle.
local function IsFighting()
    return Battle.Manager().CurStageReocrd ~= nil and not LumoFramework.UIManager.GetUI("prefab_UIHome")
end

-- Sends a request whose answer leads away from the home screen, unless something else has come between.
function Battle.AskToEnter(request, answer)
    awaited = answer
    Net.Send(request)
end

-- What the answer to `AskToEnter` does.
function Battle.EnterOn(answer, enter)
    Net.On(answer, function(message)
        if awaited == answer then
            awaited = nil
            enter(message)
        end
    end)
end

local function Prepare(stageId, testTankId)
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

    -- The arena reads no team, and would build the last one. Its tanks use their skills by themselves.
    manager.IsPVPCombat = stageId == Battle.ArenaStageId
    UIGameSkill.SetControl(not manager.IsPVPCombat)
    if manager.IsPVPCombat then
        CommonUtil.SharedData(ModelConst.PLAYER_DATA).TankDatas = {}
    end
end

-- Asks the server for a stage; its answer enters the battle. `testTankId` is for a test drive. Only from home.
function Battle.Start(stageId, testTankId)
    if IsIdling() or IsFighting() then
        return
    end
    Prepare(stageId, testTankId)
    awaited, preparedStageId = nil, stageId
    Net.Send("Challenge", { stageId = stageId })
end

-- Scripts hear it before compiled code does, which only logs a stage that the tables lack, and passes over the one that
-- is being fought. A late one can find the player anywhere.
Net.On("StageRecord", function(record)
    local manager = Battle.Manager()
    if not manager.StageWorldData:GetStageData(record.stageId) then
        return Events.Emit(Events.Unusable, "StageRecord")
    end
    if preparedStageId ~= nil and preparedStageId ~= record.stageId and not manager:IsFighting(record.stageId) then
        Prepare(record.stageId, record.stageId == Battle.TestDriveStageId and TankModel.OneToTry() or nil)
    end
    awaited, preparedStageId = nil, false
end)

-- The tutorial until it has been won.
function Battle.NextStageId()
    return Prefs.GetBool("Newbie_Battle_1", false) and PlayerModel.mainStageId or Battle.TutorialStageId
end

-- The answer to a login that was under way during the win still tells of a player without it.
Net.On("BattleResult", function(result)
    if result.result == 1 and result.challengeStageId == Battle.TutorialStageId then
        Prefs.SetBool("Newbie_Battle_1", true)
    end
end)

-- The start-up sends a new player straight into the tutorial, with no screen to go back to. Should the stage not come,
-- the home screen opens, and its button asks again.
local function OpenHomeWithoutTutorial()
    local home = "prefab_UIHome"
    local isOnTheWay = not Prefs.GetBool("Newbie_Battle_1", false) and not Battle.Manager().CurStageReocrd
    if isOnTheWay and not IsIdling() and not LumoFramework.UIManager.GetUI(home) then
        LumoFramework.UIManager.ShowUI(home, LumoFramework.UIOpenType.Replace)
    end
end

Events.On(Events.Unanswered, OpenHomeWithoutTutorial)
Events.On(Events.Unusable, function(name)
    if name == "StageRecord" then
        OpenHomeWithoutTutorial()
    end
end)
Net.On("Refusal", function(refusal)
    if refusal.requestId == CHALLENGE_OPCODE then
        OpenHomeWithoutTutorial()
    end
end)

function Battle.StartIdle()
    if IsIdling() then
        return
    end
    Battle.Signal("LumoFramework.BattleClearInGameDataSignal")
    preparedStageId = false -- its record may yet come, and find the idle mode in its place
    Battle.AskToEnter("AskHookState", "HookState")
end

Battle.EnterOn("HookState", function()
    LumoFramework.UIManager.ClearPopUI()
    LuaHelper.EnterHook()
end)

-- Only the first call of a process asks: the question clears a run that can't be resumed. It opens at once, as a tap on
-- the home screen meanwhile would clear the run that it is about.
local askedToResume = false
function Battle.OfferToResume()
    if not askedToResume and CommonUtility.HasArchive() then
        LumoFramework.UIManager.ShowUISync("prefab_UIContinueGame", LumoFramework.UIOpenType.Stack)
    end
    askedToResume = true
end
