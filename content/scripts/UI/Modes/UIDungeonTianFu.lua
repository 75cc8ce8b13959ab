-- The list of modes. Compiled code opens it too, after the endless boss.
UIDungeonTianFu = {}

local Text = CommonUtil.Text
local ITEM_WIDTH, ITEM_HEIGHT, GAP = 572, 132, 24
local ROWS_IN_SIGHT = 5
local BUBBLE_OFFSET = 170

local root, self
local modeOf = {} -- item of the list → the entry that it shows now

local function Enter(mode)
    if mode.Enter then
        mode.Enter()
    else
        Battle.Start(mode.Stage)
    end
end

-- Beside the item, towards the middle of the window.
local function Explain(item)
    local bubble = Panel.Find(root, "Window/Bubble", UISimpleTipViewNoDestroy)
    local y = bubble.Transform.Parent:InverseTransformPoint(item.Position).y - ITEM_HEIGHT / 2
    bubble.Transform.LocalPosition = Engine.Vec3(0, y + (y > 0 and -BUBBLE_OFFSET or BUBBLE_OFFSET), 0)
    bubble:SetData(Text(modeOf[item].Name), Text(modeOf[item].Rules), item)
    bubble.Object:SetActive(true)
end

local function Fill(item, index)
    local mode, card = ModeDataList[index + 1], item:GetChild(0)
    if not modeOf[item] then
        Panel.OnButton(self, card.Object, function()
            Enter(modeOf[item])
        end)
        Panel.OnButton(self, Panel.Find(item, "Info"), function()
            Explain(item)
        end)
    end
    modeOf[item] = mode
    card.Object.Name = "Mode" .. index + 1
    Panel.SetText(card, "Name", Text(mode.Name))
    Panel.SetText(card, "Summary", Text(mode.Summary))
    Panel.SetSprite(card, "Tile/Icon", mode.Icon)
    Panel.Find(card, "Tile", Engine.Image).Color = mode.Color
end

function UIDungeonTianFu.Awake(rect, panel)
    root, self = rect, panel
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.Find(root, "Window", UIClickOutSideButton).m_ClickOutSideEvent:AddListener(function()
        panel:Close(true)
    end)
    Panel.PopIn(root)
end

function UIDungeonTianFu.OnOpen()
    local list = Panel.Find(root, "Window/List", UIVertical)
    list:Init(ITEM_WIDTH, ITEM_HEIGHT, 1, ROWS_IN_SIGHT)
    list:SetOffset(0, GAP)
    list:InitList(#ModeDataList, Fill)
end
