-- The idle mode of each world. HangUpMap names its map.
HookDataList = {
    { HangUpMap = "IdleMeadow" },
}

-- Worlds beyond the list take its last row.
function HookDataList.GetByWorldId(worldId)
    return HookDataList[worldId] or HookDataList[#HookDataList]
end
