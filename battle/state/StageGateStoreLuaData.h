#pragma once

#include "battle/state/RunMessages.h"
#include "engine/core/Object.h"

#include <vector>

/// One offer of a gate NPC's store, as scripts see it.
struct StageStoreItemLuaData : Engine::Object {
    static void Describe(Engine::TypeBuilder<StageStoreItemLuaData>& type);

    StageStoreItemLuaData(int moneyType, int money, int itemId, int itemNum)
        : needMoneyType(moneyType), needMoney(money), targetItemId(itemId), targetItemNum(itemNum) {}

    int needMoneyType;
    int needMoney;
    int targetItemId;
    int targetItemNum;
};

/// A copy of a gate NPC's store, for its panel. Make it with `std::make_shared`, so that the script keeps it alive.
struct StageGateStoreLuaData : Engine::Object {
    static void Describe(Engine::TypeBuilder<StageGateStoreLuaData>& type);

    StageGateStoreLuaData() = default;
    /// Leaves `npcId` and `interactId` to the NPC.
    explicit StageGateStoreLuaData(const Protocol::StageGateStore& store);

    int npcId = 0;
    int interactId = 0;
    int storeType = 0;
    std::vector<std::shared_ptr<StageStoreItemLuaData>> itemList;
    int index = 0;
};
