-- The idle mode, as the server last told.
HookModel = {
    tankList = {},     -- tank ids
    time = 0,          -- seconds that rewards have been gathering
    additionValue = 0, -- the tanks' bonus, in percent
    rewardList = {},
    quickRewardList = {},
    freeQuickCollections = 0,
    tankSlots = 0,
}

Net.On("HookState", function(state)
    local addition = 0
    for _, entry in ipairs(state.additionList) do
        addition = addition + entry.addition
    end
    HookModel.tankList = state.tankList
    HookModel.time = state.time
    HookModel.additionValue = math.floor(addition * 100 + 0.5)
    HookModel.rewardList = state.rewardList
    HookModel.quickRewardList = state.fastRewardList
    HookModel.freeQuickCollections = state.fastFreeNum
    HookModel.tankSlots = state.addTankNum
end)
