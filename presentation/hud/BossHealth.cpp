/*
 * Keeps one health sum for all the bosses of a fight, including those that are called in later.
 * Init adds up the full health of the present bosses and of the ones their skill calls will bring,
 * then hooks itself to each present boss. Every hit on a hooked boss lowers the sum and is passed
 * on to the single listener. Later bosses are hooked through NewSplitEnemyCreated, which leaves
 * the sum as it is, since Init has counted them in advance.
 */
#include "presentation/hud/BossHealth.h"

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/damage/EntityHealth.h"
#include "engine/core/Numbers.h"
#include "engine/trees/TreeOwner.h"
#include "framework/core/InjectorFactory.h"
#include "framework/util/Split.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/SkillLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

std::vector<Entity*> BossHealth::FindBosses() {
    std::vector<Entity*> bosses;
    for (Entity* enemy : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Enemy))
        if (!enemy->Dead && IsBoss(enemy->ActorData))
            bosses.push_back(enemy);
    return bosses;
}

void BossHealth::Init(const std::vector<Entity*>& bosses) {
    m_FullHP = 0;
    for (const Entity* boss : bosses) {
        if (TreeOwner* tree = boss->GetComponent<TreeOwner>())
            m_FullHP += SplitBossHp(tree->Board().Get<std::string>("SkillCall"));
        if (const EntityHealth* health = boss->GetEntityHealth())
            m_FullHP += health->FullHP();
    }
    NewSplitEnemyCreated(bosses);
    m_CurHP = m_FullHP;
}

void BossHealth::NewSplitEnemyCreated(const std::vector<Entity*>& entities) {
    for (const Entity* entity : entities)
        if (EntityHealth* health = entity->GetEntityHealth(); health && IsBoss(entity->ActorData))
            health->lostHPListener = {this, &BossHealth::LostHP};
}

void BossHealth::LostHP(int actorId, std::int64_t lostHp) {
    m_CurHP -= lostHp;
    // Copied because the listener may destroy this object, and with it the member, while the call
    // is still running. Nothing after the call may touch a member.
    const auto listener = lostHPListener;
    listener(actorId, lostHp);
}

// Each part counts twice as often as the one before it. If "11|12|13" names three calls that each
// bring one boss of 100 health, the sum is 100 + 200 + 400 = 700. A part that is no number or has
// no row adds nothing, but still doubles the factor for the next.
std::int64_t BossHealth::SplitBossHp(std::string_view calls) {
    std::int64_t sum = 0;
    std::int64_t times = 1;
    for (const std::string_view part : Split(calls, '|')) {
        const auto callId = ParsePaddedNumber<int>(part);
        if (const SkillCallBusinessData* call = callId ? Tables::Row<SkillCallBusinessDataList>(*callId) : nullptr)
            for (const int monsterId : call->Monster)
                sum += times * GetMonsterHp(monsterId);
        times *= 2;
    }
    return sum;
}

std::int64_t BossHealth::GetMonsterHp(int monsterId) {
    const int chapter = Battle().CurrentChapter();
    const auto* monster = Tables::Get<MonsterBusinessDataList>().GetByActorId(chapter, monsterId);
    const ActorBusinessData* actor = monster ? Tables::Row<ActorBusinessDataList>(monster->ActorId) : nullptr;
    // Ordinary monsters add 0, in step with NewSplitEnemyCreated, which hooks bosses alone: health
    // whose loss is not reported would keep the sum from reaching 0.
    return IsBoss(actor) ? EnemyEntity::AttributesAtBirth(*actor, monster->Lv).TotalHp() : 0;
}
