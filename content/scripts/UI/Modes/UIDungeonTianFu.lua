-- The list of modes. Compiled code opens it too, after the endless boss.
UIDungeonTianFu = {}

-- In the order of the buttons.
local STAGES = { 20101, 30101, 40101, 50101, 60101, 70101, 100101, Battle.TestDriveStageId }

-- One that the player doesn't own, while there is any.
local function TankToTry()
    for _, row in ipairs(TankDataList) do
        if not TankModel.Find(row.Id) then
            return row.Id
        end
    end
    return TankModel.CurTankId
end

function UIDungeonTianFu.Awake(root, panel)
    for index, stageId in ipairs(STAGES) do
        Panel.OnClick(panel, "Window/Mode" .. index, function()
            Battle.Start(stageId, stageId == Battle.TestDriveStageId and TankToTry() or nil)
        end)
    end
    Panel.CloseOnClick(panel, "Window/Close")
    Panel.PopIn(root)
end
