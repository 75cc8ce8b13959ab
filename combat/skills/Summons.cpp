/*
 * Carries out the order to bring in one actor, in stages that may run later: the announcement, the
 * spawn from the pool and the set-up on arrival. Each later stage holds its own copy of the order,
 * so the caller's may be gone by then. Tickets taken at construction tell these stages whether the
 * order still stands. Enemies and allies share the spawn and differ in their parent and their
 * arrival function.
 */
#include "combat/skills/Summons.h"

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/SubHeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/bullets/BulletManager.h"
#include "combat/effects/TimedEffect.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/tween/Tween.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ViewConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Unscaled.
constexpr float AnnouncementSeconds = 0.5f;
constexpr float SplitSeconds = 0.2f;
constexpr float EffectSeconds = 1;

void PlayEffect(std::string_view name, Vec3 position) {
    SpawnTimedEffect({.Name = name, .Position = position, .Seconds = EffectSeconds, .KeepsOwnDuration = true});
}

void Slide(Transform& mover, Vec3 to) {
    // The start is captured once, so each share is measured from the same point: 0.5 is halfway.
    const auto place = [&mover, from = mover.Position(), to](float share) { mover.SetPosition(Lerp(from, to, share)); };
    Tween::Float(0, 1, SplitSeconds, {&mover, InThisLife(mover, place)});
}

} // namespace

// Copies keep the tickets taken here instead of drawing new ones, so waiting doesn't renew an
// order.
Summons::Summons(int actorId, Vec3 position, const SkillCallBusinessData* call)
    : m_ActorId(actorId), m_Position(position), m_Call(call),
      m_UntilAllRemoved(InjectorFactory::Get<BulletManager>().UntilAllRemoved()) {}

bool Summons::IsVoid() const {
    return !m_Visit || !m_UntilAllRemoved;
}

void Summons::AnnounceEnemy() const {
    PlayEffect(ViewConst::prefab_Effect_Common_zhaohuan, m_Position);
    // Copies the order, because the caller's may be a local that ends before the delay does.
    TimersManager::Delay(AnnouncementSeconds, [*this] { CreateEnemy(); });
}

void Summons::SplitEnemyOff(Vec3 origin) const {
    // The origin goes into a copy, and `m_Position` stays the end of the slide.
    Summons split = *this;
    split.m_Origin = origin;
    split.CreateEnemy();
}

void Summons::CreateEnemy() const {
    // Asked here for the time of the delay, and again in `Spawn` for the time until the instance
    // arrives.
    if (IsVoid())
        return;
    const int chapter = Battle().CurrentChapter();
    // An enemy needs a monster row for the current chapter; an ally only needs its actor row.
    if (Tables::Get<MonsterBusinessDataList>().GetByActorId(chapter, m_ActorId))
        Spawn(GameNode::EnemyRoot(), &Summons::OnEnemyArrived);
    else
        LogInDebugMode(fmt::format("找不到怪物monster数据 actorId : {0}", m_ActorId)); // no monster row for this actor
}

void Summons::CreateAlly() const {
    Spawn(GameNode::HeroRoot(), &Summons::OnAllyArrived);
}

void Summons::Spawn(Transform* root, Arrival onArrival) const {
    const ActorBusinessData* actor = Tables::Get<ActorBusinessDataList>().Get(m_ActorId);
    if (!actor)
        return;
    // Inside the lambda `this` is the captured copy. An instance that arrives for a void order
    // goes straight back to the pool, or it would stay without a set-up.
    const auto receive = [*this, onArrival](Transform& instance) {
        if (IsVoid())
            Post<DespawnToPoolSignal>(&instance);
        else
            (this->*onArrival)(instance);
    };
    SpawnFromPool({.Name = ModelOf(*actor), .Parent = root, .Position = m_Origin.value_or(m_Position)}, m_Visit,
                  receive);
}

bool Summons::Init(Entity& entity, EntityType type) const {
    // Written even without a call, which clears the mark that a pooled entity may have kept.
    entity.RemoveEnterNextLevel = m_Call && m_Call->OrRemoved == 1;
    return entity.Init(EntityManager::GenerateSerialId(), m_ActorId, type) && entity.IsInPlay();
}

void Summons::OnEnemyArrived(Transform& instance) const {
    auto& enemy = Entity::TakeOrAdd<EnemyEntity>(instance);
    if (!Init(enemy, EntityType::Enemy))
        return;
    // Only a split has an origin. The instance was spawned there, so the slide starts from it.
    if (m_Origin)
        Slide(instance, m_Position);
    if (IsBoss(enemy.ActorData))
        Post<CreateBossHPSignal>();
    else
        enemy.AttachHealthBar();
    PlayBirthEffect(enemy);
    Post<CreateEnemyFromTimeLineSignal>();
}

void Summons::OnAllyArrived(Transform& instance) const {
    auto& ally = Entity::TakeOrAdd<SubHeroEntity>(instance);
    // Not shortened by the attack speed; 0 when there is no call row.
    ally.LifeTime = m_Call ? SkillSeconds(m_Call->Duration) : 0;
    if (Init(ally, EntityType::SubHero))
        PlayBirthEffect(ally);
}

void Summons::PlayBirthEffect(const Entity& entity) const {
    if (m_Call)
        PlayEffect(m_Call->BornRes, entity.CenterOrSelf().Position());
}
