-- What the scripts change in the compiled top bar of a battle. Each battle gets a new one.
TopBar = {}

local FIRST_ROW = -60

local function Block(name)
    return Panel.Find(GameNode.GameTop.Transform, "Content/" .. name)
end

function TopBar.HideCoinsAndLevel()
    Block("But-Coins"):SetActive(false)
    Block("But-Dengji"):SetActive(false)
end

-- A mode with a clock shows neither coins nor level: its clock and waves take their row, off the field.
function TopBar.Listen()
    Battle.OnSignal("CopyShowTimeSignal", function()
        if not GameNode.GameTop then -- the talent boss has a bar of its own
            return
        end
        for _, block in ipairs { Block("But-Time").Transform, Block("But_Wave").Transform } do
            block.AnchoredPosition = Engine.Vec2(block.AnchoredPosition.x, FIRST_ROW)
        end
    end)
end
