-- The shop, and the two offers that follow a test drive. Compiled code takes a purchase to the server.
UIBuyIngotDialog = {}

-- Those of the table Iap, in the order of the cards.
local PRODUCTS = {
    { Id = "tarn.gems.pouch", Gems = 80 },
    { Id = "tarn.gems.chest", Gems = 500 },
}

function UIBuyIngotDialog.Awake(root, panel)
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
    Events.On(Events.PlayerChanged, ShowPurse, panel)
    Net.On("PayVerdict", function(verdict)
        Panel.ShowRewards(verdict.rewardList)
    end, panel)
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end
