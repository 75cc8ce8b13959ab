/*
 * Reads the config tables one after another into the master table and builds a look-up from each
 * that has one. The array Assets drives it all: it gives the load order and, for each table, the
 * function that takes its records. Most functions register a new look-up; a few fill one that must
 * already be there, so the order matters. Load walks the whole array and stops at the first error,
 * while SetData repeats the step for a single table.
 */
#include "tables/ConfigLoader.h"

#include "framework/mvc/BaseDataManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"
#include "tables/TableConfigManager.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/BulletLookups.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/ShotLookups.h"
#include "tables/lookups/SkillLookups.h"
#include "tables/lookups/StageLookups.h"

#include <algorithm>

using LumoFramework::BaseDataManager;
using LumoFramework::ResourcesManager;
using LumoFramework::ViewConst;

// The framework finds the sound table by its own constant; if the two ids drifted apart, it would
// look in the wrong place, so the build stops instead.
static_assert(ModelConst::Sound_DATA == LumoFramework::ISoundTable::DataId);

namespace {

/// The data manager logs a look-up that can't be built and leaves its id empty; loading goes on.
template <class T, auto Records>
void RegisterLookup(const main::Table& table, BaseDataManager& data) {
    // The member pointer is a template argument, so each pair of look-up and records gives a plain
    // function that fits ConfigAsset::SetData.
    Tables::Register<T>(data, table.*Records);
}

// For tables that add to an existing look-up. If that one is missing, for instance because it
// couldn't be built, this throws, and Load reports it under the table that wanted to add its rows.
template <class T>
T& Registered(const BaseDataManager& data) {
    constexpr int id = Tables::IdOf<T>;
    T* lookup = data.GetBusinessData<T>(id);
    if (!lookup)
        throw std::runtime_error(fmt::format("There is no look-up with the id {0} to take its rows", id));
    return *lookup;
}

void FillStages(const main::Table& table, BaseDataManager& data) {
    Registered<StageWorldData>(data).SetStageData(table.Stage);
}

void FillLevels(const main::Table& table, BaseDataManager& data) {
    Registered<WorldBusinesssData>(data).SetSceneLevelData(table.StageLevel);
}

void AddBossStages(const main::Table& table, BaseDataManager& data) {
    // The boss stages go into the same object as the monsters, which registering Monster creates.
    Registered<MonsterBusinessDataList>(data).SetBossStageDatas(table.BossStage);
}

void OfferLanguages(const main::Table& table, BaseDataManager&) {
    for (const main::LanguageBase& language : table.LanguageBase)
        if (language.IsUsed > 0)
            LanguageManager::AddLanguage(language.LanguageType);
}

/// One table file of the bundle, and what becomes of its records.
struct ConfigAsset {
    std::string_view ViewName;
    /// Null when they only stay in the master table.
    void (*SetData)(const main::Table& table, BaseDataManager& data) = nullptr;
};

// LOOKUP(Actor, ActorBusinessDataList) becomes the entry with ViewConst::bytes_Actor and
// RegisterLookup<ActorBusinessDataList, &main::Table::Actor>. The table's name therefore has to be
// the same in ViewConst and in main::Table, or the entry doesn't compile.
#define LOOKUP(table, lookup) {ViewConst::bytes_##table, RegisterLookup<lookup, &main::Table::table>}

/// In load order. `BossStage` must follow `Monster`. `World` is read twice, which changes no look-up.
constexpr ConfigAsset Assets[] = {
    LOOKUP(Actor, ActorBusinessDataList),
    LOOKUP(SkillBulletHole, SkillBulletHoleBusinessDataList),
    LOOKUP(SkillBulletLinear, SkillBulletLinearBusinessDataList),
    LOOKUP(SkillBulletNways, SkillBulletNwaysBusinessDataList),
    LOOKUP(SkillBulletRandom, SkillBulletRandomBusinessDataList),
    LOOKUP(SkillBulletSin, SkillBulletSinBusinessDataList),
    LOOKUP(SkillBulletSpiral, SkillBulletSpiralBusinessDataList),
    LOOKUP(SkillTimeLine, SkillTimeLineBusinessDataList),
    LOOKUP(Skill, SkillBusinessDataList),
    LOOKUP(SkillMove, SkillMoveBusinessDataList),
    LOOKUP(ActorStar, ActorStarBusinessDataList),
    LOOKUP(ActorAttr, ActorAttrBusinessDataList),
    LOOKUP(ActorLevelUp, ActorLevelUpBusinessDataList),
    LOOKUP(Attribute, AttributeBusinessDataList),
    {ViewConst::bytes_World},
    {ViewConst::bytes_Stage, FillStages},
    LOOKUP(Buff, BuffBusinessDataList),
    LOOKUP(Monster, MonsterBusinessDataList),
    {ViewConst::bytes_World},
    {ViewConst::bytes_StageLevel, FillLevels},
    LOOKUP(SkillDamage, SkillDamageBusinessDataList),
    LOOKUP(SkillBulletParabola, SkillBulletParabolaBusinessDataList),
    LOOKUP(SkillBulletCommon, SkillBulletCommonBusinessDataList),
    LOOKUP(SkillBulletType0, SkillBulletType0BusinessDataList),
    LOOKUP(SkillBulletType1, SkillBulletType1BusinessDataList),
    LOOKUP(SkillBulletType2, SkillBulletType2BusinessDataList),
    LOOKUP(SkillBulletType3, SkillBulletType3BusinessDataList),
    LOOKUP(SkillBulletType4, SkillBulletType4BusinessDataList),
    LOOKUP(SkillBulletType5, SkillBulletType5BusinessDataList),
    LOOKUP(SkillBulletType6, SkillBulletType6BusinessDataList),
    LOOKUP(SkillBulletType7, SkillBulletType7BusinessDataList),
    LOOKUP(SkillBulletType8, SkillBulletType8BusinessDataList),
    LOOKUP(SkillBulletType9, SkillBulletType9BusinessDataList),
    LOOKUP(SkillBulletType10, SkillBulletType10BusinessDataList),
    LOOKUP(Global, GlobalBusinessDataList),
    LOOKUP(PassiveSkill, PassiveSkillBusinessDataList),
    {ViewConst::bytes_Language_ChineseSimplified},
    {ViewConst::bytes_Language_English},
    LOOKUP(BossHpNum, BossHPNumberBusinessDataList),
    LOOKUP(Npc, NPCBusinessData),
    LOOKUP(Store, StoreBusinessDataList),
    LOOKUP(PassiveSkillPool, PassiveSkillPoolBusinessDataList),
    LOOKUP(Item, ItemBusinessDataList),
    LOOKUP(SkillCall, SkillCallBusinessDataList),
    LOOKUP(StageLevelUp, StageLevelUpDataList),
    LOOKUP(ActorBattleLv, ActorBattleLvBusinessDataList),
    LOOKUP(ActorCall, ActorCallBusinessDataList),
    LOOKUP(Iap, IapBusinessDataList),
    LOOKUP(SkillBulletSpiralNway, SkillBulletSpiralNwayBusinessDataList),
    {ViewConst::bytes_LanguageBase, OfferLanguages},
    LOOKUP(LogServer, LogServerBusinessDataList),
    LOOKUP(Sound, SoundBusinessDataList),
    LOOKUP(Equip, EquipBusinessDataList),
    LOOKUP(Event, EventDataList),
    {ViewConst::bytes_BossStage, AddBossStages},
};

// The bundle was requested as resident, so the unload has to include resident ones to have an
// effect on it.
void ReleaseBundle(ResourcesManager& resources) {
    resources.UnloadAssetBundle(ConfigLoader::BundleName, /*isUnloadResident=*/true, /*bDependencies=*/false);
}

} // namespace

