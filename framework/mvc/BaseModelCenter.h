#pragma once

#include "framework/mvc/BaseDataManager.h"

namespace LumoFramework {

/// Owns the data manager. `InjectorFactory::Get<BaseModelCenter>()` finds the application's.
class BaseModelCenter : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<BaseModelCenter>& type);

    /// Without a data manager it makes a plain one.
    explicit BaseModelCenter(BaseCommandChannel& channel, std::shared_ptr<BaseDataManager> dataManager = nullptr);

    virtual void Init() { m_DataManager->Init(); }

    BaseCommandChannel& Channel() const { return m_Channel; }
    BaseDataManager& DataMgr() const { return *m_DataManager; }

protected:
    BaseCommandChannel& m_Channel;
    const std::shared_ptr<BaseDataManager> m_DataManager;
};

} // namespace LumoFramework
