-- The scripts' side of a battle's start. Compiled code does all up to the report, whose answer is BattleOutcome's.
Battle = { TutorialStageId = 10100, ArenaStageId = 80101, TestDriveStageId = 90102 }

local Prefs = LumoFramework.UPlayerPrefs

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

-- The back key closes the waiting mask, so a stage and the idle mode can both be asked for. Then the stage is entered.
local wantsIdle = false

-- Asks the server for a stage; its answer enters the battle. `testTankId` is for a test drive.
function Battle.Start(stageId, testTankId)
    wantsIdle = false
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
    Net.Send("Challenge", { stageId = stageId })
end

-- The tutorial until it has been won.
function Battle.NextStageId()
    return Prefs.GetBool("Newbie_Battle_1", false) and PlayerModel.mainStageId or Battle.TutorialStageId
end

function Battle.StartIdle()
    Battle.Signal("LumoFramework.BattleClearInGameDataSignal")
    wantsIdle = true
    Net.Send("AskHookState")
end

Net.On("StageRecord", function()
    wantsIdle = false
end)

Net.On("HookState", function()
    if wantsIdle then
        wantsIdle = false
        LuaHelper.EnterHook()
    end
end)

-- Only the first call of a process asks: the question clears a run that can't be resumed.
local askedToResume = false
function Battle.OfferToResume()
    if not askedToResume and CommonUtility.HasArchive() then
        Panel.Show("prefab_UIContinueGame")
    end
    askedToResume = true
end
