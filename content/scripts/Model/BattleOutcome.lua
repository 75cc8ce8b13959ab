-- Shows how a battle ended. Compiled code sends the report and waits for nothing: whatever becomes of it, one of the
-- two dialogs must open, since only their buttons lead home.
BattleOutcome = {}

local Text = CommonUtil.Text
local UIManager = LumoFramework.UIManager

local REPORT_OPCODE = 1112
local WAITING_MASK = "prefab_UIToastLoadingPanel"
-- Unscaled. The report's own time-out takes 25 minutes, and stands still while the game is paused.
local PATIENCE_SECONDS, LOOK_SECONDS = 30, 5
local REWARD_ICONS = { [2] = "Gem", [4] = "Medal", [14003] = "Item_14003" } -- by item id
local ITEM_NAMES = 900000 -- and the item's id: its language id
local REWARDS_IN_A_ROW, ROW_HEIGHT = 4, 152
-- Each of these leads to a report.
local END_SIGNALS = {
    "LumoFramework.BattleWinSignal", "LumoFramework.BattleFaileSignal", "LumoFramework.BossStageBattleWinSignal",
    "LumoFramework.BattleUpShotWinSignal", "LumoFramework.TrialBattleTimeOutSignal", "TrialBattleClearEnemySignal",
    "DefenseBattleWinSignal", "DefenseNPCDeadSignal", "OpenBoxCopyWinSignal", "OpenBoxCopyFaileSignal",
}

-- The stage types with words of their own.
local TUTORIAL, CHAPTER, COIN_TRIAL, TANK_TRIAL, OPEN_BOX, DEFENCE, TALENT_BOSS = 0, 1, 2, 4, 5, 7, 10

-- The battle that has ended, until its dialog opens: how many tanks the player had, and their level.
local awaited

local function Stage()
    return Battle.Manager():GetCurrentConfigData()
end

-- What a lost battle has brought after all, on a line of its own.
local function Consolation(rewards)
    local entries = {}
    for index, reward in ipairs(rewards) do
        entries[index] = Text(2465, reward.rewardNum, Text(ITEM_NAMES + reward.rewardId))
    end
    return #entries > 0 and "<#2F8433>" .. table.concat(entries, "   ") .. "</color>\n" or ""
end

local function ShowDefeat(picture, title, message)
    awaited = nil
    UIManager.ShowUI("prefab_UIGameDefeatedDialog", LumoFramework.UIOpenType.Stack, function(panel)
        Panel.SetText(panel.Transform, "Window/Title", Text(title))
        Panel.SetText(panel.Transform, "Window/Message", message)
        for _, name in ipairs { "Skull", "Clock" } do
            Panel.Find(panel.Transform, "Window/" .. name):SetActive(name == picture)
        end
        BattleMusic.End(panel, false)
        Panel.PopIn(panel.Transform)
    end)
end

local function ShowUnconfirmed()
    ShowDefeat("Clock", 2453, Text(2454))
end

-- How far a run has come, as its doors count. A chapter's first level is a camp, and has no number.
local function Reached()
    local level, stage = Battle.Manager().CurrentLevel, Stage()
    if stage.Type == CHAPTER then
        return Text(2464, level, stage.MaxLevel) .. "\n"
    end
    return stage.Type == TUTORIAL and Text(2464, level + 1, stage.MaxLevel + 1) .. "\n" or ""
end

local function ShowLoss(rewards)
    local outcome = Reached() .. Consolation(rewards)
    if LumoFramework.UPlayerPrefs.GetBool("Hero_Dead") then
        ShowDefeat("Skull", 1852, outcome .. Text(1853))
    elseif Stage().Type == DEFENCE then
        ShowDefeat("Skull", 1852, outcome .. Text(2451))
    else
        ShowDefeat("Clock", 52006, outcome .. Text(Stage().Type == OPEN_BOX and 2461 or 2452))
    end
end

-- All tanks have the same; 0 before the server has sent any.
local function TankLevel()
    return TankModel.Tanks[1] and TankModel.Tanks[1].level or 0
end

-- The tank that has joined with this win, if one has.
local function Newcomer(battle)
    return TankModel.Tanks[battle.tankCount + 1]
end

-- The server tells of the tanks before it gives its verdict.
local function Growth(battle)
    local level, newcomer = TankLevel(), Newcomer(battle)
    if level <= battle.tankLevel then
        return ""
    end
    local news = newcomer and Text(2463, level, Text(TankDataList.GetById(newcomer.tankId).Name)) or Text(2462, level)
    return "\n" .. news
end

