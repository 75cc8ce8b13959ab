-- The month cards. The super card spares its owner the reward videos.
MonthlyCardModel = { isValidSuperCard = false }

local SUPER_CARD_ID = 2
local endTimes = {} -- card id → milliseconds since 1970

-- Compiled code calls this, then reads isValidSuperCard.
function MonthlyCardModel.isSuperCard()
    MonthlyCardModel.isValidSuperCard = (endTimes[SUPER_CARD_ID] or 0) > LuaHelper.GetCurTimeStamp()
    return MonthlyCardModel.isValidSuperCard
end

Net.On("MonthCards", function(cards)
    endTimes = {}
    for _, card in ipairs(cards.list) do
        endTimes[card.cardId] = tonumber(card.time)
    end
end)
