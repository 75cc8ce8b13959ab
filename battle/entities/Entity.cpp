/*
 * Runs the life of a battle actor on a pooled scene object. The component wakes once and finds its
 * anchors and colliders; each `Init` then reads the table rows, makes fresh combat systems, fills
 * the attributes and health, and lists the entity in the registry. Fixed steps drive the systems
 * until `Despawn` releases them and gives the object to its pool. Callbacks may end that life in
 * the middle of a method, so the code tests `m_IsInPlay`, `m_IsDespawning` and life handles again
 * after calls that leave it. Dropped systems are retired, not freed at once, because one of them
 * may still be running.
 */
#include "battle/entities/Entity.h"

#include "battle/entities/EntityLooks.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/LayerManager.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/EncircleRings.h"
#include "combat/bullets/SkillBulletType4View.h"
#include "combat/damage/HeroEntityHealth.h"
#include "combat/effects/AutoDespawnView.h"
#include "combat/effects/TimedEffect.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/SkillMoveSystem.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/paths/PathAgent.h"
#include "engine/physics/Collider.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/ScopeExit.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/AnimatorConst.h"
#include "presentation/field/AnimatorControl.h"
#include "presentation/field/HealthViewBase.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float DeathEffectSeconds = 2;
constexpr float TeleportEffectSeconds = 0.5f;

// True once the object's life has ended and no new one has begun. `Die`, `AutoDespawn` and
// `Despawn` use it to turn away late calls on an object that has gone back already.
bool IsInPool(const Entity& entity) {
    return (entity.Life() & Object::BetweenLives) != 0;
}

/// For those that their kind has left listed, a hero that hasn't died among them: they would go on being targets.
void Unregister(Entity& entity) {
    // `Find` allows for a missing registry, since this also runs from `OnDestroy`. `HasEntity` is
    // asked first because the entity may have been taken off the list already.
    if (EntityManager* registry = InjectorFactory::Find<EntityManager>(); registry && registry->HasEntity(&entity))
        registry->RemoveEntity(&entity);
}

void DespawnChildrenOf(Transform* anchor) {
    if (!anchor)
        return;
    // Goes backwards because a despawned child may leave the anchor at once, and tests the index
    // again because one despawn may take others along. With three children, if the post for index
    // 2 removes two of them, index 1 is skipped and index 0 still gets its turn.
    for (int i = anchor->ChildCount() - 1; i >= 0; --i)
        if (i < anchor->ChildCount())
            Post<DespawnToPoolSignal>(&anchor->GetChild(i));
}

// Reads just `ActorData` and the transforms, which `ReleaseSystems` leaves alone, so `Die` can
// call it even after `OnDead` has despawned the entity.
void PlayDeathEffects(const Entity& dead) {
    if (!dead.ActorData)
        return;
    SpawnTimedEffect(
        {.Name = dead.ActorData->DeadBoom, .Position = dead.CenterOrSelf().Position(), .Seconds = DeathEffectSeconds});
    if (!dead.ActorData->DeadBoomSound.empty())
        Post<PlaySFXSignal>(dead.ActorData->DeadBoomSound);
}

} // namespace

Entity::Entity() : m_EncircelBullet(std::make_unique<EncircleRings>(*this)), m_Looks(std::make_unique<EntityLooks>()) {}
// Defaulted here and not in the header, where `EncircleRings` and `EntityLooks` are only declared:
// a `unique_ptr` needs the complete type to delete it.
Entity::~Entity() = default;

// The cast is unchecked, so `Holder` must carry nothing but entities; `ClaimColliders` sets it. A
// null collider and an empty holder both give null.
Entity* Entity::Of(const Collider* collider) {
    return collider ? static_cast<Entity*>(collider->Holder.Get()) : nullptr;
}

// Looking at a single component is enough, because `RemoveOtherKinds` keeps an object down to one
// entity. The types must be equal: a class derived from `kind` doesn't count, and a new component
// is added beside it, whose `OnAwake` then removes the old one.
Entity& Entity::TakeOrAdd(Transform& spawned, const Type& kind) {
    Entity* present = spawned.GetComponent<Entity>();
    return present && present->GetType() == kind ? *present
                                                 : static_cast<Entity&>(spawned.GetObject().AddComponent(kind));
}

