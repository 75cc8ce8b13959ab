-- The roster, in a list that has cells only for the rows in sight and uses them again as it scrolls.
UITanks = {}

local Text = CommonUtil.Text
local CELL_HEIGHT = 140
local LOOKS = {
    current = { card = "#E3F4D5", badge = "#4FB842", label = 1303 },
    owned = { card = "#FFFFFF", badge = "#3590E6", label = 1304 },
    locked = { card = "#F1E8D2", badge = "#9AA3B8", label = 1305 },
}

local root, panel

local function ShowCount()
    Panel.SetText(root, "Window/Owned", Text(1302, #TankModel.Tanks, #TankDataList))
end

local function Fill(cell, row)
    local tank = TankModel.Find(row.Id)
    local look = LOOKS[not tank and "locked" or row.Id == TankModel.CurTankId and "current" or "owned"]
    local attributes = tank and tank.attrInfo or row.Attributes

    cell:GetComponent(Engine.Image).Color = look.card
    Panel.Find(cell, "Picture", Engine.Image).Color = row.Color
    Panel.Find(cell, "State", Engine.Image).Color = look.badge
    Panel.SetText(cell, "State/Label", Text(look.label))
    Panel.SetText(cell, "Name", Text(row.Name))
    Panel.SetText(cell, "Role", tank and Text(1306, Text(row.Role), tank.level) or Text(row.Role))
    Panel.SetText(cell, "Stats", Text(1307, attributes.Hp, attributes.Atk))
end

local function Choose(row)
    if TankModel.Find(row.Id) then
        TankModel.SetCurrent(row.Id)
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
    Panel.CloseOnClick(panel, "Window/Close")
    Events.On(Events.TanksChanged, function()
        ShowCount()
        panel.scroller:RefreshActiveCellViews()
    end, panel)
end

function UITanks.OnOpen()
    ShowCount()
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
    panel:AddButtonClick(cell.Object, function()
        Choose(RowOf(cell))
    end)
end

function UITanks.SetCellData(_, dataIndex, _, cell)
    Fill(cell, TankDataList[dataIndex])
end

function UITanks.RefreshOneCell(cell)
    Fill(cell, RowOf(cell))
end
