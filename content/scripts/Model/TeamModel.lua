-- The team that goes into a chapter: the steered tank, then those that the player steered before it, then the others of
-- the server's first team, as far as there is room.
TeamModel = { currentTankDatas = {} }

local Prefs = LumoFramework.UPlayerPrefs
local SEAT_KEYS = { "Leader_Tank", "Second_Tank", "Third_Tank" } -- the server isn't told

local memberIds = {}

-- Compiled code calls this, then reads currentTankDatas.
function TeamModel.GetCurrentTanks()
    local second, third = Prefs.GetInt(SEAT_KEYS[2]), Prefs.GetInt(SEAT_KEYS[3])
    local tanks, taken = {}, {}
    for _, tankId in ipairs { TankModel.CurTankId, second, third, unpack(memberIds) } do
        if not taken[tankId] and #tanks < #SEAT_KEYS then
            taken[tankId] = true
            tanks[#tanks + 1] = TankModel.Find(tankId)
        end
    end
    TeamModel.currentTankDatas = tanks
    return tanks
end

-- Whoever led until now takes the second seat, and the second the third, so that three choices make any team.
function TeamModel.ChooseLeader(tankId)
    local team = { tankId }
    for _, tank in ipairs(TeamModel.GetCurrentTanks()) do
        if tank.tankId ~= tankId then
            team[#team + 1] = tank.tankId
        end
    end
    for seat, key in ipairs(SEAT_KEYS) do
        Prefs.SetInt(key, team[seat] or 0)
    end
    TankModel.SetCurrent(tankId)
end

Net.On("TeamList", function(teams)
    memberIds = teams.list[1] and teams.list[1].tankIdList or {}
    local chosenId = Prefs.GetInt(SEAT_KEYS[1])
    TankModel.SetCurrent(TankModel.Find(chosenId) and chosenId or memberIds[1] or TankModel.CurTankId)
end)