EntityManager& Entity::EntityMgr() const {
    return InjectorFactory::Get<EntityManager>();
}

// Other kinds go first, so that they are finished with the object before this one writes itself
// into the colliders' `Holder`.
void Entity::OnAwake() {
    View::OnAwake();
    RemoveOtherKinds();
    LayerManager::ChangeObjectLayer(GetObject(), LayerManager::EntityLayerId);
    FindAnchors();
    ClaimColliders();
    m_Looks->Find(*this);
}

void Entity::OnDestroy() {
    // The form without a return to the pool, because the object is already being destroyed. It has
    // to come before the base class tears the view down.
    WithdrawInPlace();
    View::OnDestroy();
}

// One template serves several kinds (hero, idle tank, arena tank), and a pooled object keeps what was added to it.
void Entity::RemoveOtherKinds() {
    // Collected into a list of its own first, since destroying components changes what the object
    // holds during the loop.
    std::vector<Entity*> entities;
    GetObject().GetComponents(entities);
    for (Entity* other : entities) {
        if (other == this)
            continue;
        other->DestroyNow();
        // The path components and the like that the other kind had added for itself would
        // otherwise pile up with every change of kind. A handle whose component has gone already
        // is skipped.
        for (const Handle<Component>& component : other->m_OwnComponents)
            if (component)
                component->DestroyNow();
    }
}

void Entity::FindAnchors() {
    const Transform& root = GetTransform();
    m_TopTransform = root.FindDescendant("Top");
    m_CenterTransform = root.FindDescendant("Center");
    m_BottomTransform = root.FindDescendant("Bottom");
    m_BodyTransform = root.FindDescendant("Body");
    m_RotateTransform = root.FindDescendant("Rotate");
    BaseRTrans = root.FindDescendant("R");
    // Without an "R" the scale stays at its default of 1.
    if (BaseRTrans)
        BaseRScale = BaseRTrans->LocalScale();
}

// A collider that is added after `OnAwake` isn't known to `Of` until a kind calls this again.
void Entity::ClaimColliders() {
    m_CapsuleCollider = GetComponent<CapsuleCollider>();
    std::vector<Collider*> colliders;
    GetObject().GetComponents(colliders);
    for (Collider* collider : colliders)
        collider->Holder = this;
}

CapsuleCollider* Entity::GetCapsuleCollider() const {
    return m_CapsuleCollider.Get();
}

float Entity::CapsuleRadius() const {
    return m_CapsuleCollider ? m_CapsuleCollider->Radius() : 0;
}

// `TryInit` fails either because a row is missing or because a listener has sent the entity away.
// `Withdraw` suits both: it also ends an earlier life that is still in play, and does no harm to
// an object that is back in its pool.
bool Entity::Init(int entityId, int actorId, EntityType entityType) {
    if (TryInit(entityId, actorId, entityType))
        return true;
    Withdraw();
    return false;
}

bool Entity::TryInit(int entityId, int actorId, EntityType entityType) {
    // Both lookups come before any change made here, so a missing row leaves a running life and
    // its systems as they were.
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(actorId);
    if (!actor || !FindRows(*actor))
        return false;

    // A box of the open-box mode is initialised twice in one life.
    if (m_IsInPlay) {
        // Without this, `MakeSystems` would overwrite systems that were never released, and the
        // shot controllers of the first round would stay on the list and block their ids.
        DespawnAttachments();
        ReleaseSystems();
    }
    // Taken off while it still reports its old type; `AddEntity` below lists it again under the
    // new one.
    if (entityType != m_EntityType && EntityMgr().HasEntity(this))
        EntityMgr().RemoveEntity(this);

    EntityId = entityId;
    m_EntityType = entityType;
    BeHitCount = 0;
    ActorData = actor;
    AgentHolder = MoveFlagHolder = nullptr;
    m_IsLeaving = false;
    m_IsInPlay = true;
    MakeSystems();
    // A pooled object may still be marked dead from its last life. The mark has to go before
    // `AddEntity` shows the entity to others.
    Dead = false;
    InitAttributeData();
    m_EntityHealth = std::make_shared<EntityHealth>(*this);
    EntityMgr().AddEntity(this); // whose listeners may ask for its health already, or buff its attributes
    if (!m_IsInPlay)             // a listener has sent it away
        return false;
    ResetMeshColor();
    ResetMeshPower(); // the timer of a last hit's flash has ended with the life before
    // By now the systems, attributes and health stand and the entity is listed, so a kind may use
    // all of them in `OnInit`.
    OnInit();
    m_Looks->CreateTailEffect(*this);
    return true;
}

