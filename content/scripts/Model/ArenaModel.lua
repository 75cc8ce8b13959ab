-- The arena's defence team: tanks dragged onto a square of slots round the origin of the ground.
ArenaModel = {
    Slots = {}, -- slot index, from 0 and row by row → tank id
    DraggedTankId = nil,
}

local SIDE = 3      -- slots
local SLOT_SIZE = 2 -- world units

-- Nil outside the square.
local function SlotAt(position)
    local column = math.floor(position.x / SLOT_SIZE + SIDE / 2)
    local row = math.floor(position.y / SLOT_SIZE + SIDE / 2)
    return column >= 0 and column < SIDE and row >= 0 and row < SIDE and row * SIDE + column or nil
end

local function SendDefense()
    local request = { tankIdList = {}, indexList = {} }
    for index = 0, SIDE * SIDE - 1 do
        if ArenaModel.Slots[index] then
            table.insert(request.tankIdList, ArenaModel.Slots[index])
            table.insert(request.indexList, index)
        end
    end
    Net.Send("SetArenaDefense", request)
end

function ArenaModel.BeginDragTank(tankId)
    ArenaModel.DraggedTankId = tankId
end

-- `position` holds the ground's x and z as x and y. A tank that stands in the slot takes the dragged one's old place.
function ArenaModel.EndDragTank(tankId, position)
    ArenaModel.DraggedTankId = nil
    local slots, target = ArenaModel.Slots, SlotAt(position)
    if not target or slots[target] == tankId then
        return
    end
    for index, standing in pairs(slots) do
        if standing == tankId then
            slots[index] = slots[target]
        end
    end
    slots[target] = tankId
    SendDefense()
end
