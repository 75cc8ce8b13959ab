-- The first script: compiled code runs this file and calls Main once, before the login. The language texts and the UI
-- root don't exist yet. A screen's script isn't listed here: its template names it.

require "Common/Events"
require "Common/CommonUtil"
require "Common/Settings"
require "Common/Panel"
require "Common/SkillCards"
require "Common/TopBar"
require "Common/Worlds"

require "Net/Net"
require "Net/NetResponse"

require "Data/TankDataList"
require "Data/HookDataList"
require "Data/ModeDataList"
require "Data/NpcDataList"
require "Data/WorldDataList"

require "Model/AttrCenter"
require "Model/PlayerModel"
require "Model/TankModel"
require "Model/TeamModel"
require "Model/DungeonModel"
require "Model/HookModel"
require "Model/HookManagerLua"
require "Model/MonthlyCardModel"
require "Model/AutoPopManager"
require "Model/Battle"
require "Model/BattleMusic"
require "Model/BattleOutcome"
require "Model/Guide"
require "Model/ArenaField"
require "Model/ArenaModel"

-- The drag buttons look its functions up before any screen has run it.
require "UI/Equipment/UIEquipmentV2"

function Main()
    -- A team fires, levels up and is hit together, and one sound three times at once would drown every warning.
    LumoFramework.SoundManager.m_PlayingSFXCount = 1
    Net.LoadSchemas()
    Settings.Apply()
    BattleMusic.Listen()
    BattleOutcome.Listen()
    TopBar.Listen()
    Guide.Listen()
    ArenaModel.Listen()
end
