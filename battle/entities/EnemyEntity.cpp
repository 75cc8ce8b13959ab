/*
 * Carries an enemy from its birth to its despawn. Its rows are looked up and its attributes scaled
 * by the level, then OnInit clears the aiming state, starts the tree and works out the gold
 * thresholds. From then on the fixed update tests for touches, while hits and aim signals come in
 * from outside. A death releases the target, plays the extras, pays the drops and records the id,
 * in that order. The despawn, brought by the tree, a timer or a withdrawal, gives back what is
 * left and leaves the entity manager before the remaining enemies are checked.
 */
#include "battle/entities/EnemyEntity.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/RuneEntity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/BulletManager.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/skills/Ability.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/paths/PathAgent.h"
#include "engine/paths/PathScanner.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "engine/trees/TreeOwner.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/resources/LoadIfKnown.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/TagConst.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/AnimatorConst.h"
#include "presentation/field/AnimatorControl.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/SkillLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Rows of `Global`.
constexpr int SlowMotionSpeedRow = 211;
// Holds the farthest distance at which a dropped rune may land from its centre.
constexpr int RuneRangeRow = 221;
// Holds the seconds for which a new enemy doesn't hurt by touch.
constexpr int ContactGraceRow = 225;
/// The row of `Event` that says how often a gold monster pays.
constexpr int CoinTrialEvent = 1;
/// The row of `SkillDamage` for a touch.
constexpr int ContactDamageId = 1;
/// The gap between two capsules that still counts as a touch.
constexpr float ContactReach = 0.5f;
// The length of one push before obstacles shorten it.
constexpr float PushDistance = 0.1f;
/// What a move keeps from an obstacle.
constexpr float ObstacleGap = 0.1f;
// A unit without a tree has nothing that would despawn it after death, so a timer does it after
// this time.
constexpr float SecondsDeadWithoutTree = 0.5f;

// One single id and a closed range: 20571 and 20944 count, 20570 and 20945 don't.
bool IsGoldMonster(int actorId) {
    return actorId == 2057 || (actorId >= 20571 && actorId <= 20944);
}

/// `rule` is a level row's `BossSlowMotion`.
bool DeservesSlowMotion(int rule, bool isBoss, bool isLast) {
    // Rule 1 takes any boss, 2 a boss that is also the last enemy, 3 the last enemy of whatever
    // kind; other values take none. A boss that dies while another enemy stands is slowed under 1
    // but not under 2 or 3.
    return (rule == 1 && isBoss) || (rule == 2 && isBoss && isLast) || (rule == 3 && isLast);
}

} // namespace

EnemyEntity::EnemyEntity() = default;
EnemyEntity::~EnemyEntity() = default;

// The base does the lookup. A failure is logged with the current and the unlocked chapter, and
// handed on as false.
bool EnemyEntity::FindRows(const ActorBusinessData& actor) {
    if (MonsterEntity::FindRows(actor))
        return true;
    LoggerHelper::ErrorFormat("current {0} unlock {1}", Battle().CurrentChapter(), Battle().UnlockChapter());
    return false;
}

// Reads both rows unchecked, so they must have been found before.
void EnemyEntity::InitAttributeData() {
    AttributeData = AttributesAtBirth(*ActorData, MonsterData()->Lv);
}

// Static, so the values can be had without an instance. The level's ratios multiply the rates: an
// extra attack rate of 1.2 with an AtkRatio of 1.5 gives 1.8. Without a level row the rates stay
// as the actor's level gives them.
AttributeBaseData EnemyEntity::AttributesAtBirth(const ActorBusinessData& actor, int level) {
    AttributeBaseData attributes = AttributesAtLevel(actor, level);
    if (const SceneLevelData* row = Battle().SceneLevelData) {
        attributes.ExtraAtkRate *= row->AtkRatio;
        attributes.ExtraHpRate *= row->HpRatio;
    }
    return attributes;
}

