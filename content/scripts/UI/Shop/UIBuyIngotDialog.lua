-- The shop, and the two offers that come with a test drive. Compiled code takes a purchase to the server.
UIBuyIngotDialog = {}

-- Those of the table Iap, in the order of the cards.
local PRODUCTS = {
    { Id = "tarn.gems.pouch", Gems = 80 },
    { Id = "tarn.gems.chest", Gems = 500 },
}

local OFFERED_TANKS = { prefab_UITankPackage = 1007, prefab_UIFirstPayPackage = 1011 }
local CHAPTER_PAGE = 2 -- of AutoSwitchPage: a test drive that begins with it returns to the tank's offer

local root, self

function UIBuyIngotDialog.Awake(rect, panel)
    root, self = rect, panel
    for index, product in ipairs(PRODUCTS) do
        local card = "Window/Product" .. index
        Panel.SetText(root, card .. "/Amount", product.Gems)
        Panel.SetText(root, card .. "/Buy/Label", PurchaseManager.GetLocalizedPrice(product.Id))
        Panel.OnClick(panel, card .. "/Buy", function()
            PurchaseManager.BuyProductID(product.Id)
        end)
    end

    local function ShowPurse()
        Panel.SetText(root, "Window/Owned", CommonUtil.Text(1902, PlayerModel.Diamond))
    end
    ShowPurse()
    -- A battle's revives are paid at its end, so until then this would count spent gems.
    Panel.Find(root, "Window/Owned"):SetActive(GameLogic.GameState == GameLogic.EGameState.Main)
    Events.On(Events.PlayerChanged, ShowPurse, panel)
    Net.On("PayVerdict", function(verdict)
        Panel.ShowRewards(verdict.rewardList)
    end, panel)
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end

function UIBuyIngotDialog.OnOpen()
    local tank = TankDataList.GetById(OFFERED_TANKS[self.UIName])
    if not tank then
        return
    end
    Panel.SetSprite(root, "Window/Offer/Tank", TankModel.PictureOf(tank.Id))
    Panel.SetText(root, "Window/Offer/Name", CommonUtil.Text(tank.Name))
    Panel.SetText(root, "Window/Offer/Role", CommonUtil.Text(tank.Role))
    Panel.OnClick(self, "Window/Offer/Try", function()
        LumoFramework.UIManager.AutoSwitchPage = CHAPTER_PAGE
        Battle.Start(Battle.TestDriveStageId, tank.Id)
    end)
end
