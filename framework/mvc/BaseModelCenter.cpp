/*
 * Describes the model centre and settles which data manager it owns.
 */
#include "framework/mvc/BaseModelCenter.h"

#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"

namespace LumoFramework {

void BaseModelCenter::Describe(Engine::TypeBuilder<BaseModelCenter>& type) {
    type.Method("Init", &BaseModelCenter::Init)
        .Property("Channel", &BaseModelCenter::Channel)
        .Property("DataMgr", &BaseModelCenter::DataMgr);
}

// `m_DataManager` is never null after this and, being const, is never exchanged, so `Init` and
// `DataMgr` dereference it without a check.
BaseModelCenter::BaseModelCenter(BaseCommandChannel& channel, std::shared_ptr<BaseDataManager> dataManager)
    : m_Channel(channel),
      m_DataManager(dataManager ? std::move(dataManager) : std::make_shared<BaseDataManager>(channel)) {}

} // namespace LumoFramework