// Shared pointers, although the entity is the owner here: they convert to `shared_ptr<void>` and
// keep their deleter, which lets `Retire` hold systems of different types in one list.
void Entity::MakeSystems() {
    m_AnimatorControl = std::make_shared<AnimatorControl>(*this);
    m_BuffSystem = std::make_shared<BuffSystem>(*this);
    m_SkillTimeLineSystem = std::make_shared<SkillTimeLineSystem>(*this);
    m_AbilitySystem = std::make_shared<AbilitySystem>(*this);
    m_SkillMoveSystem = std::make_shared<SkillMoveSystem>(GetTransform(), SkillMoveOwnerType::Entity);
}

// Needs `ActorData`, which `TryInit` sets before it calls `InitAttributeData`. It replaces the
// whole set, so changes made to the attributes earlier are lost.
void Entity::ReadBaseAttributes() {
    AttributeData = AttributeBaseData(CommonUtility::GetDictionaryByString(ActorData->BaseAttri));
}

// Works from the rows alone, so it needs no entity. The upgrade multiplies the rates of the base:
// an `ExtraAtkRate` of 1.5 with an `AtkRate` of 1.2 gives 1.8. Without a row for that level the
// base values stand.
AttributeBaseData Entity::AttributesAtLevel(const ActorBusinessData& actor, int level) {
    AttributeBaseData attributes(CommonUtility::GetDictionaryByString(actor.BaseAttri));
    const auto& upgrades = Tables::Get<ActorAttrBusinessDataList>();
    if (const auto* upgrade = upgrades.GetByUpgradeIdAndLevel(actor.ActorUpgradeAttrID, level)) {
        attributes.ExtraAtkRate *= upgrade->AtkRate;
        attributes.ExtraHpRate *= upgrade->HpRate;
    }
    return attributes;
}

void Entity::UseHeroHealth() {
    // The new health is in place before the old one is retired, so `GetEntityHealth` has no moment
    // of null in between. The old one may be in the middle of a call.
    Retire(std::exchange(m_EntityHealth, std::make_shared<HeroEntityHealth>(*this)));
}

// Each of these may despawn the entity, which drops the systems that follow.
void Entity::OnFixedStep(float deltaTime) {
    // If this update despawns the entity, the pointers are moved out while the buff system is
    // still running; `Retire` holds its memory so that the call can return.
    if (m_BuffSystem)
        m_BuffSystem->Update();
    if (m_SkillTimeLineSystem)
        m_SkillTimeLineSystem->UpdateTimeLine();
    if (m_AbilitySystem)
        m_AbilitySystem->Update();
    if (m_SkillMoveSystem)
        m_SkillMoveSystem->Update();
    RegenerateEnergy(deltaTime);
    // Tests activity and not `m_IsInPlay`, because `OnFixedUpdate` is meant to run before `Init`
    // too. One of the steps above may have switched the object off.
    if (IsActiveAndEnabled())
        OnFixedUpdate();
}

// Only for a living entity that has an initiative skill, after the path scan has finished, and not
// on level 0 of the tutorial. A rate of 5 per second with a step of 0.02 seconds adds 0.1 for each
// step, subject to the limits of `AddSkillEnergy`.
void Entity::RegenerateEnergy(float deltaTime) {
    if (InitiativeSkillLevel < 1 || Dead || !m_IsInPlay)
        return;
    const BattleManager& battle = Battle();
    const float perSecond = AttributeData.TotalRestoreMp();
    if (perSecond <= 0 || !battle.ScanAStarFinished)
        return;
    if (battle.CurrentChapter() == StageIds::Tutorial && battle.CurrentLevel() == 0)
        return;
    AddSkillEnergy(deltaTime * perSecond, /*forceAdd=*/false, /*isBuff=*/false);
}

