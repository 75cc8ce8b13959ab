-- The arena: the player places up to three tanks against a rival's, and they fight by themselves. Compiled code builds
-- the map, drives the tanks and tells who has won; the rest is here. UI/Arena/UIArena shows it.
ArenaModel = {
    Phase = nil,  -- "Placing", "Fighting" or "Over"; nil outside the arena
    Rival = nil,  -- a MemberInfo
    Team = {},    -- the player's tanks, each { TankId, Tank, Place, Entity }; the last two only on the field
    Rewards = {}, -- of the fight, once the server has told
}

local UIManager = LumoFramework.UIManager
local Own, Rival = ArenaField.Own, ArenaField.Rival

local SEATS = 3
local MODE_LIST_PAGE = 4
local LAST_BLOW_SECONDS = 1.5 -- before the record covers the field

local rivalEntities = {}
local lastPlaces = {} -- tank id → where it stood in the last fight
local challengeId

local function Changed(phase)
    ArenaModel.Phase = phase
    Events.Emit(Events.ArenaChanged)
end

local function MemberWith(field, value)
    for _, member in ipairs(ArenaModel.Team) do
        if member[field] == value then
            return member
        end
    end
end

-- The tanks on the field and their places, as the messages list them.
local function Formation()
    local tankIds, places = {}, {}
    for _, member in ipairs(ArenaModel.Team) do
        if member.Place then
            table.insert(tankIds, member.TankId)
            table.insert(places, member.Place)
        end
    end
    return tankIds, places
end

local function SetFighting(fights)
    local function Set(entity)
        if not IsNull(entity) and not entity.Dead then
            entity:EnableBT(fights)
        end
    end
    for _, member in ipairs(ArenaModel.Team) do
        Set(member.Entity)
    end
    for _, entity in ipairs(rivalEntities) do
        Set(entity)
    end
end

function ArenaModel.Enter()
    Battle.AskToEnter("AskArenaRivals", "ArenaRivals")
end

Battle.EnterOn("ArenaRivals", function(rivals)
    ArenaModel.Rival = rivals.memberList[1]
    if ArenaModel.Rival then
        Battle.Start(Battle.ArenaStageId)
    else
        Panel.ShowTip(CommonUtil.Text(2409))
    end
end)

-- Placing.

function ArenaModel.IsTaken(place)
    return MemberWith("Place", place) ~= nil
end

function ArenaModel.CanFight()
    return ArenaModel.Phase == "Placing" and #Formation() > 0
end

-- Takes a tank from the bench to a free place; without one named, to the first from the middle row on.
function ArenaModel.Deploy(tankId, place)
    for _, free in ipairs { 4, 3, 5 } do
        place = place or not ArenaModel.IsTaken(free) and free
    end
    local member = MemberWith("TankId", tankId)
    member.Place, member.Entity = place, ArenaField.AddTank(member.Tank, Own, place)
    Changed("Placing")
end

function ArenaModel.Bench(tankId)
    local member = ArenaModel.Phase == "Placing" and MemberWith("TankId", tankId)
    if member and member.Entity then
        member.Entity:Despawn()
        member.Place, member.Entity = nil, nil
        Changed("Placing")
    end
end

function ArenaModel.BeginDragTank()
    LuaHelper.PlaySFX("ogg_sfx_ButtonClick")
end

-- `position` holds the ground's x and z as x and y. A tank that stands there takes the dragged one's old place.
function ArenaModel.EndDragTank(tankId, position)
    local member, place = MemberWith("TankId", tankId), ArenaField.PlaceAt(position.x, position.y)
    if ArenaModel.Phase ~= "Placing" or not place then
        return ArenaModel.Bench(tankId)
    end
    local other = MemberWith("Place", place) or member
    other.Place = member.Place
    member.Place = place
    ArenaField.Put(other.Entity, Own, other.Place)
    ArenaField.Put(member.Entity, Own, member.Place)
    Changed("Placing")
end

