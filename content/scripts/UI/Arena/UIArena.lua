-- The arena's bench, and what it takes to place tanks. A card is dragged by ArenaTankItem, which can only move it from
-- one tagged slot to another: so an unseen slot lies over each free place, and a card that lands there becomes a tank.
UIArena = {}

local Text = CommonUtil.Text
local SEATS = 3

local root
local cards = {}  -- by the index in ArenaModel.Team
local places = {} -- the unseen slots, by place

local function Child(path)
    return Panel.Find(root, path).Transform
end

local function Move(card, parent)
    card:SetParent(parent, false)
    card.LocalPosition = Engine.Vec3(0, 0, 0)
end

local function FreeSeat()
    for seat = 1, SEATS do
        local slot = Child("Bench/Seats/Seat" .. seat)
        if slot.ChildCount == 0 then
            return slot
        end
    end
end

local function Show()
    local isPlacing = ArenaModel.Phase == "Placing"
    Panel.Find(root, "Bench"):SetActive(isPlacing)
    Panel.Find(root, "Places"):SetActive(isPlacing)
    if not isPlacing then
        return
    end
    local away = Child("Away")
    for index, member in ipairs(ArenaModel.Team) do
        if member.Place then
            Move(cards[index], away)
        elseif cards[index].Parent == away then
            Move(cards[index], FreeSeat())
        end
    end
    for place, slot in pairs(places) do -- one over a tank would take its touches
        slot.Object:SetActive(not ArenaModel.IsTaken(place))
    end
    Panel.Find(root, "Bench/Fight", Engine.Button).Interactable = ArenaModel.CanFight()
    Panel.SetText(root, "Bench/Hint", Text(ArenaModel.CanFight() and 2404 or 2403))
end

-- In each frame, since the window may change its size, and nothing tells where a card was dropped.
local function Follow()
    if ArenaModel.Phase ~= "Placing" then
        return
    end
    local function At(screen)
        local point = root:ScreenToLocal(Engine.Vec2(screen.x, screen.y), GameNode.UICamera)
        return Engine.Vec3(point.x, point.y, 0)
    end

    -- A dragged card takes the pointer's pixels for its position.
    local hand, corner = Child("Hand"), At { x = 0, y = 0 }
    local pixel = At({ x = 1, y = 0 }).x - corner.x
    hand.LocalPosition, hand.LocalScale = corner, Engine.Vec3(pixel, pixel, 1)

    for place, slot in pairs(places) do
        slot.LocalPosition = At(GameNode.MainCamera:WorldToScreenPoint(ArenaField.PointOf(ArenaField.Own, place)))
        if slot.ChildCount > 0 then
            LuaHelper.PlaySFX("ogg_sfx_ButtonClick")
            ArenaModel.Deploy(slot:GetChild(0):GetComponent(ArenaTankItem).TankID, place)
        end
    end
end

function UIArena.Awake(rect, panel)
    root = rect
    Panel.SetText(root, "Versus/Label", Text(2402, ArenaModel.Rival.name))
    for place = 0, ArenaField.Places - 1 do
        places[place] = Child("Places/Place" .. place)
    end
    for index, member in ipairs(ArenaModel.Team) do
        local path = "Away/Card" .. index
        cards[index] = Child(path)
        Panel.Find(root, path, ArenaTankItem).TankID = member.TankId
        Panel.Find(root, path, ArenaTankItem).canvasParent = Child("Hand")
        Panel.SetSprite(root, path .. "/Picture", TankModel.PictureOf(member.TankId))
        Panel.SetText(root, path .. "/Name", Text(TankDataList.GetById(member.TankId).Name))
        Panel.OnClick(panel, path, function()
            ArenaModel.Deploy(member.TankId)
        end)
    end
    Panel.OnClick(panel, "Bench/Fight", ArenaModel.Fight)

    Events.On(Events.ArenaChanged, Show, panel)
    Ticks.Late:Add(Follow)
    Show()
end

function UIArena.OnDestroy()
    Ticks.Late:Remove(Follow)
end
