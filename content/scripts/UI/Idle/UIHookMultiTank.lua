-- Chooses the tanks of the idle mode: cards are dragged between the seats and a pile of those in reserve.
UIHookMultiTank = {}

local Text = CommonUtil.Text
local SEATS, BENCH = { "Seat1", "Seat2", "Seat3" }, "Bench"

local root, isFilling

local function Team()
    local ids = {}
    for _, seat in ipairs(SEATS) do
        ids[#ids + 1] = tonumber(DragDropManager.GetPanelObject(seat))
    end
    return ids
end

local function ShowCount(seated)
    Panel.SetText(root, "Window/Count", Text(1921, seated, #SEATS))
    Panel.SetText(root, "Window/Shelf/Label", Text(2133, #TankModel.Tanks - seated))
    Panel.Find(root, "Window/Fill", Engine.Button).Interactable = seated < math.min(#SEATS, #TankModel.Tanks)
end

-- Only the top of the pile can move, so each card's arrival sends the next.
local function FillNextSeat()
    local top = DragDropManager.GetPanelObject(BENCH)
    isFilling = false
    for _, seat in ipairs(SEATS) do
        if top ~= "" and DragDropManager.GetPanelObject(seat) == "" then
            isFilling = true
            return AIManager.AIDragDrop(top, seat)
        end
    end
end

local function OnDropped()
    ShowCount(#Team())
    if isFilling then
        FillNextSeat()
    end
end

local function AddCard(tankId, place)
    local card = Panel.Copy(root, "Window/Cards/Card", Panel.Find(root, "Window/Cards").Transform, "Tank" .. tankId)
    card.Position = Panel.Find(root, "Window/" .. place).Transform.Position
    Panel.SetSprite(card, "Picture", TankModel.PictureOf(tankId))
    Panel.SetText(card, "Name", Text(TankDataList.GetById(tankId).Name))
    local settings = card:GetComponent(ObjectSettings)
    settings.Id = tostring(tankId)
    settings:AddDroppedSuccessfullyListener(OnDropped)
    return settings
end

local function Send()
    local team = Team()
    if #team < 1 or #team > HookModel.tankSlots then
        return Panel.ShowTip(Text(1922, HookModel.tankSlots))
    end
    Net.Send("SetHookTeam", { tankIdList = team })
end

function UIHookMultiTank.Awake(rect, panel)
    root = rect
    -- The manager finds out who sits where when it starts, by the cards' places.
    local seatOf, cards = {}, {}
    for index, tankId in ipairs(HookModel.tankList) do
        seatOf[tankId] = SEATS[index]
    end
    for index, tank in ipairs(TankModel.Tanks) do
        cards[index] = AddCard(tank.tankId, seatOf[tank.tankId] or BENCH)
    end
    Panel.Find(root, "Window/DDM", DragDropManager).AllObjects = cards
    ShowCount(#HookModel.tankList)

    Panel.OnClick(panel, "Window/Fill", FillNextSeat)
    Panel.OnClick(panel, "Window/Send", Send)
    -- The new state has come before this answer.
    Net.On("HookTeamSet", function()
        panel:Close(true)
        LuaHelper.GetLuaManager():RefreshHookScene()
    end, panel)
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end