void EnemyEntity::OnInit() {
    m_CanBeAttack = true;
    m_BeAimed = false;
    // Gives back a ring left from before, ahead of the listener that may ask for a new one.
    ReturnToPool(m_BeAimedTrans);
    Events().Dispatch(BattleCommandEvent::HeroAddSearchEntity, this);
    // Removing before adding keeps it to one registration when the same object is initialised
    // again.
    StopListeningToAim();
    SignalOf<GameEnemyBeAimedSignal>().AddListener({this, &EnemyEntity::OnBeAimed});
    LayerManager::ChangeObjectTag(GetObject(), TagConst::EnemyTag);
    InitBehaviourTree(TIME::DELTA_TIME);
    PrepareWalking();
    MakeGoldThresholds();
    // Counted down in OnFixedUpdate; touches do nothing until it has run out.
    m_ColliderDamageProtectTime = Tables::GlobalFloat(ContactGraceRow);
    // ShowTips makes no arrow when this gave no template.
    m_TipsTemplate = LoadIfKnown<Template>(ViewConst::prefab_UIEnemyTips);
}

void EnemyEntity::PrepareWalking() {
    PrepareAgent();
    if (PathAgent* agent = EntityAIPath.Get()) {
        // The agent takes its size from the capsule, so paths are walked with the same body that
        // is used for touches. Without a capsule it keeps its own.
        if (const CapsuleCollider* capsule = GetCapsuleCollider()) {
            agent->Radius = capsule->Radius();
            agent->Height = capsule->Height();
        }
        agent->ConstrainInsideGraph = true;
    }
    if (PathScanner::Active())
        ChooseGraph();

    // Only elites and minions go on to the avoidance settings; NormalNpc is among those that stop
    // here.
    if (ActorData->ActorType != AttributeConst::EliteNpc && ActorData->ActorType != AttributeConst::MinionNpc)
        return;
    switch (ActorData->PosType) {
    // Ground units pass two bits and air units only the lower of them; any other position passes
    // no mask at all.
    case AttributeConst::GroundNpc: return AvoidOthers(0b11);
    case AttributeConst::AirNpc: return AvoidOthers(0b01);
    default: return AvoidOthers(std::nullopt);
    }
}

// Builds the falling list that OnBeHit takes from the front. A GoldProportion of 30 gives 70, 40
// and 10. Full health and zero are never in it, and a step of 100 or more leaves it empty.
void EnemyEntity::MakeGoldThresholds() {
    m_GoldProportions.clear();
    const EventData* event = IsGoldMonster(ActorData->ID) ? Tables::Row<EventDataList>(CoinTrialEvent) : nullptr;
    // A step of zero or less would keep the loop below from ending.
    if (!event || event->GoldProportion <= 0)
        return;
    for (int percent = 100 - event->GoldProportion; percent > 0; percent -= event->GoldProportion)
        m_GoldProportions.push_back(percent);
}

void EnemyEntity::AddBornBuff() {
    if (BuffSystem* buffs = GetBuffSystem())
        buffs->AttachBuff(MonsterData()->BuffID, this);
}

void EnemyEntity::OnFixedUpdate() {
    if (!IsInPlay())
        return;
    if (const CapsuleCollider* capsule = GetCapsuleCollider(); !Dead && capsule && capsule->Enabled()) {
        if (!IsTimeUp(m_ColliderDamageProtectTime)) {
            // Runs only while the capsule is enabled, so the grace time stands still when it is
            // off.
            m_ColliderDamageProtectTime -= Time::FixedDeltaTime;
        } else if (Time::FrameCount() % 10 == 0) {
            // Only on every tenth frame, which limits how often a touch can hurt. The arrow is
            // moved at the same pace, and not before the grace time is over.
            DealContactDamage(EntityType::Hero);
            DealContactDamage(EntityType::SubHero);
            UpdateTips();
        }
    }
    // Asked again, because the damage dealt above may have taken this enemy out of play.
    if (IsInPlay())
        ClampToMap(CapsuleRadius());
}

void EnemyEntity::DealContactDamage(EntityType victims) {
    // A copy, because a hero that dies leaves its group.
    const EntityManager::Entities& group = EntityMgr().GetEntityGroup(victims);
    // Handles, so a victim that is gone by its turn reads as null and is skipped. The member is
    // refilled for each group.
    m_Heros.assign(group.begin(), group.end());
    for (const LifeHandle<Entity>& victim : m_Heros) {
        if (!IsInPlay() || !victim || victim->Dead)
            continue;
        // Sub-heroes must also have a capsule and be open to attack; heroes are not asked for
        // either.
        if (victims == EntityType::SubHero && !(victim->GetCapsuleCollider() && victim->CanBeAttack()))
            continue;
        // Measured between the centres, without height. Radii of 0.5 and 0.4 touch up to a
        // distance of 1.4.
        if (ZorTransformExtention::DistanceXZ(GetTransform(), victim->GetTransform()) >
            victim->CapsuleRadius() + CapsuleRadius() + ContactReach)
            continue;
        // Hands over a copy of the attributes, and as the angle the enemy's own facing, not the
        // direction to the victim.
        CommonUtility::PerformDamage(this, AttributeBaseData(AttributeData), *victim, ContactDamageId,
                                     GetTransform().EulerAngles().y);
    }
}

