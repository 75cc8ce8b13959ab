-- What a tank's card does while it is dragged: it is lifted, and glides back when it is let go.
UIEquipmentV2 = {}

local LIFTED = Engine.Vec3(1.1, 1.1, 1)
local homes = setmetatable({}, { __mode = "k" }) -- card → local position before its drag

function UIEquipmentV2.BeginDrag(card)
    homes[card] = homes[card] or card.LocalPosition
    card.LocalScale = LIFTED
end

function UIEquipmentV2.EndDrag(card)
    card.LocalScale = Engine.Vec3(1, 1, 1)
    if homes[card] then
        Engine.Tween.LocalMove(card, homes[card], 0.15):SetUnscaled():OnComplete(function()
            homes[card] = nil
        end)
    end
end
