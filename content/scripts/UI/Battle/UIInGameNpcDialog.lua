-- A traveller's skills, on the terms of NpcDataList. Data: a StageGateStoreLuaData, or nothing.
UIInGameNpcDialog = {}

local Text = CommonUtil.Text
local MASTER_AD = 101
local KIT_PERCENT, KIT_COINS, MOST_KITS = 10, 5, 10
local TOLL_PERCENT = 30
local REPEAT_SECONDS = 0.1

local root, self, store

local function ShowPurse()
    Panel.SetText(root, "Window/Purse/Amount", Battle.Manager().CurGold)
end

local function Spend(coins)
    local manager = Battle.Manager()
    if manager.CurGold < coins then
        Panel.ShowTip(Text(2020))
        return false
    end
    manager.CurGold = manager.CurGold - coins
    ShowPurse()
    return true
end

local function LearnAndLeave(offer)
    Battle.Skills():LearnSkill(offer.PassiveSkillID)
    self:Close(true)
end

-- For each kind of price: the icon and text of a card's tag, and what a click on the card does.
local PRICES = { Health = { Icon = "Heart" }, Video = { Icon = "Video" }, Coins = { Icon = "Token" } }

function PRICES.Health.Tag()
    return "-" .. TOLL_PERCENT .. "%"
end

function PRICES.Health.Buy(offer)
    Battle.Repair(-TOLL_PERCENT / 100)
    LearnAndLeave(offer)
end

function PRICES.Video.Tag()
    return Text(2022)
end

function PRICES.Video.Buy(offer)
    Panel.WatchAd(self, MASTER_AD, function()
        local manager = Battle.Manager()
        manager.CurMasterWatchAdTime = manager.CurMasterWatchAdTime + 1
        LearnAndLeave(offer)
    end)
end

function PRICES.Coins.Tag(offer)
    return offer.Cost
end

function PRICES.Coins.Buy(offer, card)
    if Spend(offer.Cost) then
        Battle.Skills():LearnSkill(offer.PassiveSkillID)
        Panel.Find(card, "Price"):SetActive(false)
        Panel.SetText(card, "Effect", Text(2023))
        card:GetComponent(Engine.Button).Interactable = false
    end
end

-- A click is one step, and holding the button repeats it.
local function BindStep(path, step)
    local button = Panel.Find(root, path, SelfChooseItemPressButton)
    Panel.OnClick(self, path, step)
    button.onLongPress:AddListener(function()
        step()
        -- The button counts down to its next repeat in game time, which stands while this panel is open.
        Panel.After(self, REPEAT_SECONDS, function()
            button.eventCallCounter = 0
        end)
    end)
end

local function SellKits()
    local count
    local function Choose(wanted)
        count = math.max(1, math.min(wanted, MOST_KITS))
        Panel.SetText(root, "Window/Repairs/Count", count)
        Panel.SetText(root, "Window/Repairs/Name", Text(2021, count * KIT_PERCENT))
        Panel.SetText(root, "Window/Repairs/Buy/Label", count * KIT_COINS)
    end
    Choose(1)
    for path, change in pairs { Less = -1, More = 1 } do
        BindStep("Window/Repairs/" .. path, function()
            Choose(count + change)
        end)
    end
    Panel.OnClick(self, "Window/Repairs/Buy", function()
        if Spend(count * KIT_COINS) then
            Battle.Repair(count * KIT_PERCENT / 100)
            Panel.ShowTip(Text(2023))
            Choose(1)
        end
    end)
end

-- The skill master borrows the stall, without its goods.
local function ClearStall()
    local repairs = Panel.Find(root, "Window/Repairs")
    repairs:SetActive(false)
    Panel.Find(root, "Window/Purse"):SetActive(false)
    local window = Panel.Find(root, "Window").Transform
    window.SizeDelta = window.SizeDelta - Engine.Vec2(0, repairs.Transform.SizeDelta.y)
end

function UIInGameNpcDialog.Awake(rect, panel)
    root, self = rect, panel
    GameLogic.SetPause(true)
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end

function UIInGameNpcDialog.SetData(data)
    store = data[1]
end

function UIInGameNpcDialog.OnOpen()
    local npc = NpcDataList.Get(store and store.npcId, self.UIName)
    local price = PRICES[npc.Price]
    Panel.SetText(root, "Window/Title", Text(npc.Name))

    local offers = Battle.Skills():RandomNpcSkill(store and store.interactId or NpcDataList.DefaultStore)
    Panel.SetText(root, "Window/Speech", Text(#offers > 0 and npc.Speech or 2011))
    local cards = SkillCards.Bind(self, "Window/Cards", price and price.Buy or LearnAndLeave)(offers)
    for index, card in ipairs(price and cards or {}) do
        Panel.Find(card, "Price"):SetActive(true)
        Panel.SetSprite(card, "Price/Icon", price.Icon)
        Panel.SetText(card, "Price/Amount", price.Tag(offers[index]))
    end

    if price == PRICES.Coins then
        ShowPurse()
        SellKits()
    elseif Util.Child(root, "Window/Repairs") then
        ClearStall()
    elseif Util.Child(root, "Window/Action") then
        Panel.OnClick(self, "Window/Action", function()
            Battle.Repair(0.5)
            self:Close(true)
        end)
    end
end

function UIInGameNpcDialog.OnDestroy()
    GameLogic.SetPause(false)
end
