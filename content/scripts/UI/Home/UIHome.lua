UIHome = {}

local Text = CommonUtil.Text
local UIManager = LumoFramework.UIManager
local MODES_PAGE = 4 -- of AutoSwitchPage. The tanks' page comes as a queued panel, and the chapter's is this screen.
-- What each button opens.
local PANELS = {
    ["Modes"] = "prefab_UIDungeonTianFu",
    ["Ingots"] = "prefab_UIBuyIngotDialog",
    ["Package"] = "prefab_UITankPackage",
    ["FirstPay"] = "prefab_UIFirstPayPackage",
    ["Bar/Tanks"] = "prefab_UITanks",
    ["Bar/Settings"] = "prefab_UISettings",
}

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
    Worlds.Show(Panel.Find(root, "Chapter").Transform, world)
    Panel.SetText(root, "Chapter/Number", Text(1102, world, chapter))
end

local function ShowTank()
    Panel.SetSprite(root, "Chapter/Tank", TankModel.PictureOf(TankModel.CurTankId))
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
    Panel.OnClick(panel, "Chapter", function()
        Panel.Show("prefab_UIChapterMap", (CommonUtil.WorldAndChapter(PlayerModel.mainStageId)))
    end)
    Panel.OnClick(panel, "Bar/Idle", Battle.StartIdle)
    for button, name in pairs(PANELS) do
        Panel.OnClick(panel, button, function()
            Panel.Show(name)
        end)
    end

    Events.On(Events.PlayerChanged, ShowPlayer, panel)
    Events.On(Events.TanksChanged, ShowTank, panel)
    Events.On(Events.ConnectionChanged, ShowConnection, panel)
    Events.On(Events.LanguageChanged, ShowPlayer, panel)
    Events.On(Events.LanguageChanged, ShowNews, panel)
end

function UIHome.OnOpen()
    GameLogic.GameState = GameLogic.EGameState.Main
    ShowPlayer()
    ShowTank()
    ShowConnection()
    ShowNews()
    LuaHelper.PlayBGM("ogg_BGM_Main", true)
    if UIManager.AutoSwitchPage == MODES_PAGE then
        Panel.Show(PANELS.Modes)
    end
    UIManager.AutoSwitchPage = -1
    UIManager.AutoPopPanel()
    Guide.OnHome()
    Battle.OfferToResume()
end