// With 95 of 100, adding 10 gives 100. A kind has to set `m_FullEnergy` first, as it starts at 0
// and `EnergyRate` divides by it. The signal is posted even when the energy was full already;
// `isBuff` is merely passed on to its listeners.
void Entity::AddSkillEnergy(float energy, bool forceAdd, bool isBuff) {
    if (!forceAdd) {
        const BattleManager& battle = Battle();
        const StageLevelType level = battle.CurrentLevelType();
        // A PVP fight lifts the ban of the peaceful levels, but not that of a finished one.
        const bool isPeaceful = level == StageLevelType::eFirstLevel || level == StageLevelType::eNPCLevel;
        if ((isPeaceful && !battle.IsPVPCombat) || battle.LevelFinish())
            return;
    }
    CurEnergy = std::min(CurEnergy + energy, m_FullEnergy);
    Post<UpdateSkillEnergySignal>(EntityId, EnergyRate(), isBuff);
}

void Entity::Die(Entity* attacker) {
    if (Dead || m_IsDespawning || IsInPool(*this))
        return;
    // `m_StunType` remembers only the latest stun. After `Frozen` and then `Dizzy`, this clears
    // the dizzy flag, and the thaw below is what frees the animator.
    if (IsStunning)
        ExitStun(m_StunType);
    if (m_AnimatorControl) // a frozen one may be dizzy as well
        m_AnimatorControl->SetFrozen(false);
    // Set before the signal, so that a listener that calls `Die` again is turned away and the
    // death is announced once.
    Dead = true;
    const LifeHandle<Entity> life = this;
    Post<EntityDeadSignal>(this, attacker);
    // A listener may have despawned the entity, and the object may even have begun another life,
    // which must not get this `OnDead`.
    if (life)
        OnDead();
    PlayDeathEffects(*this);
}

void Entity::AutoDespawn() {
    if (m_IsDespawning || IsInPool(*this))
        return;
    // Marks it as leaving at once, although the kind leaves only when the effect arrives, which
    // may be later.
    m_IsLeaving = true;
    // The effect and the entity are handled apart: without an effect the entity still leaves, and
    // an effect that arrives after the entity has gone still gets its time limit.
    const auto onArrival = [life = LifeHandle<Entity>(this)](Transform* effect) {
        if (effect)
            AutoDespawnView::AttachIfMissing(*effect, TeleportEffectSeconds);
        if (life)
            life->OnAutoDespawn();
    };
    SpawnFromPool({.Name = ViewConst::prefab_Effect_Common_Chuansong, .Position = GetTransform().Position()},
                  onArrival);
}

void Entity::Despawn() {
    if (m_IsDespawning || IsInPool(*this) || IsDestroyed())
        return;
    Leave();
    if (IsInPool(*this) || IsDestroyed()) // by what its leaving has set off
        return;
    // Comes after `Leave`, so that a kind's `OnDespawn` runs while the entity is still listed,
    // unless the kind removes it there.
    Unregister(*this);
    Post<DespawnToPoolSignal>(&GetTransform());
    // An object that no pool takes lingers until its destruction comes due, but must count as gone already.
    if (GetObject().IsDestroyRequested()) {
        GetObject().SetActive(false);
        GetObject().EndLife();
    }
}

// The first call does the leaving with the withdrawal mark set. `Despawn` then finds the entity
// out of play, so its own `Leave` skips `OnDespawn` and the systems, and what remains is the
// return to the pool.
void Entity::Withdraw() {
    WithdrawInPlace();
    Despawn();
}

void Entity::WithdrawInPlace() {
    if (m_IsInPlay && !m_IsDespawning) {
        // Set just for the span of `Leave`, where `OnDespawn` can ask `IsWithdrawing`. During a
        // despawn that is already running, this method does no more than unregister.
        m_IsWithdrawing = true;
        Leave();
        m_IsWithdrawing = false;
    }
    Unregister(*this);
}

