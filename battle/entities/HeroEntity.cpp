/*
 * Drives a player's tank: it picks a target, turns the turret, moves and shoots in each fixed
 * step, and handles death, revival and the change of the main hero. Events from the registry keep
 * a list of possible targets, from which a new one is chosen at intervals or as soon as the list
 * changes. Aiming sets a flag that the shot in the same step reads, so the order of the step
 * matters. The first hero in the registry's group is the main one, and when it dies the next in
 * line takes over through a signal.
 */
#include "battle/entities/HeroEntity.h"

#include "battle/entities/EntityManager.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "battle/state/GuideSteps.h"
#include "battle/state/ReviveHistory.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "combat/attributes/AttrItemData.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/AnimatorConst.h"
#include "presentation/field/AnimatorControl.h"
#include "presentation/field/HealthViewBase.h"
#include "presentation/field/Listening.h"
#include "presentation/field/UIToEntityUseSkillSignal.h"
#include "services/analytics/GameAnalyze.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int AttackWidthRow = 1102;
constexpr int UpShootTimeLine = 9999;
/// The tutorial's level in which an ally does all the shooting.
constexpr int CeaseFireLevel = 2;
/// Seconds of game time between two choices of a target.
constexpr float ChoiceInterval = 0.6f;
/// In degrees.
constexpr float AimAccuracy = 20;
/// The seconds that a dead tank lies there at least.
constexpr float ShortestDeath = 0.3f;

AttrItemData AttributesOf(const ScriptTablePtr& tank) {
    return AttrItemData(tank ? tank->Get<ScriptTablePtr>("attrInfo").get() : nullptr);
}

// An empty name is passed over, so stopping a sound before OnInit has set the names does nothing.
void PlayLoop(const std::string& sound, bool play) {
    if (sound.empty())
        return;
    if (play)
        Post<PlayLoopSFXSignal>(sound);
    else
        Post<StopLoopSFXSignal>(sound);
}

} // namespace

HeroEntity::HeroEntity() = default;
HeroEntity::~HeroEntity() = default;

void HeroEntity::OnAwake() {
    TankEntity::OnAwake();
    m_FirePoint = GetTransform().FindDescendant("FirePoint");
    if (CapsuleCollider* capsule = GetCapsuleCollider())
        capsule->SetRadius(TankRadius);
}

// Subscribing and unsubscribing run through the same lines, so a listener added here is also
// removed again.
void HeroEntity::Listen(bool listen) {
    Events().UpdateListener(listen, BattleCommandEvent::HeroAddSearchEntity,
                            EventCallback{this, &HeroEntity::OnAddEntity});
    Events().UpdateListener(listen, BattleCommandEvent::HeroRemoveSearchEntity,
                            EventCallback{this, &HeroEntity::OnRemoveEntity});
    SetListening<PlayerRebornSignal>(listen, {this, &HeroEntity::OnReborn});
    SetListening<HeroDeadSignal>(listen, {this, &HeroEntity::OnHeroDead});
    SetListening<GamePauseClickSignal>(listen, {this, &HeroEntity::PlayIdleSound});
    SetListening<UIToEntityUseSkillSignal>(listen, {this, &HeroEntity::UseSkill});
    SetListening<PlayerUpdataEcceftSignal>(listen, {this, &HeroEntity::OnPlayerUpGrade});
    SetListening<PlayerLearnSkillEffectSignal>(listen, {this, &HeroEntity::OnPlayerLearnSkill});
    SetListening<HeroMoveSignal>(listen, {this, &HeroEntity::OnHeroMove});
}

void HeroEntity::InitAttributeData() {
    const PlayerData::Tanks& tanks = Session::Player().TankDatas;
    const auto own = std::ranges::find(tanks, ActorData->ID, &PlayerData::Tanks::value_type::first);
    // Without an entry for this actor the attributes stay as they were.
    if (own == tanks.end())
        return;
    AttrItemData team;
    // The sum runs over all tanks of the player, this one included, whether or not they are in the
    // battle.
    for (const auto& [tankId, tank] : tanks)
        team = team + AttributesOf(tank);
    AttributeData = AttributeBaseData(AttributesOf(own->second), team, /*extraAtkRate=*/1, /*extraHpRate=*/1);
}