void EnemyEntity::OnBeAimed(Entity* aEntity) {
    // An aim at another enemy, or at null, takes the ring and the arrow from this one.
    if (aEntity != this) {
        if (!m_BeAimedTrans)
            return;
        ReturnToPool(m_BeAimedTrans);
        m_BeAimed = false;
        HideTips();
    } else if (!std::exchange(m_BeAimed, true)) {
        // The exchange above lets only the first of several aims in a row ask for a ring.
        SpawnFromPool({.Name = ViewConst::prefab_Effect_Select_Enemy, .Parent = &BottomOrSelf()}, LifeHandle(this),
                      [this](Transform& ring) { ShowRing(ring); });
    }
}

// The ring comes through a callback, and the enemy may have died since it was asked for; then it
// goes straight back.
void EnemyEntity::ShowRing(Transform& ring) {
    m_BeAimedTrans = &ring;
    if (Dead)
        ReturnToPool(m_BeAimedTrans);
    else
        ShowTips();
}

void EnemyEntity::StopListeningToAim() {
    SignalOf<GameEnemyBeAimedSignal>().RemoveListener({this, &EnemyEntity::OnBeAimed});
}

// With an offset of (3, 0, 4) from `pos` and a free way, it moves 0.06 along x and 0.08 along z.
// The height is set to 0 whatever it was.
void EnemyEntity::PushByPlayer(Vec3 pos) {
    const Vec3 position = GetTransform().Position();
    const Vec3 move = GetMovePosition(Normalized(position - pos) * PushDistance);
    GetTransform().SetPosition({position.x + move.x, 0, position.z + move.z});
}

// Answers a displacement, not a place. With the nearest hit at 0.5 the move becomes 0.4 long; with
// one at 0.05 it becomes zero, never a step backwards. `m_Hits` serves only the running call.
Vec3 EnemyEntity::GetMovePosition(Vec3 move) {
    CastCapsule(move, /*widthScale=*/1, m_Hits);
    if (m_Hits.empty())
        return move;
    const float nearest = std::ranges::min(m_Hits, {}, &RaycastHit::Distance).Distance;
    return Normalized(move) * std::max(nearest - ObstacleGap, 0.0f);
}

void EnemyEntity::OnBeHit(float hittedAngle, bool playHitAni) {
    const EntityHealth& health = *GetEntityHealth();
    // Health below 1 plays no flinch, so a killing hit leaves the animator to the death.
    if (playHitAni && health.CurHP() >= 1 && CanFlinch()) {
        GetAnimatorControl()->SetTrigger(AnimatorConst::Trigger_BeHit);
        if (hittedAngle != 0)
            StartHittedScale(hittedAngle);
    }

    // One threshold for each hit, however many it has crossed.
    if (!m_GoldProportions.empty() && m_GoldProportions.front() >= static_cast<int>(health.HPRatio() * 100)) {
        // The front is always the next threshold. With 70, 40 and 10 left, a hit down to 35
        // percent pays for 70, and the next hit pays for 40. The cast cuts off fractions, so 70.5
        // percent already meets 70.
        m_GoldProportions.erase(m_GoldProportions.begin());
        OnCreateItem();
    }
}

bool EnemyEntity::CanFlinch() const {
    const int type = ActorData->ActorType;
    if (type != AttributeConst::NormalNpc && type != AttributeConst::EliteNpc && type != AttributeConst::MinionNpc)
        return false;
    const Ability* cast = GetAbilitySystem()->CurAbility();
    // Without a running cast it may always flinch; during one, only if the skill's row allows it
    // with a 1.
    return !cast || cast->SkillData->AnimationOrInterrupted == 1;
}

// Pausing keeps the tree, so that OnExitStun can set it going again.
void EnemyEntity::OnEnterStun() {
    if (TreeOwner* tree = GetTreeOwner())
        tree->Pause();
}

void EnemyEntity::OnExitStun() {
    // A despawn ends the stun's buff too, after it has stopped the tree.
    if (!Dead && !IsDespawning())
        EnableBT(true);
}

