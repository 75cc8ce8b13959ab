#include "battle/state/StageGateStoreLuaData.h"

#include "protocol/Stage.pb.h"

StageGateStoreLuaData::StageGateStoreLuaData(const Protocol::StageGateStore& store)
    : storeType(store.storetype()), index(store.index()) {
    for (const Protocol::StageStoreItem& item : store.itemlist())
        itemList.push_back(std::make_shared<StageStoreItemLuaData>(item.needmoneytype(), item.needmoney(),
                                                                   item.targetitemid(), item.targetitemnum()));
}
