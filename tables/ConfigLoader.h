#pragma once

#include <functional>
#include <memory>
#include <string_view>

class TableConfigManager;

namespace Engine {
class TextAsset;
}
namespace LumoFramework {
class BaseDataManager;
class ResourcesManager;
} // namespace LumoFramework

/// Turns the config bundle into the look-ups, all within one frame: the work of the first start-up step.
class ConfigLoader {
public:
    static constexpr std::string_view BundleName = "configdata.motor3d";

    ConfigLoader(TableConfigManager& tables, LumoFramework::BaseDataManager& data) : m_Tables(tables), m_Data(data) {}

    /// For the callback of a request for the bundle: reads every table, registers its look-up, and gives back the
    /// request's reference. Throws an error that names the bundle or the table at which it stopped.
    void Load(LumoFramework::ResourcesManager& resources);
    /// The same with the table assets that `find` answers by their view names; null for one that is missing.
    void Load(const std::function<std::shared_ptr<Engine::TextAsset>(std::string_view viewName)>& find);

    /// Registers or fills the look-up of that table asset from the master table; nothing for a name that has none.
    void SetData(std::string_view viewConst);

private:
    TableConfigManager& m_Tables;
    LumoFramework::BaseDataManager& m_Data;
};
