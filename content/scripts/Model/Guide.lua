-- The scripts' share of the steps by which analytics follow a new player. Compiled code records 1 to 9, 14 and 26, each
-- only after the one before it. The sample teaches nothing between those, so it records just the last step of each gap.
Guide = {}

local Prefs = LumoFramework.UPlayerPrefs
local STEP_KEY, TIME_KEY = "Newbie_Guide_Step_Id", "Newbie_Guide_Step_Time"
local BOSS_LEVEL = 5

local function Advance(from, to)
    if Prefs.GetInt(STEP_KEY) ~= from then
        return
    end
    local now = math.floor(LuaHelper.GetCurTimeStamp() / 1000)
    GameAnalyze.Logguide(tostring(to), ("%d"):format(now - Prefs.GetLong(TIME_KEY)))
    Prefs.SetInt(STEP_KEY, to)
    Prefs.SetLong(TIME_KEY, now)
end

function Guide.Listen()
    Panel.Listen(BattleCommandEvent.EnterNewLevel, function()
        local manager = Battle.Manager()
        if manager.CurrentChapter == Battle.TutorialStageId and manager.CurrentLevel == BOSS_LEVEL then
            Advance(9, 13)
        end
    end)
end

function Guide.OnHome()
    Advance(14, 25)
end
