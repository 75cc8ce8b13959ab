-- The roster, in a list that has cells only for the rows in sight and uses them again as it scrolls.
-- Data: the id of a tank to scroll to, or nothing.
local earlier = UITanks and UITanks.Open
UITanks = {}

local Text = CommonUtil.Text
local CELL_HEIGHT = 146
local LOOKS = {
    current = { card = "#E3F4D5", badge = "#4FB842", label = 1303 },
    member = { card = "#FFFFFF", badge = "#3590E6", label = 1305 },
    reserve = { card = "#FFFFFF", badge = "#8A97B2", label = 1304 },
    locked = { card = "#F1E8D2" },
}

local root, panel, firstTankId

local function ShowLeader()
    local leader = TankDataList.GetById(TankModel.CurTankId) or TankDataList[1]
    Panel.SetSprite(root, "Window/Leader/Tank", TankModel.PictureOf(leader.Id))
    Panel.SetText(root, "Window/Leader/Name", Text(leader.Name))
    Panel.SetText(root, "Window/Owned", Text(1302, #TankModel.Tanks, #TankDataList))
end

local function LookOf(tank)
    if not tank then
        return LOOKS.locked
    end
    for index, member in ipairs(TeamModel.GetCurrentTanks()) do
        if member == tank then
            return index == 1 and LOOKS.current or LOOKS.member
        end
    end
    return LOOKS.reserve
end

local function Fill(cell, row)
    local tank = TankModel.Find(row.Id)
    local look = LookOf(tank)
    local attributes = tank and tank.attrInfo or row.Attributes

    cell:GetComponent(Engine.Image).Color = look.card
    Panel.SetSprite(cell, "Picture/TankGroup", TankModel.PictureOf(row.Id))
    Panel.Find(cell, "Try"):SetActive(not tank)
    Panel.Find(cell, "State"):SetActive(tank ~= nil)
    if tank then
        Panel.Find(cell, "State", Engine.Image).Color = look.badge
        Panel.SetText(cell, "State/Label", Text(look.label))
    end
    Panel.SetText(cell, "Name", Text(row.Name))
    Panel.SetText(cell, "Role", tank and Text(1306, Text(row.Role), tank.level) or Text(row.Role))
    Panel.SetText(cell, "Stats", Text(1307, attributes.Hp, attributes.Atk))
end

local function Choose(row)
    if TankModel.Find(row.Id) then
        TeamModel.ChooseLeader(row.Id)
        Panel.Grow(Panel.Find(root, "Window/Leader/Tank").Transform, 1.3, 0.25)
        Panel.ShowTip(Text(1308, Text(row.Name)))
    else
        Panel.ShowTip(Text(1309, Text(row.Name)))
    end
end

-- A cell counts its row from 0.
local function RowOf(cell)
    return TankDataList[cell:GetComponent(VellumCellLuaBehaviour).DataIndex + 1]
end

function UITanks.Awake(rect, behaviour)
    root, panel = rect, behaviour
    -- Two templates run this script, and the list of the earlier one would ask this one's functions for its cells.
    if earlier and not IsNull(earlier) then
        earlier:Close(true)
    end
    UITanks.Open, earlier = panel, nil
    Panel.CloseOnClick(panel, "Window/Close")
    Events.On(Events.TanksChanged, function()
        ShowLeader()
        panel.scroller:RefreshActiveCellViews()
    end, panel)
    Events.On(Events.TankDropped, function(picture)
        local seat = Panel.Find(root, "Window/Leader").Transform
        local at = seat:InverseTransformPoint(picture.Position)
        if math.abs(at.x) < seat.Size.x / 2 and math.abs(at.y) < seat.Size.y / 2 then
            Choose(RowOf(picture.Parent.Parent))
        end
    end, panel)
end

function UITanks.SetData(data)
    firstTankId = data[1]
end

function UITanks.OnOpen()
    ShowLeader()
    for index, row in ipairs(TankDataList) do
        if row.Id == firstTankId then
            panel.scroller:JumpToDataIndex(index - 1)
        end
    end
    Panel.PopIn(root)
end

function UITanks.GetNumberOfCells()
    return #TankDataList
end

function UITanks.GetCellViewSize()
    return CELL_HEIGHT
end

function UITanks.GetCellView()
    return Panel.Find(root, "Cell", VellumCellLuaBehaviour)
end

-- Once for each cell, whichever rows it will show.
function UITanks.CellViewInstantiated(_, cell)
    for _, object in ipairs { cell.Object, Panel.Find(cell, "Picture") } do
        Panel.OnButton(panel, object, function()
            Choose(RowOf(cell))
        end)
    end
    Panel.OnButton(panel, Panel.Find(cell, "Try"), function()
        Battle.Start(Battle.TestDriveStageId, RowOf(cell).Id)
    end)
end

function UITanks.SetCellData(_, dataIndex, _, cell)
    Fill(cell, TankDataList[dataIndex])
end

function UITanks.RefreshOneCell(cell)
    Fill(cell, RowOf(cell))
end