void ConfigLoader::Load(ResourcesManager& resources) {
    // The request's callback carries no result, so a failed load shows only in the bundle not
    // being found.
    if (!resources.FindLoaded(BundleName))
        throw std::runtime_error(fmt::format("The config bundle {0} can't be loaded", BundleName));
    Load([&](std::string_view viewName) {
        const auto file = resources.LoadAssetSync<Engine::TextAsset>(viewName, BundleName);
        // That took a reference of its own; the request's keeps the bundle open until the last table.
        ReleaseBundle(resources);
        return file;
    });
    ReleaseBundle(resources);
}

void ConfigLoader::Load(const std::function<std::shared_ptr<Engine::TextAsset>(std::string_view)>& find) {
    // These two are registered empty, because StageLevel and Stage only fill them through
    // Registered, which throws when there is nothing to fill.
    Tables::Register<WorldBusinesssData>(m_Data);
    Tables::Register<StageWorldData>(m_Data);
    for (const ConfigAsset& asset : Assets) {
        try {
            const auto file = find(asset.ViewName);
            // Thrown inside the try, so the handler below puts the table's name in front, as it
            // does for errors from parsing or from SetData.
            if (!file)
                throw std::runtime_error(fmt::format("It is missing from {0}", BundleName));
            // Only the first underscore counts: a view name such as bytes_Language_English gives
            // Language_English. In a name without one, find answers npos, adding 1 wraps to 0, and
            // the whole name is used.
            m_Tables.LoadTable(asset.ViewName.substr(asset.ViewName.find('_') + 1), file->Bytes());
            // The records must be in the master table first, since SetData reads them from there.
            SetData(asset.ViewName);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("Config table {0}: {1}", asset.ViewName, error.what()));
        }
    }
}

void ConfigLoader::SetData(std::string_view viewConst) {
    // The search stops at the first match. That is enough for World, which is listed twice, as
    // both entries have no function.
    const ConfigAsset* asset = std::ranges::find(Assets, viewConst, &ConfigAsset::ViewName);
    if (asset != std::end(Assets) && asset->SetData)
        asset->SetData(m_Tables.MainTable, m_Data);
}