void HeroEntity::InitAttributeData(int actorId, int level, int star) {
    const ActorBusinessData* actor = Tables::Row<ActorBusinessDataList>(actorId);
    if (!actor)
        return;
    ActorData = actor;
    AttributeData = AttributesAtLevel(*actor, level);
    // The star rates multiply what the line above has set, so they must come after it. A rate of 1
    // with a StarRate of 1.2 becomes 1.2; without a star row the values of the level stand.
    if (const auto* stars = Tables::Get<ActorStarBusinessDataList>().GetByStar(actorId, star)) {
        AttributeData.ExtraAtkRate *= stars->StarRate;
        AttributeData.ExtraHpRate *= stars->StarRate;
    }
}

void HeroEntity::OnInit() {
    m_IsMoving = false;
    m_JoystickDirection = {};
    UseHeroHealth();
    const EntityManager::Entities& enemies = EntityMgr().GetEntityGroup(EntityType::Enemy);
    // Enemies that came before this hero sent their event too early for it, so the list starts
    // with them. Assigning also drops what an earlier life left behind.
    m_SearchAttackList.assign(enemies.begin(), enemies.end());
    PrepareTank();
    TurnBodyAndTurret(initAngle);
    // Makes the first choice of a target due at once instead of after a full interval.
    m_CaclTimer = LongAgo;
    m_AttackWidth = Tables::GlobalFloat(AttackWidthRow);
    CreateSelectionRing();

    // An actor with ID 7 gets "ogg_sfx_7_idle" and "ogg_sfx_7_move".
    m_IdleSound = fmt::format("ogg_sfx_{0}_idle", ActorData->ID);
    m_MoveSound = fmt::format("ogg_sfx_{0}_move", ActorData->ID);
    PlayIdleSound(true);
    InitJoystick();

    m_IsUpShoot = Battle().CurrentStageType() == StageType::DungeonJeDiShoots;
    if (m_IsUpShoot)
        GetSkillTimeLineSystem()->TriggerTimeLine(UpShootTimeLine, AttributeData, nullptr);
    OpenCombatData();
}

void HeroEntity::CreateSelectionRing() {
    // The ring stays with the object through the pool, so a later life doesn't spawn another.
    if (m_CircleEffectTrans)
        return;
    SpawnFromPool({.Name = ViewConst::prefab_Effect_Select_Self, .Parent = &BottomOrSelf()}, LifeHandle(this),
                  [this](Transform& ring) { m_CircleEffectTrans = &ring; });
}

std::optional<std::vector<int>> HeroEntity::GetRoguekileSkills() const {
    // No system gives no value, which differs from a system that has no skills yet.
    return RoguelikeSystem ? std::optional(RoguelikeSystem->SkillIds()) : std::nullopt;
}

bool HeroEntity::IsMainHero() const {
    // The place is looked up anew in each call. When the first hero is removed, the second moves
    // to index 0 and becomes the main one; a hero that isn't registered gets -1 and never is.
    return EntityMgr().GetEntityIndexInGroup(this) == 0;
}

bool HeroEntity::AnyTouches(Vec3 point) {
    const HeroEntity* mainHero = GameNode::HeroEntityScript();
    if (!mainHero || mainHero->Dead)
        return false;
    const auto touches = [point](const Entity* hero) {
        constexpr float Reach = 0.3f;
        // Height is ignored. A capsule radius of 1.2 touches up to a distance of 1.5.
        return ZorTransformExtention::DistanceXZ(hero->GetTransform(), point) <= hero->CapsuleRadius() + Reach;
    };
    return touches(mainHero) || std::ranges::any_of(mainHero->EntityMgr().GetEntityGroup(EntityType::Hero), touches);
}

