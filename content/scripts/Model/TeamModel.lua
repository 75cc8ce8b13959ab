-- The team that goes into a chapter: the steered tank, then the others of the server's first team, as far as there is
-- room beside it.
TeamModel = { currentTankDatas = {} }

local Prefs = LumoFramework.UPlayerPrefs
local LEADER_KEY = "Leader_Tank" -- the server isn't told
local SEATS = 3

local memberIds = {}

-- Compiled code calls this, then reads currentTankDatas.
function TeamModel.GetCurrentTanks()
    local tanks, taken = {}, {}
    for _, tankId in ipairs { TankModel.CurTankId, unpack(memberIds) } do
        if not taken[tankId] and #tanks < SEATS then
            taken[tankId] = true
            tanks[#tanks + 1] = TankModel.Find(tankId)
        end
    end
    TeamModel.currentTankDatas = tanks
    return tanks
end

function TeamModel.ChooseLeader(tankId)
    Prefs.SetInt(LEADER_KEY, tankId)
    TankModel.SetCurrent(tankId)
end

Net.On("TeamList", function(teams)
    memberIds = teams.list[1] and teams.list[1].tankIdList or {}
    local chosenId = Prefs.GetInt(LEADER_KEY)
    TankModel.SetCurrent(TankModel.Find(chosenId) and chosenId or memberIds[1] or TankModel.CurTankId)
end)
