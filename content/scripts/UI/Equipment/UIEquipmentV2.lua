-- What a tank's card does while it is dragged: it is lifted, and glides back when it is let go.
UIEquipmentV2 = {}

local LIFTED = Engine.Vec3(1.1, 1.1, 1)
local homes = setmetatable({}, { __mode = "k" }) -- card → local position before its drag
local glides = setmetatable({}, { __mode = "k" }) -- card → the tween that takes it home

-- A card with a canvas of its own is drawn over everything, outside its list too.
local function Raise(card, isRaised)
    local canvas = card:GetComponent(Engine.Canvas)
    if canvas then
        canvas.OverrideSorting = isRaised
    end
end

function UIEquipmentV2.BeginDrag(card)
    if glides[card] then -- caught on its way home
        glides[card]:Kill()
    end
    homes[card] = homes[card] or card.LocalPosition
    card.LocalScale = LIFTED
    Raise(card, true)
end

function UIEquipmentV2.EndDrag(card)
    Events.Emit(Events.TankDropped, card)
    card.LocalScale = Engine.Vec3(1, 1, 1)
    if homes[card] then
        glides[card] = Engine.Tween.LocalMove(card, homes[card], 0.15):SetUnscaled():OnComplete(function()
            homes[card], glides[card] = nil, nil
            Raise(card, false)
        end)
    end
end