local function SetUp()
    local camera = GameNode.CameraFollow
    GameNode.JoyStick.Object:SetActive(false)
    TopBar.HideCoinsAndLevel()
    camera:PVPMapInit()
    camera:PvpSetCameraPosition()
    LuaHelper.AddPhysicsRaycaster()
    ArenaField.LayPads()

    rivalEntities = {}
    for index, info in ipairs(ArenaModel.Rival.tankList) do
        rivalEntities[index] = ArenaField.AddTank(TankModel.TankOfMember(info), Rival, info.index)
    end
    ArenaModel.Team, ArenaModel.Rewards, ArenaModel.Phase = {}, {}, "Placing"
    for index, tank in ipairs { unpack(TeamModel.GetCurrentTanks(), 1, SEATS) } do
        ArenaModel.Team[index] = { Tank = tank, TankId = tank.tankId }
        if lastPlaces[tank.tankId] then
            ArenaModel.Deploy(tank.tankId, lastPlaces[tank.tankId])
        end
    end
    Panel.Show("prefab_UIArena")
end

-- Fighting.

function ArenaModel.Fight()
    Net.Send("ChallengeRival")
end

Net.On("ArenaChallenge", function(challenge)
    if not ArenaModel.CanFight() then
        return
    end
    challengeId, lastPlaces = challenge.challengeId, {}
    local tankIds, places = Formation()
    for index, tankId in ipairs(tankIds) do
        lastPlaces[tankId] = places[index]
    end
    Net.Send("SetArenaDefense", { tankIdList = tankIds, indexList = places })

    LuaHelper.RemovePhysicsRaycaster()
    ArenaField.LiftPads()
    Battle.Manager():ClearDamageRecord() -- it lists those that went back to the bench
    Panel.Show("prefab_UIGameSkill")
    GameNode.CameraFollow:PvpCameraZoomIn()
    SetFighting(true)
    Changed("Fighting")
end)

-- `result` is 1 for a win. Shells in flight may still wipe out the winners, and so bring a second one.
local function Decide(result)
    if ArenaModel.Phase ~= "Fighting" then
        return
    end
    SetFighting(false)
    Changed("Over")

    local report = { challengeId = challengeId, rivalId = ArenaModel.Rival.memberId, result = result, damageList = {} }
    report.tankId, report.indexList = Formation()
    for index, hit in ipairs(Battle.Manager():GetHeroDamageInfos()) do
        report.damageList[index] =
            { attackTankId = hit.AttackTankId, attackSkillDamageId = hit.AttackSkillDamageId,
              maxDamage = hit.MaxDamage }
    end
    Net.Send("ReportArena", report)

    -- The record waits for no answer: it is the way home.
    Routine.Start(function()
        Routine.Wait(LAST_BLOW_SECONDS)
        if ArenaModel.Phase == "Over" then
            Panel.Show("prefab_UIDamageRecord", result)
        end
    end)
end

Net.On("ArenaResult", function(verdict)
    ArenaModel.Rewards = verdict.rewardList
    Events.Emit(Events.ArenaChanged)
end)

-- Compiled code clears the field under its cover.
local function Clear()
    ArenaModel.Team, rivalEntities = {}, {}
    Changed(nil)
    GameNode.CameraFollow:PvpCameraZoomOut()
    LuaHelper.RemovePhysicsRaycaster()
    UIManager.CloseUI("prefab_UIArena", false)
end

-- Compiled code opens no home screen after the arena.
local function Leave()
    Clear()
    Routine.Start(function()
        repeat
            Routine.NextFrame()
        until not GameNode.UILoadingDialog.Object.ActiveSelf
        UIManager.AutoSwitchPage = MODE_LIST_PAGE
        UIManager.ShowUISync("prefab_UIHome", LumoFramework.UIOpenType.Stack)
    end)
end

function ArenaModel.Listen()
    local manager = Battle.Manager()
    manager.PvpBattleEvent:AddListener(Decide)
    manager.PvpExitBattleEvent:AddListener(ArenaModel.Bench)
    Panel.Listen(BattleCommandEvent.EnterNewLevel, function()
        if manager.IsPVPCombat then
            SetUp()
        end
    end)
    for signal, answer in pairs { BattleFinishSignal = Leave, BattleClearInGameDataSignal = Clear } do
        Battle.OnSignal("LumoFramework." .. signal, function()
            if ArenaModel.Phase then
                answer()
            end
        end)
    end
end