void HeroEntity::OnFixedUpdate() {
    if (Dead || !IsInPlay())
        return;
    if (RoguelikeSystem) // scripts may take it away
        RoguelikeSystem->Update();
    // Asked again because the update above can have taken the hero out of play.
    if (!IsInPlay())
        return;
    UpdateAttackingEnemy();
    if (const Entity* target = AttackingEnemy(); target && LockTarget)
        AimTurret(*target, Time::FixedDeltaTime);
    Move(Time::FixedDeltaTime);
    // AttackInterval holds the time of the last shot, not a length. After a shot at 10.0 with an
    // attack speed of 0.5, the next is due from 10.5 on. Until one succeeds, Shot is called again
    // in each step.
    if (IsTimeUp(AttackInterval + AttributeData.TotalAttackSpeed() - Time::GameTime()))
        Shot();
    // Comes after aiming and shooting, so it overrides the turn that AimTurret made and keeps the
    // turret straight ahead.
    if (m_IsUpShoot && RotateTransform())
        RotateTransform()->SetLocalRotation({});
    CheckPlayerPos();
}

void HeroEntity::OnAddEntity(TmEvent& payload) {
    const LifeHandle<Entity> entity = payload.DataAs<Entity*>();
    std::erase(m_SearchAttackList, nullptr); // those that went without a word
    // The same enemy can be announced more than once, or be known from OnInit already.
    if (entity && std::ranges::find(m_SearchAttackList, entity) == m_SearchAttackList.end())
        m_SearchAttackList.push_back(entity);
    // From a game time of 0 on, -1 plus the interval of 0.6 has always passed, so the next step
    // chooses anew.
    m_CaclTimer = -1;
}

void HeroEntity::OnRemoveEntity(TmEvent& payload) {
    std::erase(m_SearchAttackList, LifeHandle<Entity>(payload.DataAs<Entity*>()));
    m_CaclTimer = -1;
}

void HeroEntity::UpdateAttackingEnemy() {
    // Outside of fighting the present target is kept, and the choice stays due until fighting
    // starts.
    if (!IsTimeUp(m_CaclTimer + ChoiceInterval - Time::GameTime()) || GameLogic::BattleState != EBattleState::Fighting)
        return;
    m_CaclTimer = Time::GameTime();
    Entity* target = CaculateMaxThreatEnemy();
    // The target may be null. It is set and announced all the same, so an old one doesn't linger.
    SetAttackingEnemy(target);
    Post<GameEnemyBeAimedSignal>(target);
}

Entity* HeroEntity::CaculateMaxThreatEnemy() {
    const Targets& inLineOfFire = CalculateCanShotingEnemies();
    // Enemies with a free line of fire come first. If there are none, the closest behind cover is
    // taken, so the tank still aims at somebody.
    return CalculateClosetEnemy(inLineOfFire.empty() ? m_SearchAttackList : inLineOfFire);
}

const HeroEntity::Targets& HeroEntity::CalculateCanShotingEnemies() {
    const Vec3 muzzle = (m_FirePoint ? *m_FirePoint : GetTransform()).Position();
    // The list is a member and is used again, so the returned reference holds only until the next
    // call.
    m_Candidates.clear();
    for (const LifeHandle<Entity>& enemy : m_SearchAttackList) {
        if (!enemy || enemy->Dead)
            continue;
        Vec3 way = enemy->GetTransform().Position() - muzzle;
        // The ray runs level at the height of the muzzle and is as long as the flat distance, so
        // walls behind the enemy don't count.
        way.y = 0;
        if (!Physics::Raycast({muzzle, way}, glm::length(way), LayerManager::MapBulletCollisionMask))
            m_Candidates.push_back(enemy);
    }
    return m_Candidates;
}

Entity* HeroEntity::CalculateClosetEnemy(const Targets& enemies) const {
    Entity* closest = nullptr;
    float shortest = std::numeric_limits<float>::infinity();
    for (const LifeHandle<Entity>& enemy : enemies) {
        if (!enemy || enemy->Dead)
            continue;
        const Vec3 way = enemy->GetTransform().Position() - GetTransform().Position();
        // Only a lane is covered in this mode: with a width of 6, an enemy more than 3 to either
        // side is passed over.
        if (m_IsUpShoot && std::abs(way.x) > m_AttackWidth * 0.5f)
            continue;
        // Measured from the tank's centre, height included. Of two at the same distance, the one
        // earlier in the list stays.
        if (const float distance = glm::length(way); distance < shortest) {
            shortest = distance;
            closest = enemy.Get();
        }
    }
    return closest;
}

