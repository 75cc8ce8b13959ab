/*
 * Gives the idle mode's enemies and heroes their own behaviour. A dying enemy reports to
 * HookManager, then may drop coins or boxes by the rules of two Global rows, and a drop sets the
 * shared recycle clock going. Heroes take their attributes from the scripts and their skill levels
 * from the command that spawns them.
 */
#include "battle/modes/HookEntities.h"

#include "battle/entities/EntityManager.h"
#include "battle/modes/HookManager.h"
#include "battle/world/GameDropItemManager.h"
#include "combat/attributes/AttrItemData.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/core/Describe.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "framework/core/InjectorFactory.h"
#include "framework/util/Split.h"
#include "presentation/field/UIDropItemData.h"
#include "shell/game/ItemConst.h"
#include "shell/script/LuaManager.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Rows of the `Global` table.
/// The chances of a coin and of a box, in percent: "30|20".
constexpr int OrdinaryLootRow = 114;
/// The least and the most coins, then boxes: "5&10|1&2".
constexpr int BossLootRow = 115;
constexpr int FullEnergyRow = 220;

/// Seconds from a drop to the collection of all that lie there by then.
constexpr float RecycleSeconds = 30;

/// The two numbers of a text from that row; none, and logged, when it has another form.
std::optional<std::pair<int, int>> ReadPair(std::string_view text, char separator, int row) {
    // Split has to give at least one part here. Parts after the second are ignored.
    const auto parts = Split(text, separator);
    const auto first = ParsePaddedNumber<int>(parts[0]);
    const auto second = parts.size() > 1 ? ParsePaddedNumber<int>(parts[1]) : std::nullopt;
    if (first && second)
        return std::pair(*first, *second);
    LoggerHelper::ErrorFormat("Global row {0}: \"{1}\" isn't two numbers with \"{2}\" between them", row, text,
                              separator);
    return std::nullopt;
}

} // namespace

void HookEnemyEntity::Describe(TypeBuilder<HookEnemyEntity>& type) {
    type.Base<EnemyEntity>();
}

void HookEnemyEntity::OnAwake() {
    EnemyEntity::OnAwake();
    m_CanBeAttack = true;
}

void HookEnemyEntity::OnDead() {
    BeginDeath();
    OnDeadToDo();
    // The loot takes the enemy's position, so it has to fall before the instance is moved or
    // reused.
    OnCreateItem();
}

void HookEnemyEntity::OnDeadToDo() {
    InjectorFactory::Get<HookManager>().OneDead(this);
}

void HookEnemyEntity::OnCreateItem() {
    // A boss sets the recycling going whatever its drop came to. A normal monster does so after a
    // lucky draw, and an elite leaves here without loot.
    if (IsBoss(ActorData))
        DropBossLoot();
    else if (ActorData->ActorType != AttributeConst::NormalNpc || !DropOrdinaryLoot())
        return;

    auto& manager = InjectorFactory::Get<HookManager>();
    manager.needRecycle = true;
    // A running clock isn't restarted: something dropped 10 seconds after the first is collected
    // with it, 20 seconds later.
    if (manager.recycleTime <= 0)
        manager.recycleTime = RecycleSeconds;
}

bool HookEnemyEntity::DropOrdinaryLoot() {
    const auto chances = ReadPair(Tables::GlobalString(OrdinaryLootRow), '|', OrdinaryLootRow);
    if (!chances)
        return false;
    const auto [coin, box] = *chances;
    // One draw decides for coin and box together, so an enemy drops one of them at most.
    const int drawn = Random::Range(0, 100);
    if (drawn <= coin)
        Drop(ItemConst::Gold, 1);
    else if (drawn <= coin + box)
        Drop(ItemConst::InGameBox, 1);
    else
        return false;
    return true;
}

void HookEnemyEntity::DropBossLoot() {
    constexpr int Items[] = {ItemConst::Gold, ItemConst::InGameBox};
    const auto ranges = Split(Tables::GlobalString(BossLootRow), '|');
    // "5&10|1&2" gives five to ten coins and one or two boxes; the 1 is added because the upper
    // end of Range is left out. A most of 0 drops nothing, and a malformed range is logged and
    // costs only its own item.
    for (std::size_t i = 0; i < std::size(Items) && i < ranges.size(); ++i)
        if (const auto range = ReadPair(ranges[i], '&', BossLootRow); range && range->second >= 1)
            Drop(Items[i], Random::Range(range->first, range->second + 1));
}

void HookEnemyEntity::Drop(int itemId, int count) {
    InjectorFactory::Get<GameDropItemManager>().Execute(
        DropItemBehaviorType::Create, UIDropItemData{GetTransform().Position(), itemId, count, RewardType::Normal});
}

void HookHeroEntity::Describe(TypeBuilder<HookHeroEntity>& type) {
    type.Base<WalkingEntity>();
}

void HookHeroEntity::InitTalentData(int normalSkillLevel, int initiativeSkillLevel) {
    NormalSkillLevel = normalSkillLevel;
    InitiativeSkillLevel = initiativeSkillLevel;
}

void HookHeroEntity::OnAwake() {
    WalkingEntity::OnAwake();
    m_CanBeAttack = true;
}

void HookHeroEntity::InitAttributeData() {
    const auto attributes = std::make_shared<AttrItemData>();
    // The script fills the object it is handed. Without scripts the attributes keep their
    // defaults.
    if (const auto* scripts = InjectorFactory::Find<LuaManager>())
        scripts->CallFunction("AttrCenter.RefreshAttrItemData", attributes, ActorData->ID);
    AttributeData = AttributeBaseData(*attributes, /*extraAtkRate=*/1, /*extraHpRate=*/1);
}

void HookHeroEntity::OnInit() {
    m_FullEnergy = Tables::GlobalFloat(FullEnergyRow);
}

void HookHeroEntity::OnDespawn() {
    EntityMgr().RemoveEntity(this);
}
