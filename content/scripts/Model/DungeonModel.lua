-- The team that goes into a dungeon: as many of the chapter's team as the dungeon admits. Compiled code reads
-- tankDataList without asking first, so it is kept up to date.
DungeonModel = { tankDataList = {} }

local admitted = 0 -- 0: all

local function Refresh()
    local team = TeamModel.GetCurrentTanks()
    DungeonModel.tankDataList = { unpack(team, 1, admitted > 0 and math.min(admitted, #team) or #team) }
end

Events.On(Events.TanksChanged, Refresh)

Net.On("DungeonStars", function(dungeon)
    admitted = dungeon.tankNum
    Refresh()
end)