void HeroEntity::AimTurret(const Entity& target, float deltaTime) {
    Transform* turret = RotateTransform();
    if (!turret) {
        // Without a turret there is nothing to turn, so the tank counts as aimed; otherwise a
        // locked target could never be shot at.
        m_RotateOver = true;
        return;
    }
    const Vec3 toTarget =
        ZorTransformExtention::DirectionXZ(GetTransform().Position(), target.GetTransform().Position());
    const Quat facing = AngleAxis(CommonUtility::GetAngle(toTarget), AxisUp);
    // Turns by a share of the angle that is left, so it slows down near the goal. With a step of
    // 0.02 and a speed of 10 the share is 0.2: from 90 degrees 72 are left, then 57.6, and after
    // seven steps about 19, which is within AimAccuracy.
    turret->SetLocalRotation(Slerp(turret->LocalRotation(), facing, deltaTime * RotateRotSpeed()));
    Vec3 forward = turret->Forward();
    forward.y = 0;
    m_RotateOver = AngleBetween(toTarget, forward) <= AimAccuracy;
}

void HeroEntity::Shot() {
    AbilitySystem* abilities = GetAbilitySystem();
    if (!abilities)
        return;
    const BattleManager& battle = Battle();
    if (battle.CurrentChapter() == StageIds::Tutorial && battle.CurrentLevel() == CeaseFireLevel &&
        !GuideSteps::IsTutorialDone())
        return;

    Entity* target = AttackingEnemy();
    // Besides holding fire, this ends a normal attack that is under way. The angle counts only
    // while the target is locked.
    if (!target || IsStunning || Dead || (LockTarget && !m_RotateOver))
        return abilities->StopNormalAbility(NormalSkillLevel);
    if (!abilities->ExecuteNormalAbility(target, NormalSkillLevel))
        return;
    // Set only after a successful attack. A failed one costs no waiting time and is tried again in
    // the next step.
    AttackInterval = Time::GameTime();
    Post<HeroAttackSignal>(this, AttackingEnemy());
}

void HeroEntity::UseSkill(int id, bool isForce) {
    AbilitySystem* abilities = GetAbilitySystem();
    Entity* target = AttackingEnemy();
    const bool isCharged = EnergyRate() >= 1;
    // The signal reaches all listening heroes, and the id picks the one that is meant. Force
    // replaces only the target; full energy is needed in any case.
    if (id != EntityId || !abilities || !isCharged || !(target || isForce))
        return;
    const float cooldown = abilities->GetInitiativeSkillCD(InitiativeSkillLevel);
    if (!abilities->ExecuteInitiativeAbility(target, InitiativeSkillLevel))
        return;
    // Cool-down and energy are charged only once the skill has started. The cool-down is shared,
    // so it holds back the other heroes as well.
    EntityManager::SetSkillCDTime(cooldown, EntityType::Hero);
    CurEnergy = 0;
    Post<UpdateSkillEnergySignal>(EntityId, 0.0f, false);
}

void HeroEntity::OnDead() {
    if (!IsInPlay())
        return;
    DespawnHealthBar();
    HaltAgent();
    SetAnimatorBool(AnimatorConst::Bool_Move, false);
    AddEffectBelow(ViewConst::prefab_Effect_Player_Die);

    const BattleManager& battle = Battle();
    using std::to_string;
    GameAnalyze::LogtankDeath(to_string(static_cast<int>(battle.CurrentStageType())),
                              to_string(battle.CurrentChapter()), to_string(battle.CurrentLevel()),
                              to_string(ActorData->ID), battle.StageMark());

    // Has to be found out before RemoveEntity, after which this hero would no longer be counted or
    // be the main one.
    const bool isLast = EntityMgr().GetSelfGroupCount(EntityType::Hero) == 1 && IsMainHero();
    GetAbilitySystem()->InterruptAbility();
    // Here the hero stays registered, sends no signal and isn't scheduled to despawn.
    if (isLast && !EndTeam())
        return;

    // Must come before the signal: OnHeroDead of the others asks for index 0, which this hero
    // would still hold.
    EntityMgr().RemoveEntity(this);
    Post<HeroDeadSignal>(EntityId);
    if (AnimatorControl* animator = GetAnimatorControl()) {
        animator->SetTrigger(AnimatorConst::Trigger_Die);
        // A death animation of 1.2 seconds is played out, while one of 0.1 is stretched to 0.3.
        // Unscaled time lets the tank vanish even while the game is paused.
        const float seconds = std::max(ShortestDeath, animator->GetAnimatorLength(AnimatorConst::Trigger_Die));
        TimersManager::Delay(*this, seconds, {this, &HeroEntity::Despawn}, TIME::UNSCALED_DELTA_TIME);
    }
}