void Entity::Leave() {
    m_IsLeaving = true;
    // One that has left already, or was never initialised, has nothing to give back but what was hung on it.
    const bool wasInPlay = m_IsInPlay;
    // Turns away `Despawn`, `Die` and `AddShotCtrl` when the signals posted below lead back here.
    // `ScopeExit` clears it on both ways out; left set, it would block them in the object's next
    // life.
    m_IsDespawning = true;
    const ScopeExit done([this] { m_IsDespawning = false; });
    DespawnAttachments();
    DespawnChildrenOf(CenterTransform());
    DespawnChildrenOf(TopTransform());
    DespawnChildrenOf(BottomTransform());
    if (!wasInPlay)
        return;
    TARN_ASSERT(m_IsInPlay, this);
    // Before the release, because overrides may still use the systems.
    OnDespawn();
    ReleaseSystems();
}

void Entity::DespawnAttachments() {
    // Each entry is taken off the list before its despawn is posted, and the front is read afresh
    // each time, so a listener may change the list without upsetting the loop.
    while (!m_ShotCtrlDict.empty()) {
        const ShotCtrl first = m_ShotCtrlDict.front();
        m_ShotCtrlDict.erase(m_ShotCtrlDict.begin());
        if (first.Controller)
            Post<DespawnToPoolSignal>(&first.Controller->GetTransform());
    }
    if (BulletManager* bullets = InjectorFactory::Find<BulletManager>())
        bullets->RemoveBulletsOn(GetTransform());
    ReturnToPool(m_Looks->TailEffect);
}

// Needs an entity in play, as the pointers aren't tested. It releases first and drops afterwards,
// so that a system that reaches for another during its release still finds it. `m_IsInPlay` falls
// in between, which makes methods such as `EnterStun` return before they touch a null pointer.
void Entity::ReleaseSystems() {
    m_BuffSystem->ReleaseBuffs();
    m_SkillTimeLineSystem->Release();
    m_AbilitySystem->Release();
    m_SkillMoveSystem->Release();
    m_IsInPlay = false;
    Retire(std::move(m_BuffSystem));
    Retire(std::move(m_SkillTimeLineSystem));
    Retire(std::move(m_AbilitySystem));
    Retire(std::move(m_EntityHealth));
    Retire(std::move(m_SkillMoveSystem));
    Retire(std::move(m_AnimatorControl));
    ClearEncircleBullet();
}

// The first drop in a frame clears what earlier frames left; further ones in that frame are added.
// If the last drop was in frame 40 and a despawn in frame 100 drops six systems, the first call
// empties the list and the other five join it. Those six stay until a drop in a later frame or the
// end of the entity.
void Entity::Retire(std::shared_ptr<void> system) {
    if (std::exchange(m_RetiredFrame, Time::FrameCount()) != Time::FrameCount())
        m_Retired.clear();
    m_Retired.push_back(std::move(system));
}

void Entity::EnterStun(StunType type) {
    if (Dead || !m_IsInPlay)
        return;
    IsStunning = true;
    m_StunType = type;
    m_AbilitySystem->InterruptAbility();
    // Interrupting the ability may have despawned the entity, and the animator control would then
    // be null.
    if (!m_IsInPlay)
        return;
    if (type == StunType::Frozen) {
        m_AnimatorControl->SetFrozen(true);
    } else {
        SetAnimatorBool(AnimatorConst::Bool_Move, false);
        SetAnimatorBool(AnimatorConst::Bool_Dizzy, true);
    }
    OnEnterStun();
}

// The caller passes the type that is to end; `m_StunType` isn't consulted. `IsStunning` is cleared
// even out of play, so the mark doesn't stay behind. The flag "move", switched off by a dizzy
// stun, isn't restored here.
void Entity::ExitStun(StunType type) {
    IsStunning = false;
    if (!m_IsInPlay)
        return;
    if (type == StunType::Frozen)
        m_AnimatorControl->SetFrozen(false);
    else
        SetAnimatorBool(AnimatorConst::Bool_Dizzy, false);
    OnExitStun();
}

