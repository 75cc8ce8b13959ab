-- The three cards of a skill choice: the children "Window/Card1" to "Card3" of a panel.
SkillCards = {}

local COUNT = 3
local QUALITY_COLORS = { "#8FA0BE", "#4FB0F5", "#B58CF2", "#FBAA25", "#F2705F" }

-- Calls `onPick` once, after the picked skill has been learned. The answer shows a list of pool entries.
function SkillCards.Bind(panel, onPick)
    local shown, picked = {}, false
    for index = 1, COUNT do
        Panel.OnClick(panel, "Window/Card" .. index, function()
            if not picked then
                picked = true
                Battle.Skills():LearnSkill(shown[index].PassiveSkillID)
                onPick()
            end
        end)
    end
    return function(offers)
        shown = offers
        for index = 1, COUNT do
            local card = Panel.Find(panel.Transform, "Window/Card" .. index)
            card:SetActive(offers[index] ~= nil)
            if offers[index] then
                local skill = Battle.Skills():GetSkillLook(offers[index].PassiveSkillID)
                Panel.SetText(card.Transform, "Name", CommonUtil.Text(skill.Name))
                Panel.SetText(card.Transform, "Effect", CommonUtil.Text(skill.Des))
                Panel.Find(card.Transform, "Icon", Engine.Image).Sprite = Panel.Sprite(skill.Icon)
                card:GetComponent(Engine.Image).Color = QUALITY_COLORS[skill.Quality] or QUALITY_COLORS[1]
            end
        end
    end
end
