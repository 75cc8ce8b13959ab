-- The player, as the server last told. Compiled code reads Level, Gold, Diamond, Strength, mainStageId and
-- IsUnlockNewWorld, so these are never nil.
PlayerModel = {
    Name = "",
    Level = 1,
    Exp = 0,
    MaxExp = 0,
    Gold = 0,
    Diamond = 0,
    Strength = 0,
    MaxStrength = 0,
    mainStageId = 10101,
    HasWonAll = false, -- no stage comes after the main one, and that is won
    IsUnlockNewWorld = false,
}

local MONEY_FIELDS = { "Gold", "Diamond" } -- by moneyType
local bag = {}                             -- dbId → ItemInfo

-- How many of that item the bag holds, and how it looks; nil when it holds none.
function PlayerModel.GetBagItem(itemId)
    local count = 0
    for _, item in pairs(bag) do
        count = count + (item.itemId == itemId and item.count or 0)
    end
    return count > 0 and { itemId = itemId, count = count, data = { Icon = "Item_" .. itemId } } or nil
end

local function SetLevel(detail)
    if detail then
        PlayerModel.Level = detail.level
        PlayerModel.Exp, PlayerModel.MaxExp = tonumber(detail.currentExp), tonumber(detail.currentMaxExp)
    end
end

local function SetStrength(detail)
    if detail then
        PlayerModel.Strength, PlayerModel.MaxStrength = detail.curStrength, detail.maxStrength
    end
end

local function SetMainStage(stageId, state)
    if stageId > 0 then
        PlayerModel.mainStageId, PlayerModel.HasWonAll = stageId, state == 1
        CommonUtil.SharedData(ModelConst.PLAYER_DATA).MainStageId = stageId -- analytics read it there
    end
end

local function OnChange(name, apply)
    Net.On(name, function(message)
        apply(message)
        Events.Emit(Events.PlayerChanged)
    end)
end

OnChange("GameLogin", function(record)
    PlayerModel.Name = record.name
    PlayerModel.Gold, PlayerModel.Diamond = tonumber(record.gold), tonumber(record.ingot)
    SetLevel(record.levelDetail)
    SetStrength(record.strengthDetail)
end)

OnChange("MoneyChange", function(change)
    local field = MONEY_FIELDS[change.moneyType]
    if field then
        PlayerModel[field] = tonumber(change.money)
    end
end)

OnChange("LevelChange", function(change)
    SetLevel(change.levelDetail)
end)

OnChange("Strength", SetStrength)

OnChange("StageList", function(list)
    SetMainStage(list.mainStageId, list.mainStageState)
end)

OnChange("BattleResult", function(result)
    local oldWorld = CommonUtil.WorldAndChapter(PlayerModel.mainStageId)
    SetMainStage(result.stageId, result.mainStageState)
    SetStrength(result.strengthDetail)
    PlayerModel.IsUnlockNewWorld = CommonUtil.WorldAndChapter(PlayerModel.mainStageId) > oldWorld
end)

OnChange("ItemList", function(list)
    bag = {}
    for _, item in ipairs(list.bagList) do
        bag[item.dbId] = item
    end
end)

OnChange("Item", function(item)
    bag[item.dbId] = item.count > 0 and item or nil
end)
