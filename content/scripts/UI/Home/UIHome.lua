UIHome = {}

local Text = CommonUtil.Text
local UIManager = LumoFramework.UIManager
local REVIVE_COIN = 14003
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

-- Whom each offer lets the player try. It leaves with the tank's joining.
local OFFERED_TANKS = { Package = 1007, FirstPay = 1011 }
local NAME_SIZE = 36

local root

-- On one line, in smaller letters if it must be.
local function ShowName(name)
    local label = Panel.Find(root, "Player/Name", Engine.Text)
    label.Text, label.FontSize = name, NAME_SIZE
    label.FontSize = math.min(NAME_SIZE, math.floor(NAME_SIZE * label.Transform.Size.x / label.PreferredSize.x))
end

local function ShowPlayer()
    local player = PlayerModel
    ShowName(player.Name)
    Panel.SetText(root, "Player/Badge/Level", player.Level)
    Panel.SetText(root, "Player/Exp/Amount", player.Exp .. " / " .. player.MaxExp)
    Panel.Find(root, "Player/Exp/Fill", Engine.Image).FillAmount = player.Exp / math.max(player.MaxExp, 1)
    local reviveCoins = player.GetBagItem(REVIVE_COIN)
    Panel.SetText(root, "Revives/Amount", reviveCoins and reviveCoins.count or 0)
    Panel.SetText(root, "Ingots/Amount", CommonUtil.ToBigNumber(player.Diamond))

    local world, chapter = CommonUtil.WorldAndChapter(player.mainStageId)
    Worlds.Show(Panel.Find(root, "Chapter").Transform, world)
    Panel.SetText(root, "Chapter/Number", player.HasWonAll and Text(1108) or Text(1102, world, chapter))
end

local function ShowTanks()
    Panel.SetSprite(root, "Chapter/Tank", TankModel.PictureOf(TankModel.CurTankId))
    for button, tankId in pairs(OFFERED_TANKS) do
        Panel.Find(root, button):SetActive(not TankModel.Find(tankId))
    end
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
    Events.On(Events.TanksChanged, ShowTanks, panel)
    Events.On(Events.ConnectionChanged, ShowConnection, panel)
    Events.On(Events.LanguageChanged, ShowPlayer, panel)
    Events.On(Events.LanguageChanged, ShowNews, panel)
end

function UIHome.OnOpen()
    GameLogic.GameState = GameLogic.EGameState.Main
    ShowPlayer()
    ShowTanks()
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
