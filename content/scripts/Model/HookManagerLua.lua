-- Whether the buttons of the idle mode's top bar get their red dots.
HookManagerLua = {}

-- A quick collection is free.
function HookManagerLua.FastTaskFinish()
    return HookModel.freeQuickCollections > 0
end

-- A slot is empty, and the player has a tank for it.
function HookManagerLua.CaoweiTaskFinish()
    return #HookModel.tankList < math.min(HookModel.tankSlots, #TankModel.Tanks)
end