// Returns whether OnDead may go on to remove the hero.
bool HeroEntity::EndTeam() {
    GameNode::SetMainHero(nullptr);
    GameNode::SetHeroEntityScript(nullptr);
    // Whatever follows: a program that is killed now must not resume a run without heroes.
    UPlayerPrefs::SetBool(PrefsConst::Hero_Dead, true);
    UPlayerPrefs::Save();

    BattleManager& battle = Battle();
    const StageData* stage = battle.GetCurrentConfigData();
    // With a ReviveNum of 1, the first death finds no revival and offers one; the next finds one
    // and loses. Without stage data the team loses at once.
    if (!stage || std::ssize(ReviveHistory::GetReborns()) >= stage->ReviveNum) {
        Outcome::OfMode().TeamLost();
        return true;
    }

    // The result of this stage is already on show or has been received, so no revival is offered
    // on top of it.
    if (battle.CurrentStageType() == StageType::TalentChapter &&
        (UIManager::GetUI(ViewConst::bytes_UITalentGameResultDialog) || battle.HasRevNormalBattleReport()))
        return false;
    if (battle.IsBattleOver())
        return true;
    battle.IsReborn = true;
    // Kept now, because the tank is despawned while the player may still be deciding.
    battle.HeroRebornPos = GetTransform().Position();
    BattleVisit::ShowUI(ViewConst::prefab_UIReBornPlayerDialog, {}, {}, {}, UIOpenType::Replace);
    return true;
}

void HeroEntity::OnHeroDead(int /*id*/) {
    // Of the heroes that hear the signal, only the living one that has moved up to the first place
    // takes over.
    if (Dead || !IsMainHero())
        return;
    Post<GameCreatePlayerSignal>(&GetTransform());
    GameNode::SetMainHero(&GetTransform());
    GameNode::SetHeroEntityScript(this);
}

void HeroEntity::OnReborn() {
    if (!IsInPlay())
        return;
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_ResurrectionSuccess);
    Dead = false;
    AddEffectBelow(ViewConst::prefab_Effect_Player_Appear);
    GetEntityHealth()->Reborn();
    // OnDead has given the bar back, so there may be none at this point.
    if (healthView)
        healthView->OnReborn();
    GetAnimatorControl()->SetTrigger(AnimatorConst::Trigger_Idle);
}

void HeroEntity::OnPlayerUpGrade() {
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_RoleUpgrade);
    AddEffectBelow(ViewConst::prefab_UI_Scene_TankLevelUp);
}

void HeroEntity::OnPlayerLearnSkill(Entity* entity) {
    if (entity != this)
        return;
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_gainSkill);
    AddEffectBelow(ViewConst::prefab_Effect_Common_LevelUp_001);
}

void HeroEntity::AddEffectBelow(std::string_view name) {
    SpawnFromPool({.Name = name, .Parent = &BottomOrSelf()});
}

void HeroEntity::PlayIdleSound(bool play) {
    PlayLoop(m_IdleSound, play);
}

void HeroEntity::PlayMoveSound(bool play) {
    PlayLoop(m_MoveSound, play);
}

void HeroEntity::OnDespawn() {
    // Does nothing after a death, where the bar is already gone, but is needed for a hero that
    // leaves alive.
    DespawnHealthBar();
    UnbindAgent();
    // The sounds are loops and would go on without the tank if they weren't stopped here.
    PlayIdleSound(false);
    PlayMoveSound(false);
    UnbindJoystick();
    ReleaseRoguelikeSystem();
}

void HeroEntity::Describe(TypeBuilder<HeroEntity>& type) {
    type.Base<TankEntity>().Field("LockTarget", &HeroEntity::LockTarget);
}
