-- The three cards of a skill choice: the children "Card1" to "Card3" of one object of a panel.
SkillCards = {}

local COUNT = 3
local DEAF_SECONDS = 0.35
-- As in the pause dialog.
local QUALITY_COLORS = { "#8FA0BE", "#5CC84C", "#4FB0F5", "#B58CF2", "#FBAA25", "#F2705F" }

local function Fill(card, offer)
    local skill = Battle.Skills():GetSkillLook(offer.PassiveSkillID)
    Panel.SetText(card, "Name", CommonUtil.Text(skill.Name))
    Panel.SetText(card, "Effect", CommonUtil.Text(skill.Des))
    Panel.SetSprite(card, "Icon", skill.Icon)
    card:GetComponent(Engine.Image).Color = QUALITY_COLORS[skill.Quality] or QUALITY_COLORS[1]
end

-- The choice opens by itself, over a fight in which the thumb comes down all the time: a touch of the first moment
-- isn't meant for a card.
local function IgnoreFirstTouches(panel)
    local group = Panel.Find(panel.Transform, "Window"):AddComponent(Engine.CanvasGroup)
    group.CatchesRays = false
    Panel.After(panel, DEAF_SECONDS, function()
        group.CatchesRays = true
    end)
end

-- A click calls `onClick(offer, card)`. The answer is a function that deals a list of pool entries onto the cards, and
-- answers the cards that are in use.
function SkillCards.Bind(panel, holder, onClick)
    IgnoreFirstTouches(panel)
    local cards, dealt = {}, {}
    for index = 1, COUNT do
        local path = holder .. "/Card" .. index
        cards[index] = Panel.Find(panel.Transform, path).Transform
        Panel.OnClick(panel, path, function()
            onClick(dealt[index], cards[index])
        end)
    end
    return function(offers)
        dealt = offers
        for index, card in ipairs(cards) do
            card.Object:SetActive(offers[index] ~= nil)
            if offers[index] then
                Fill(card, offers[index])
                Panel.Grow(card, 0.8, 0.1 + 0.08 * index)
            end
        end
        return { unpack(cards, 1, math.min(#offers, COUNT)) }
    end
end
