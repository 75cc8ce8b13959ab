-- The music after a fight. Compiled code starts a stage's piece and each boss's, but ends neither.
BattleMusic = {}

local CALM = "ogg_BGM_Main"
local BOSS_LEVEL = 4 -- of a level's LevelType
local FANFARE_SECONDS = 3.5

local isCalm = false -- in the middle of a run

local function IsBossLevel()
    local level = Battle.Manager().SceneLevelData
    return level ~= nil and level.LevelType == BOSS_LEVEL
end

function BattleMusic.Listen()
    Panel.Listen(BattleCommandEvent.ClearEnemy, function()
        local manager = Battle.Manager()
        if IsBossLevel() then
            isCalm = manager.CurrentLevel < manager:GetCurrentConfigData().MaxLevel
            LuaHelper.PlayBGM(CALM, isCalm) -- silence before a fanfare
        end
    end)
    Panel.Listen(BattleCommandEvent.EnterNewLevel, function()
        if isCalm and not IsBossLevel() then
            LuaHelper.PlayBGM("ogg_" .. Battle.Manager():GetCurrentConfigData().Bgm, true)
        end
        isCalm = false
    end)
end

-- A fanfare, then calm for as long as the panel is open.
function BattleMusic.End(panel, isWon)
    LuaHelper.PlayBGM(CALM, false)
    LuaHelper.PlaySFX(isWon and "ogg_BGM_Victory" or "ogg_BGM_Defeat")
    Panel.After(panel, FANFARE_SECONDS, function()
        LuaHelper.PlayBGM(CALM, true)
    end)
end