void Entity::SetAnimatorBool(std::string_view flag, bool value) {
    if (m_AnimatorControl)
        m_AnimatorControl->SetBool(flag, value);
}

// A controller whose life has ended gives null, just like an unknown id, so its id counts as free
// again.
ZorShotCtrl* Entity::FindShotCtrl(int id) const {
    const auto found = std::ranges::find(m_ShotCtrlDict, id, &ShotCtrl::Id);
    return found == m_ShotCtrlDict.end() ? nullptr : found->Controller.Get();
}

bool Entity::AddShotCtrl(int id, ZorShotCtrl* shotCtrl) {
    // A controller added during a despawn could miss the clearing of the list and stay behind on
    // the pooled object.
    if (!m_IsInPlay || m_IsDespawning || !shotCtrl || ShotCtrlIsContainId(id))
        return false;
    // The search stops at the first entry with the id. If a dead entry for id 3 stayed in front, a
    // new controller with id 3 would never be found.
    std::erase_if(m_ShotCtrlDict, [](const ShotCtrl& entry) { return !entry.Controller; });
    m_ShotCtrlDict.push_back({id, shotCtrl});
    return true;
}

void Entity::ShotCtrlFire(int id, Entity* target) {
    if (ZorShotCtrl* controller = FindShotCtrl(id))
        controller->StartShotRoutine(target, /*startDelay=*/0);
}

void Entity::ShotCtrlStop(int id) {
    if (ZorShotCtrl* controller = FindShotCtrl(id))
        controller->StopShotRoutineAndPlayingShot();
}

// Null is ignored here and in `RemoveEncircleBullet`, both of which scripts can call; the rings
// themselves take a reference.
void Entity::AddEncircleBullet(SkillBulletType4View* bullet) {
    if (bullet)
        m_EncircelBullet->Add(*bullet);
}

void Entity::RemoveEncircleBullet(SkillBulletType4View* bullet) {
    if (bullet)
        m_EncircelBullet->Remove(*bullet);
}

void Entity::AddEncircleBulletSpeed(float radius, int speedRate) {
    m_EncircelBullet->AddSpeed(radius, speedRate);
}

// `ReleaseSystems` calls this too, because the rings object is made once with the component and
// serves all its lives: bullets left in it would turn up in the next one.
void Entity::ClearEncircleBullet() {
    m_EncircelBullet->Clear();
}

