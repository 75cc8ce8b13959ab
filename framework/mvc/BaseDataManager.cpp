/*
 * Stores business objects by integer id and merges tables of named processors into one map.
 * Setting an object by template or by type record ends in `Store`, the one place that writes the
 * object map.
 */
#include "framework/mvc/BaseDataManager.h"

#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"

namespace LumoFramework {

using namespace Engine;

void BaseDataManager::Describe(TypeBuilder<BaseDataManager>& type) {
    type.Method("Init", &BaseDataManager::Init)
        .Method("RegProcesser", &BaseDataManager::RegProcesser)
        .Method("SetBusinessData", [](BaseDataManager& self, int id, const Type& wanted,
                                      const ValueList& args) { return self.SetBusinessData(id, wanted, args); })
        .Method("GetBusinessData", [](BaseDataManager& self, int id) { return self.GetBusinessData(id); })
        .Property("Channel", &BaseDataManager::Channel)
        .Property("Processer", &BaseDataManager::Processer)
        .Property("BusinessObjects", &BaseDataManager::BusinessObjects);
}

BaseBusinessObject* BaseDataManager::SetBusinessData(int id, const Type& type, const ValueList& args) {
    return Store(id, InjectorFactory::CreateFromValue(type, args));
}

BaseBusinessObject* BaseDataManager::GetBusinessData(int id) const {
    const auto found = m_BusinessObjects.find(id);
    // An entry may itself hold null after a failed set, so callers can't tell that from an unused
    // id.
    return found == m_BusinessObjects.end() ? nullptr : found->second.get();
}

void BaseDataManager::RegProcesser(const BaseProcesser& processers) {
    // For a name that is already present the later table wins; other names stay.
    for (const auto& [name, processer] : processers.GetProcessers())
        m_Processers[name] = processer;
}

BaseBusinessObject* BaseDataManager::Store(int id, const std::shared_ptr<Object>& object) {
    // A null or an object of another class is stored as null, which still lets go of the earlier
    // object.
    return (m_BusinessObjects[id] = std::dynamic_pointer_cast<BaseBusinessObject>(object)).get();
}

} // namespace LumoFramework
