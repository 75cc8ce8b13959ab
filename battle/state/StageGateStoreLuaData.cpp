/*
 * Copies a gate's store from its protobuf message into plain objects, and describes those objects
 * to scripts. Both types also get a New, so that scripts can build a store or an offer themselves.
 */
#include "battle/state/StageGateStoreLuaData.h"

#include "engine/core/Describe.h"
#include "protocol/Stage.pb.h"

// Builds one shared item for each offer, in message order; later changes to the message don't
// reach the copy.
StageGateStoreLuaData::StageGateStoreLuaData(const Protocol::StageGateStore& store)
    : storeType(store.storetype()), index(store.index()) {
    for (const Protocol::StageStoreItem& item : store.itemlist())
        itemList.push_back(std::make_shared<StageStoreItemLuaData>(item.needmoneytype(), item.needmoney(),
                                                                   item.targetitemid(), item.targetitemnum()));
}

void StageStoreItemLuaData::Describe(Engine::TypeBuilder<StageStoreItemLuaData>& type) {
    using Self = StageStoreItemLuaData;
    type.Field("needMoneyType", &Self::needMoneyType)
        .Field("needMoney", &Self::needMoney)
        .Field("targetItemId", &Self::targetItemId)
        .Field("targetItemNum", &Self::targetItemNum);
    // All four arguments are ints in the constructor's order, so a swapped pair would still
    // compile.
    type.Static("New", [](int moneyType, int money, int itemId, int itemNum) {
        return std::make_shared<Self>(moneyType, money, itemId, itemNum);
    });
}

void StageGateStoreLuaData::Describe(Engine::TypeBuilder<StageGateStoreLuaData>& type) {
    using Self = StageGateStoreLuaData;
    type.Field("npcId", &Self::npcId)
        .Field("interactId", &Self::interactId)
        .Field("storeType", &Self::storeType)
        .Field("itemList", &Self::itemList)
        .Field("index", &Self::index);
    // Starts with zeroes and no items, for the script to fill in.
    type.Static("New", [] { return std::make_shared<Self>(); });
}
