#pragma once

#include "framework/core/InjectorFactory.h"
#include "framework/mvc/BaseBusinessObject.h"

#include <map>

namespace LumoFramework {

class BaseCommandChannel;

/// A table of named processors, which a subclass fills for the data manager.
class BaseProcesser : public Engine::Object {
public:
    using Table = std::map<std::string, Engine::Value>;

    explicit BaseProcesser(BaseCommandChannel& channel) : m_Channel(channel) {}

    BaseCommandChannel& channel() const { return m_Channel; }
    const Table& GetProcessers() const { return m_Processers; }

protected:
    BaseCommandChannel& m_Channel;
    Table m_Processers;
};

/// Keeps the shared data objects under integer ids; the model centre owns it. An object goes when another is set under
/// its id, so whoever keeps one keeps a `Handle`.
class BaseDataManager : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<BaseDataManager>& type);

    explicit BaseDataManager(BaseCommandChannel& channel) : m_Channel(channel) {}

    virtual void Init() {}

    /// Creates a `T` with `args` under the id. When that fails, or `T` is no business object, the id holds nothing.
    template <class T, class... Args>
    T* SetBusinessData(int id, Args&&... args) {
        return dynamic_cast<T*>(Store(id, InjectorFactory::CreateFromValue<T>(std::forward<Args>(args)...)));
    }
    BaseBusinessObject* SetBusinessData(int id, const Engine::Type& type, const Engine::ValueList& args = {});

    /// Null when the id holds nothing, or something that isn't a `T`. `T` may be an interface.
    template <class T>
    T* GetBusinessData(int id) const {
        return dynamic_cast<T*>(GetBusinessData(id));
    }
    BaseBusinessObject* GetBusinessData(int id) const;

    /// Merges its table into `Processer()`.
    void RegProcesser(const BaseProcesser& processers);

    BaseCommandChannel& Channel() const { return m_Channel; }
    const BaseProcesser::Table& Processer() const { return m_Processers; }
    const std::map<int, std::shared_ptr<BaseBusinessObject>>& BusinessObjects() const { return m_BusinessObjects; }

protected:
    BaseCommandChannel& m_Channel;

private:
    BaseBusinessObject* Store(int id, const std::shared_ptr<Engine::Object>& object);

    BaseProcesser::Table m_Processers;
    std::map<int, std::shared_ptr<BaseBusinessObject>> m_BusinessObjects;
};

} // namespace LumoFramework