local function Summary(battle)
    local manager, stage = Battle.Manager(), Stage()
    if stage.Type == CHAPTER then
        return Text(2455, CommonUtil.WorldAndChapter(stage.ID)) .. Growth(battle)
    elseif stage.Type >= COIN_TRIAL and stage.Type <= TANK_TRIAL then
        return Text(2456, manager.TrialTimeLeft)
    elseif stage.Type == TALENT_BOSS then
        return Text(2457, CommonUtil.ToBigNumber(manager.CurBossStageAttackHP))
    end
    return Text(Newcomer(battle) and 2458 or 2459)
end

-- Only trials are rated; after other battles the tank that led them stands there, or the newest.
local function ShowStars(root, stars, battle)
    Panel.Find(root, "Window/Stars"):SetActive(stars > 0)
    Panel.Find(root, "Window/Tank"):SetActive(stars == 0)
    local newcomer = Newcomer(battle)
    Panel.SetSprite(root, "Window/Tank", TankModel.PictureOf(newcomer and newcomer.tankId or TankModel.CurTankId))
    for star = stars + 1, 3 do
        Panel.Find(root, "Window/Stars/Star" .. star, Engine.Image).Color = "#00000030"
    end
end

-- The dialog has made an empty item for each reward. The talent boss is never beaten.
local function FillResult(root, result, battle)
    Panel.SetText(root, "Window/Title", Text(Stage().Type == TALENT_BOSS and 50047 or 1850))
    Panel.SetText(root, "Window/Summary", Summary(battle))
    ShowStars(root, result.star, battle)

    local window = Panel.Find(root, "Window").Transform
    local furtherRows = math.max(math.ceil(#result.rewardList / REWARDS_IN_A_ROW) - 1, 0)
    window.SizeDelta = window.SizeDelta + Engine.Vec2(0, furtherRows * ROW_HEIGHT)
    local items = Panel.Find(root, "Window/Rewards").Transform
    for index, reward in ipairs(result.rewardList) do
        local item = items:GetChild(index - 1)
        Panel.SetSprite(item, "Icon", REWARD_ICONS[reward.rewardId] or "Chest")
        Panel.SetText(item, "Amount", CommonUtil.ToBigNumber(reward.rewardNum))
    end
    Panel.Find(root, "Window/Nothing"):SetActive(#result.rewardList == 0)

    Panel.Find(root, "Window/Record", Engine.Button):AddListener(function()
        LuaHelper.PlaySFX("ogg_sfx_ButtonClick")
        Panel.Show("prefab_UIDamageRecord")
    end)
    Panel.PopIn(root)
end

local function ShowWin(result, body)
    local battle = awaited
    awaited = nil
    UIManager.ShowUI("prefab_UIGameResultDialog", LumoFramework.UIOpenType.Stack, function(panel)
        FillResult(panel.Transform, result, battle)
        BattleMusic.End(panel, true)
    end, { BattleReportResult.Parse(body) })
    if not GameLogic.Paused then -- leaving the battle gives exactly one pause back
        GameLogic.SetPause(true)
    end
end

-- A pause also holds up what leads to the report. Until that is sent, the seconds of a pause don't count.
local function WatchReport(battle, patience)
    LuaHelper.SetTimer(LOOK_SECONDS, function()
        if awaited ~= battle then
            return
        end
        if GameLogic.Paused and not Battle.Manager().IsReported then
            UIManager.CloseUI(WAITING_MASK, true) -- it would also cover the dialog that pauses
        else
            patience = patience - LOOK_SECONDS
        end
        if patience > 0 then
            return WatchReport(battle, patience)
        end
        UIManager.CloseUI(WAITING_MASK, true)
        ShowUnconfirmed()
    end)
end

-- The server has had its say. Stored at once, or a game that is killed now would offer the run again.
local function CloseRun()
    Battle.Manager().HasRevNormalBattleReport = true
    LumoFramework.UPlayerPrefs.Save()
end

function BattleOutcome.Listen()
    for _, name in ipairs(END_SIGNALS) do
        Battle.OnSignal(name, function()
            awaited = { tankCount = #TankModel.Tanks, tankLevel = TankLevel() }
            WatchReport(awaited, PATIENCE_SECONDS)
        end)
    end
    for _, name in ipairs { "BattleFinishSignal", "BattleClearInGameDataSignal" } do
        Battle.OnSignal("LumoFramework." .. name, function()
            awaited = nil
        end)
    end
end

Net.On("BattleResult", function(result, body)
    if not awaited then -- too late for a dialog, but the rewards are the player's
        return Panel.ShowRewards(result.rewardList)
    end
    CloseRun()
    if result.result == 1 then
        return ShowWin(result, body)
    end
    ShowLoss(result.rewardList)
end)

Net.On("Refusal", function(refusal)
    if awaited and refusal.requestId == REPORT_OPCODE then
        CloseRun()
        ShowUnconfirmed()
    end
end)
