#include "tables/ConfigLoader.h"

#include "framework/mvc/BaseDataManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"
#include "tables/ModelConst.h"
#include "tables/TableConfigManager.h"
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

static_assert(ModelConst::Sound_DATA == LumoFramework::ISoundTable::DataId);

namespace {

/// The data manager logs a look-up that can't be built and leaves its id empty; loading goes on.
template <class T, int Id, auto Records>
void RegisterLookup(const main::Table& table, BaseDataManager& data) {
    data.SetBusinessData<T>(Id, table.*Records);
}

template <class T>
T& Registered(const BaseDataManager& data, int id) {
    T* lookup = data.GetBusinessData<T>(id);
    if (!lookup)
        throw std::runtime_error(fmt::format("There is no look-up with the id {0} to take its rows", id));
    return *lookup;
}

void FillStages(const main::Table& table, BaseDataManager& data) {
    Registered<StageWorldData>(data, ModelConst::STAGEWORLD_DATA).SetStageData(table.Stage);
}

void FillLevels(const main::Table& table, BaseDataManager& data) {
    Registered<WorldBusinesssData>(data, ModelConst::WORLDBUSINESS_DATA).SetSceneLevelData(table.StageLevel);
}

void AddBossStages(const main::Table& table, BaseDataManager& data) {
    Registered<MonsterBusinessDataList>(data, ModelConst::MONSTER_DATA).SetBossStageDatas(table.BossStage);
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

#define LOOKUP(table, lookup, id)                                                                                      \
    { ViewConst::bytes_##table, RegisterLookup<lookup, ModelConst::id, &main::Table::table> }

/// In load order. `BossStage` must follow `Monster`. `World` is read twice, which changes no look-up.
constexpr ConfigAsset Assets[] = {
    LOOKUP(Actor, ActorBusinessDataList, ACTOR_DATA),
    LOOKUP(SkillBulletHole, SkillBulletHoleBusinessDataList, SKILLBULLETHOLE_DATA),
    LOOKUP(SkillBulletLinear, SkillBulletLinearBusinessDataList, SKILLBULLETlINEAR_DATA),
    LOOKUP(SkillBulletNways, SkillBulletNwaysBusinessDataList, SKILLBULLETNWAYS_DATA),
    LOOKUP(SkillBulletRandom, SkillBulletRandomBusinessDataList, SKILLBULLETRANDOM_DATA),
    LOOKUP(SkillBulletSin, SkillBulletSinBusinessDataList, SKILLBULLETSIN_DATA),
    LOOKUP(SkillBulletSpiral, SkillBulletSpiralBusinessDataList, SKILLBULLETSPIRAL_DATA),
    LOOKUP(SkillTimeLine, SkillTimeLineBusinessDataList, SKILLTIMELINELIST_DATA),
    LOOKUP(Skill, SkillBusinessDataList, SKILLLIST_DATA),
    LOOKUP(SkillMove, SkillMoveBusinessDataList, SKILLMOVE_DATA),
    LOOKUP(ActorStar, ActorStarBusinessDataList, ACTORSTAR_DATA),
    LOOKUP(ActorAttr, ActorAttrBusinessDataList, ACTORATTR_DATA),
    LOOKUP(ActorLevelUp, ActorLevelUpBusinessDataList, ACTORLEVELUP_DATA),
    LOOKUP(Attribute, AttributeBusinessDataList, ATTRIBUTE_DATA),
    {ViewConst::bytes_World},
    {ViewConst::bytes_Stage, FillStages},
    LOOKUP(Buff, BuffBusinessDataList, BUFF_DATA),
    LOOKUP(Monster, MonsterBusinessDataList, MONSTER_DATA),
    {ViewConst::bytes_World},
    {ViewConst::bytes_StageLevel, FillLevels},
    LOOKUP(SkillDamage, SkillDamageBusinessDataList, SKILLDAMAGE_DATA),
    LOOKUP(SkillBulletParabola, SkillBulletParabolaBusinessDataList, SKILLBULLETPARABOLA_DATA),
    LOOKUP(SkillBulletCommon, SkillBulletCommonBusinessDataList, SKILLBULLETCOMMON_DATA),
    LOOKUP(SkillBulletType0, SkillBulletType0BusinessDataList, SKILLBULLETTYPE0_DATA),
    LOOKUP(SkillBulletType1, SkillBulletType1BusinessDataList, SKILLBULLETTYPE1_DATA),
    LOOKUP(SkillBulletType2, SkillBulletType2BusinessDataList, SKILLBULLETTYPE2_DATA),
    LOOKUP(SkillBulletType3, SkillBulletType3BusinessDataList, SKILLBULLETTYPE3_DATA),
    LOOKUP(SkillBulletType4, SkillBulletType4BusinessDataList, SKILLBULLETTYPE4_DATA),
    LOOKUP(SkillBulletType5, SkillBulletType5BusinessDataList, SKILLBULLETTYPE5_DATA),
    LOOKUP(SkillBulletType6, SkillBulletType6BusinessDataList, SKILLBULLETTYPE6_DATA),
    LOOKUP(SkillBulletType7, SkillBulletType7BusinessDataList, SKILLBULLETTYPE7_DATA),
    LOOKUP(SkillBulletType8, SkillBulletType8BusinessDataList, SKILLBULLETTYPE8_DATA),
    LOOKUP(SkillBulletType9, SkillBulletType9BusinessDataList, SKILLBULLETTYPE9_DATA),
    LOOKUP(SkillBulletType10, SkillBulletType10BusinessDataList, SKILLBULLETTYPE10_DATA),
    LOOKUP(Global, GlobalBusinessDataList, GLOBAL_DATA),
    LOOKUP(PassiveSkill, PassiveSkillBusinessDataList, PASSIVESKILL_DATA),
    {ViewConst::bytes_Language_ChineseSimplified},
    {ViewConst::bytes_Language_English},
    LOOKUP(BossHpNum, BossHPNumberBusinessDataList, BOSSHPNUM_DATA),
    LOOKUP(Npc, NPCBusinessData, NPC_DATA),
    LOOKUP(Store, StoreBusinessDataList, STORE_DATA),
    LOOKUP(PassiveSkillPool, PassiveSkillPoolBusinessDataList, PASSIVESKILLPOOL_DATA),
    LOOKUP(Item, ItemBusinessDataList, ITEM_DATA),
    LOOKUP(SkillCall, SkillCallBusinessDataList, SKILLCALL_DATA),
    LOOKUP(StageLevelUp, StageLevelUpDataList, STAGE_LEVEL_UP_DATA),
    LOOKUP(ActorBattleLv, ActorBattleLvBusinessDataList, ACTORBATTLELV_DATA),
    LOOKUP(ActorCall, ActorCallBusinessDataList, ACTORCALL_DATA),
    LOOKUP(Iap, IapBusinessDataList, IAP_DATA),
    LOOKUP(SkillBulletSpiralNway, SkillBulletSpiralNwayBusinessDataList, SKILLBULLETSPIRALNWAY_DATA),
    {ViewConst::bytes_LanguageBase, OfferLanguages},
    LOOKUP(LogServer, LogServerBusinessDataList, LOGSERVER_DATA),
    LOOKUP(Sound, SoundBusinessDataList, Sound_DATA),
    LOOKUP(Equip, EquipBusinessDataList, EQUIP_DATA),
    LOOKUP(Event, EventDataList, EVENT_DATA),
    {ViewConst::bytes_BossStage, AddBossStages},
};

void ReleaseBundle(ResourcesManager& resources) {
    resources.UnloadAssetBundle(ConfigLoader::BundleName, /*isUnloadResident=*/true, /*bDependencies=*/false);
}

} // namespace

void ConfigLoader::Load(ResourcesManager& resources) {
    if (!resources.FindLoaded(BundleName))
        throw std::runtime_error(fmt::format("The config bundle {0} can't be loaded", BundleName));

    m_Data.SetBusinessData<WorldBusinesssData>(ModelConst::WORLDBUSINESS_DATA);
    m_Data.SetBusinessData<StageWorldData>(ModelConst::STAGEWORLD_DATA);
    for (const ConfigAsset& asset : Assets) {
        try {
            LoadAsset(resources, asset.ViewName);
            SetData(asset.ViewName);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("Config table {0}: {1}", asset.ViewName, error.what()));
        }
    }
    ReleaseBundle(resources);
}

void ConfigLoader::SetData(std::string_view viewConst) {
    const ConfigAsset* asset = std::ranges::find(Assets, viewConst, &ConfigAsset::ViewName);
    if (asset != std::end(Assets) && asset->SetData)
        asset->SetData(m_Tables.MainTable, m_Data);
}

void ConfigLoader::LoadAsset(ResourcesManager& resources, std::string_view viewConst) {
    const auto file = resources.LoadAssetSync<Engine::TextAsset>(viewConst, BundleName);
    // That took a reference of its own; the request's keeps the bundle open until the last table.
    ReleaseBundle(resources);
    if (!file)
        throw std::runtime_error(fmt::format("It is missing from {0}", BundleName));
    m_Tables.LoadTable(viewConst.substr(viewConst.find('_') + 1), file->Bytes());
}
