-- Shows how a battle ended. Compiled code sends the report and waits for nothing: whatever becomes of it, one of the
-- two dialogs must open, since only their buttons lead home.
BattleOutcome = {}

local Text = CommonUtil.Text
local UIManager = LumoFramework.UIManager

local REPORT_OPCODE = 1112
local WAITING_MASK = "prefab_UIToastLoadingPanel"
-- Unscaled. The report's own time-out takes 25 minutes, and stands still while the game is paused.
local PATIENCE_SECONDS = 30
local REWARD_ICONS = { "Coin", "Gem", "Energy", [20001] = "Skill_Plating" } -- by item id
-- Each of these leads to a report.
local END_SIGNALS = {
    "LumoFramework.BattleWinSignal", "LumoFramework.BattleFaileSignal", "LumoFramework.BossStageBattleWinSignal",
    "LumoFramework.BattleUpShotWinSignal", "LumoFramework.TrialBattleTimeOutSignal", "TrialBattleClearEnemySignal",
    "DefenseBattleWinSignal", "DefenseNPCDeadSignal", "OpenBoxCopyWinSignal", "OpenBoxCopyFaileSignal",
}

-- The stage types with words of their own.
local CHAPTER, COIN_TRIAL, TANK_TRIAL, OPEN_BOX, DEFENCE, TALENT_BOSS = 1, 2, 4, 5, 7, 10

local awaited -- stands for the battle that has ended, until its dialog opens

local function Stage()
    return Battle.Manager():GetCurrentConfigData()
end

local function ShowDefeat(picture, title, message)
    awaited = nil
    UIManager.ShowUI("prefab_UIGameDefeatedDialog", LumoFramework.UIOpenType.Stack, function(panel)
        Panel.SetText(panel.Transform, "Window/Title", Text(title))
        Panel.SetText(panel.Transform, "Window/Message", Text(message))
        for _, name in ipairs { "Skull", "Clock" } do
            Panel.Find(panel.Transform, "Window/" .. name):SetActive(name == picture)
        end
        Panel.PopIn(panel.Transform)
    end)
end

local function ShowUnconfirmed()
    ShowDefeat("Clock", 2453, 2454)
end

local function ShowLoss()
    if LumoFramework.UPlayerPrefs.GetBool("Hero_Dead") then
        ShowDefeat("Skull", 1852, 1853)
    elseif Stage().Type == DEFENCE then
        ShowDefeat("Skull", 1852, 2451)
    else
        ShowDefeat("Clock", 52006, Stage().Type == OPEN_BOX and 2461 or 2452)
    end
end

local function Summary()
    local manager, stage = Battle.Manager(), Stage()
    if stage.Type == CHAPTER then
        return Text(2455, CommonUtil.WorldAndChapter(stage.ID))
    elseif stage.Type >= COIN_TRIAL and stage.Type <= TANK_TRIAL then
        return Text(2456, manager.TrialTimeLeft)
    elseif stage.Type == TALENT_BOSS then
        return Text(2457, CommonUtil.ToBigNumber(manager.CurBossStageAttackHP))
    end
    return Text(stage.ID == Battle.TutorialStageId and 2458 or 2459)
end

-- The dialog has made an empty item for each reward. Only trials are rated, and the talent boss is never beaten.
local function FillResult(root, result)
    local isBoss = Stage().Type == TALENT_BOSS
    Panel.SetText(root, "Window/Title", Text(isBoss and 50047 or 1850))
    Panel.SetText(root, "Window/Summary", Summary())
    Panel.Find(root, "Window/Chest"):SetActive(isBoss)
    Panel.Find(root, "Window/Stars"):SetActive(not isBoss)
    for star = result.star > 0 and result.star + 1 or 4, 3 do
        Panel.Find(root, "Window/Stars/Star" .. star, Engine.Image).Color = "#00000030"
    end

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
    awaited = nil
    UIManager.ShowUI("prefab_UIGameResultDialog", LumoFramework.UIOpenType.Stack, function(panel)
        FillResult(panel.Transform, result)
    end, { BattleReportResult.Parse(body) })
    if not GameLogic.Paused then -- leaving the battle gives exactly one pause back
        GameLogic.SetPause(true)
    end
end

-- Whether the player sits in a dialog, whose pause may be keeping the report from being sent.
local function IsHeldUp()
    for _, dialog in ipairs { "UIGamePauseDialog", "EnsureRetureHome", "UIInGameRandomSkillDialog" } do
        if UIManager.GetUI("prefab_" .. dialog) then
            return true
        end
    end
    return false
end

local function WatchReport(battle)
    LuaHelper.SetTimer(PATIENCE_SECONDS, function()
        if awaited ~= battle then
            return
        end
        UIManager.CloseUI(WAITING_MASK, true) -- it would also cover such a dialog
        if IsHeldUp() then
            return WatchReport(battle)
        end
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
            awaited = {}
            WatchReport(awaited)
        end)
    end
    Battle.OnSignal("LumoFramework.BattleFinishSignal", function()
        awaited = nil
    end)
end

Net.On("BattleResult", function(result, body)
    if not awaited then -- too late for a dialog, but the rewards are the player's
        return Panel.ShowRewards(result.rewardList)
    end
    CloseRun()
    if result.result == 1 then
        return ShowWin(result, body)
    end
    ShowLoss()
    Panel.ShowRewards(result.rewardList)
end)

Net.On("Refusal", function(refusal)
    if awaited and refusal.requestId == REPORT_OPCODE then
        CloseRun()
        ShowUnconfirmed()
    end
end)