void EnemyEntity::OnDead() {
    BeginDeath();
    PlayDeathExtras();
    OnCreateItem();
    Battle().KilledEnemyList.push_back(EntityId);
}

void EnemyEntity::BeginDeath() {
    // A stun may have left the tree paused, and a paused tree would not play the death or despawn
    // the enemy.
    RunTree();
    StopBeingTarget();
    // It is the tree that takes the dead away, and the level doesn't end while one lies there.
    if (const TreeOwner* tree = GetTreeOwner(); !tree || !tree->HasTree())
        TimersManager::Delay(*this, SecondsDeadWithoutTree, {this, [this] { Despawn(); }}, TIME::DELTA_TIME);
}

// Shared by death and withdrawal. OnDespawn repeats the last two steps, so they must bear being
// called twice.
void EnemyEntity::StopBeingTarget() {
    LeaveHeroSearch();
    StopListeningToAim();
    DespawnHealthBar();
}

void EnemyEntity::PlayDeathExtras() {
    const SceneLevelData* level = Battle().SceneLevelData;
    if (!level)
        return;
    // The dying enemy stays in its group until OnDespawn removes it, so the last one is found at a
    // count of 1, not 0.
    const bool isLast = EntityMgr().GetSelfGroupCount(EntityType::Enemy) == 1;
    if (DeservesSlowMotion(level->BossSlowMotion, IsBoss(ActorData), isLast))
        GameLogic::PlaySlowMotion(&GetTransform(), Tables::GlobalFloat(SlowMotionSpeedRow));
    // The bullet manager gets its next-level call as soon as the last enemy of a boss level dies.
    if (isLast && Battle().CurrentLevelType() == StageLevelType::eBossLevel)
        InjectorFactory::Get<BulletManager>().OnEnterNextLevel();
}

// Runs at death and also at each gold threshold, so one enemy may come here several times. Without
// a gate record nothing drops. Rune and blood bag are looked up separately, and an id in both
// gives both.
void EnemyEntity::OnCreateItem() {
    const BattleManager& battle = Battle();
    if (!battle.m_StageGateRecord)
        return;
    InjectorFactory::Get<GameDropItemManager>().DropGateRewards(EntityId, GetTransform().Position());
    if (const auto rune = battle.RuneEnemyDict.find(EntityId); rune != battle.RuneEnemyDict.end())
        DropRune(rune->second);
    if (std::ranges::find(battle.BloodEnemyList, EntityId) != battle.BloodEnemyList.end())
        DropRune(RuneEntity::BloodBagId);
}

void EnemyEntity::DropRune(int runeId) {
    // Drops land around the main hero, and around the enemy only when there is no hero.
    const Transform* hero = GameNode::MainHero();
    const Vec3 place =
        CommonUtility::GetRandomRoundEmptyCell((hero ? *hero : GetTransform()).Position(), /*min=*/0,
                                               Tables::GlobalInt(RuneRangeRow), /*canMove=*/true, /*containPos=*/false);
    // Captures the id alone, since the enemy may be gone when the rune arrives.
    const auto onArrival = [runeId](Transform& instance) {
        RuneEntity& rune = TakeOrAdd<RuneEntity>(instance);
        rune.RemoveEnterNextLevel = true;
        rune.Init(EntityManager::GenerateSerialId(), runeId, EntityType::Rune);
    };
    SpawnFromPool({.Name = fmt::format("prefab_Rune_{0}", runeId), .Parent = GameNode::EnemyRoot(), .Position = place},
                  BattleVisit::Current(), onArrival);
}

// Leaves without dying: no drops, no slow motion and no entry in the killed list.
void EnemyEntity::OnAutoDespawn() {
    StopBeingTarget();
    Despawn();
}

void EnemyEntity::OnDespawn() {
    HideTips();
    ReturnToPool(m_BeAimedTrans);
    EnableBT(false);
    UnbindAgent();
    DespawnHealthBar();
    StopListeningToAim();
    // Must come before the check below, which would otherwise still find this enemy. Withdrawn
    // enemies and a finished battle skip that check.
    EntityMgr().RemoveEntity(this);
    if (!IsWithdrawing() && !Battle().BattleFinish())
        EntityMgr().CheckEnemyType();
}

void EnemyEntity::Describe(TypeBuilder<EnemyEntity>& type) {
    type.Base<MonsterEntity>();
}