void Entity::Describe(TypeBuilder<Entity>& type) {
    DescribeEnum<StunType>({{"Frozen", StunType::Frozen}, {"Dizzy", StunType::Dizzy}});
    using Self = Entity;
    // The strings are the names by which outside users reach these members, so a member may be
    // renamed here but its string may not. `AttachHeroHealthBar`, for one, stands for
    // `AttachHealthBar`. Properties with a getter alone, such as the systems, can be read but not
    // replaced.
    type.Base<View>()
        .Field("EntityName", &Self::EntityName)
        .Field("EntityAIPath", &Self::EntityAIPath)
        .Field("EntitySeeker", &Self::EntitySeeker)
        .Field("SimpleModifier", &Self::SimpleModifier)
        .Property("EntityId", &Self::EntityId, &Self::EntityId)
        .Property("EntityType", &Self::GetEntityType)
        .Property("ActorData", [](const Self& self) { return self.ActorData; })
        .Property("AttributeData", &Self::AttributeData, &Self::AttributeData)
        .Property("Dead", &Self::Dead, &Self::Dead)
        .Property("IsStunning", &Self::IsStunning, &Self::IsStunning)
        .Property("IsJumpping", &Self::IsJumpping, &Self::IsJumpping)
        .Property("IsHoldOnNormalSkill", &Self::IsHoldOnNormalSkill, &Self::IsHoldOnNormalSkill)
        .Property("RemoveEnterNextLevel", &Self::RemoveEnterNextLevel, &Self::RemoveEnterNextLevel)
        .Property("BeHitCount", &Self::BeHitCount, &Self::BeHitCount)
        .Property("CanBeAttack", &Self::CanBeAttack)
        .Property("AttackInterval", &Self::AttackInterval, &Self::AttackInterval)
        .Property("AttackingEnemy", &Self::AttackingEnemy, &Self::SetAttackingEnemy)
        .Property("FullEnergy", &Self::FullEnergy)
        .Property("CurEnergy", &Self::CurEnergy, &Self::CurEnergy)
        .Property("EnergyRate", &Self::EnergyRate)
        .Property("NormalSkillLevel", &Self::NormalSkillLevel, &Self::NormalSkillLevel)
        .Property("InitiativeSkillLevel", &Self::InitiativeSkillLevel, &Self::InitiativeSkillLevel)
        .Property("PassiveSkill1Level", &Self::PassiveSkill1Level, &Self::PassiveSkill1Level)
        .Property("PassiveSkill2Level", &Self::PassiveSkill2Level, &Self::PassiveSkill2Level)
        .Property("healthView", &Self::healthView, &Self::healthView)
        .Property("BuffSystem", &Self::GetBuffSystem)
        .Property("SkillTimeLineSystem", &Self::GetSkillTimeLineSystem)
        .Property("AbilitySystem", &Self::GetAbilitySystem)
        .Property("SkillMoveSystem", &Self::GetSkillMoveSystem)
        .Property("EntityHealth", &Self::GetEntityHealth)
        .Property("AnimatorControl", &Self::GetAnimatorControl)
        .Property("EntityMgr", [](const Self& self) { return &self.EntityMgr(); })
        .Property("CapsuleCollider", &Self::GetCapsuleCollider)
        .Property("CachedTransform", [](const Self& self) { return &self.CachedTransform(); })
        .Property("TopTransform", &Self::TopTransform)
        .Property("CenterTransform", &Self::CenterTransform)
        .Property("BottomTransform", &Self::BottomTransform)
        .Property("BodyTransform", &Self::BodyTransform)
        .Property("RotateTransform", &Self::RotateTransform)
        .Property("BaseRTrans", &Self::BaseRTrans, &Self::BaseRTrans)
        .Property("BaseRScale", &Self::BaseRScale, &Self::BaseRScale)
        .Method("Init", &Self::Init)
        .Method("Die", &Self::Die)
        .Method("OnDead", &Self::OnDead)
        .Method("Despawn", &Self::Despawn)
        .Method("AutoDespawn", &Self::AutoDespawn)
        .Method("AddSkillEnergy", &Self::AddSkillEnergy)
        .Method("EnterStun", &Self::EnterStun)
        .Method("ExitStun", &Self::ExitStun)
        .Method("BeHit", &Self::BeHit)
        .Method("StartHittedScale", &Self::StartHittedScale)
        .Method("SetMeshPower", &Self::SetMeshPower)
        .Method("SetBeHitMeshPower", &Self::SetBeHitMeshPower)
        .Method("ResetMeshPower", &Self::ResetMeshPower)
        .Method("SetMeshColor", &Self::SetMeshColor)
        .Method("ResetMeshColor", &Self::ResetMeshColor)
        .Method("SetShieldMeshMaterials", &Self::SetShieldMeshMaterials)
        .Method("ResetMeshMaterials", &Self::ResetMeshMaterials)
        .Method("SetRotateSpeed", &Self::SetRotateSpeed)
        .Method("ResetRotateSpeed", &Self::ResetRotateSpeed)
        .Method("SetTailEffectActive", &Self::SetTailEffectActive)
        .Method("AddShotCtrl", &Self::AddShotCtrl)
        .Method("ShotCtrlIsContainId", &Self::ShotCtrlIsContainId)
        .Method("ShotCtrlFire", &Self::ShotCtrlFire)
        .Method("ShotCtrlStop", &Self::ShotCtrlStop)
        .Method("AddEncircleBullet", &Self::AddEncircleBullet)
        .Method("RemoveEncircleBullet", &Self::RemoveEncircleBullet)
        .Method("AddEncircleBulletSpeed", &Self::AddEncircleBulletSpeed)
        .Method("ClearEncircleBullet", &Self::ClearEncircleBullet)
        .Method("AttachHeroHealthBar", &Self::AttachHealthBar);
}
