UIHome = {}

local Text = CommonUtil.Text
local WORLD_NAMES = 920000 -- plus the world's id

local root

local function ShowPlayer()
    local player = PlayerModel
    Panel.SetText(root, "Player/Name", player.Name)
    Panel.SetText(root, "Player/Badge/Level", player.Level)
    Panel.SetText(root, "Player/Exp/Amount", player.Exp .. " / " .. player.MaxExp)
    Panel.Find(root, "Player/Exp/Fill", Engine.Image).FillAmount = player.Exp / math.max(player.MaxExp, 1)
    Panel.SetText(root, "Stamina/Amount", player.Strength .. "/" .. player.MaxStrength)
    Panel.SetText(root, "Coins/Amount", CommonUtil.ToBigNumber(player.Gold))
    Panel.SetText(root, "Ingots/Amount", CommonUtil.ToBigNumber(player.Diamond))

    local world, chapter = CommonUtil.WorldAndChapter(player.mainStageId)
    Panel.SetText(root, "Chapter/World", Text(WORLD_NAMES + world))
    Panel.SetText(root, "Chapter/Number", Text(1102, world, chapter))
end

local function ShowTank()
    local row = TankDataList.GetById(TankModel.CurTankId) or TankDataList[1]
    Panel.Find(root, "Chapter/Tank", Engine.Image).Color = row.Color
end

local function ShowConnection()
    Panel.Find(root, "Offline"):SetActive(not NetResponse.IsConnected)
    Panel.Find(root, "News"):SetActive(NetResponse.IsConnected)
end

-- The news are a bundle of their own, which an update replaces: a line in English, then one in Chinese.
local function ShowNews()
    local english, chinese = LuaHelper.LoadObjectSync("bytes_News").Bytes:match("([^\n]*)\n?([^\n]*)")
    LuaHelper.UnLoadPrefab("bytes_News")
    local inChinese = LanguageManager.LanguageType == "ChineseSimplified" and chinese ~= ""
    Panel.SetText(root, "News", inChinese and chinese or english)
end

function UIHome.Awake(rect, panel)
    root = rect

    Panel.OnClick(panel, "Battle", function()
        Battle.Start(Battle.NextStageId())
    end)
    Panel.OnClick(panel, "Modes", function()
        Panel.Show("prefab_UIDungeonTianFu")
    end)
    Panel.OnClick(panel, "Ingots", function()
        Panel.Show("prefab_UIBuyIngotDialog")
    end)
    Panel.OnClick(panel, "Bar/Tanks", function()
        Panel.Show("prefab_UITanks")
    end)
    Panel.OnClick(panel, "Bar/Idle", Battle.StartIdle)
    Panel.OnClick(panel, "Bar/Settings", function()
        Panel.Show("prefab_UISettings")
    end)

    Net.On("HookState", function()
        LuaHelper.EnterHook()
    end, panel)
    Events.On(Events.PlayerChanged, ShowPlayer, panel)
    Events.On(Events.TanksChanged, ShowTank, panel)
    Events.On(Events.ConnectionChanged, ShowConnection, panel)
    Events.On(Events.LanguageChanged, ShowPlayer, panel)
    Events.On(Events.LanguageChanged, ShowNews, panel)
end

function UIHome.OnOpen()
    GameLogic.GameState = GameLogic.EGameState.Main
    PlayerModel.IsUnlockNewWorld = false
    ShowPlayer()
    ShowTank()
    ShowConnection()
    ShowNews()
    LuaHelper.PlayBGM("ogg_BGM_Main", true)
    LumoFramework.UIManager.AutoSwitchPage = -1
    LumoFramework.UIManager.AutoPopPanel()
    Battle.OfferToResume()
end
