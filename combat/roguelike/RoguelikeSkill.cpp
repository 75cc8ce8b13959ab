/*
 * Runs one passive skill from its table row. `Start` makes the trigger and the exit; the trigger
 * calls `Trigger`, which checks the limits, chooses targets and applies the result, and the exit
 * calls `Exit`, which undoes buffs and passive skills on the same targets. Results can lead back
 * into this object, so counters are set before a result is applied, target lists are copied before
 * they are walked, and `Owner` is asked again after calls that may have released the skill.
 */
#include "combat/roguelike/RoguelikeSkill.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleCommandEvent.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/BulletManager.h"
#include "combat/damage/ChainReaction.h"
#include "combat/damage/EntityHealth.h"
#include "combat/roguelike/RoguelikeExit.h"
#include "combat/roguelike/RoguelikeExtension.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "combat/roguelike/RoguelikeTrigger.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/SkillSeconds.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "engine/core/Assert.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ScopeExit.h"
#include "tables/lookups/SkillLookups.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// A row's `Target`. Any other number means the trigger's.
enum class TargetKind { Owner = 1, AttackTarget = 2, AllHeroes = 6, OtherHeroes = 7, LeastHealth = 8, LeastRatio = 9 };
/// A row's `Result`.
enum class ResultKind { TimeLine = 1, Buff = 2, Ability = 3, PassiveSkill = 4 };

/// A result may raise its own trigger; inside that many firings of its own, a skill no longer fires.
constexpr int DeepestFiring = 8;
// Only a first capacity for the target lists; they still grow beyond it.
constexpr std::size_t LargestTeam = 5;

/// The first of those whose health measures least.
template <class Measure>
Entity* Weakest(const EntityManager::Entities& heroes, Measure (EntityHealth::*measure)() const) {
    Entity* weakest = nullptr;
    Measure least{};
    for (Entity* hero : heroes) {
        const EntityHealth* health = hero->GetEntityHealth();
        // The strict comparison keeps the earlier hero on a tie: of 40, 25 and 25 the second wins.
        // Heroes without health are passed over, and if none has any the result is null.
        if (health && (!weakest || (health->*measure)() < least)) {
            weakest = hero;
            least = (health->*measure)();
        }
    }
    return weakest;
}

/// Null for all but the player's heroes.
RoguelikeSkillSystem* SkillsOf(Entity& entity) {
    const auto* hero = dynamic_cast<HeroEntity*>(&entity);
    return hero ? hero->RoguelikeSystem.get() : nullptr;
}

} // namespace

RoguelikeSkill::RoguelikeSkill(Entity& owner, const PassiveSkillBusinessData& skillData)
    : Owner(&owner), m_SkillData(skillData) {
    m_Targets.reserve(LargestTeam);
    m_Walked.reserve(LargestTeam);
}

RoguelikeSkill::~RoguelikeSkill() = default;

void RoguelikeSkill::Start() {
    TARN_ASSERT(Owner && Owner->IsInPlay(), m_SkillData.ID, Owner);
    if (m_SkillData.Method.size() == 2) {
        // `Method` is a kind's code and its parameter. With another length the skill has no
        // trigger and never fires by itself.
        m_Trigger = RoguelikeExtension::GetRoguelikeTrigger(m_SkillData.Method[0]);
        // Set before `Init`, which may fire at once; the skill system reads it after `Start` to
        // decide whether the skill gets steps.
        NeedUpdate = dynamic_cast<RoguelikeTimeTrigger*>(m_Trigger.get()) != nullptr;
        m_Trigger->Init(*this, m_SkillData.Method[1], m_SkillData.Condition, m_SkillData.OrTriggerDirectly == 1);
        // The direct firing inside `Init` may have released this skill. Subscribing now would
        // leave listeners that no later `Release` removes, as that returns early without an owner.
        if (!Owner)
            return;
    }
    if (m_SkillData.RemoveCondition.size() == 2) {
        m_Exit = RoguelikeExtension::GetRoguelikeExit(m_SkillData.RemoveCondition[0]);
        m_Exit->Init(*this, m_SkillData.RemoveCondition[1]);
    }
    // Last, so that a trigger or exit on this event still sees the old level's count.
    Events().AddListener(BattleCommandEvent::EnterNewLevel, {this, &RoguelikeSkill::OnEnterNextLevel});
}

void RoguelikeSkill::Release() {
    // Clearing the owner first makes a second call harmless and stops a firing that is under way.
    if (!std::exchange(Owner, nullptr))
        return;
    Events().RemoveListener(BattleCommandEvent::EnterNewLevel, {this, &RoguelikeSkill::OnEnterNextLevel});
    if (m_Trigger)
        m_Trigger->Release();
    if (m_Exit)
        m_Exit->Release();
    m_Targets.clear();
}

void RoguelikeSkill::OnUpdate() {
    if (Owner && m_Trigger)
        m_Trigger->OnUpdate();
}

bool RoguelikeSkill::CheckProbability() const {
    // `Rate` is per mille: 300 passes on draws below 300, and 0 never passes.
    return m_SkillData.Rate > Random::Range(0, 1000);
}

bool RoguelikeSkill::CheckInterval() const {
    // With a `CD` of 2000 and a last firing at 10 s, the next may come at 12 s. The start value of
    // -999 lets the first firing through for ordinary cool-downs.
    return m_SkillData.CD <= 0 || IsTimeUp(m_LastTriggerTime + SkillSeconds(m_SkillData.CD) - Time::GameTime());
}

bool RoguelikeSkill::CheckMaxCount() const {
    // A `Times` below 1 sets no limit. With 2, counts 0 and 1 pass and 2 is refused until a new
    // level sets the count back.
    return m_SkillData.Times < 1 || m_TriggerCount < m_SkillData.Times;
}

void RoguelikeSkill::Trigger(Entity* target, bool fromBuff) {
    // Chance is drawn first, so a try during the cool-down uses up a random number too.
    if (!Owner || !CheckProbability() || !CheckInterval() || !CheckMaxCount())
        return;
    if (m_Firings >= DeepestFiring || !ChainReaction::MayGoOn()) {
        // Logged once for each skill, or an endless chain would fill the log.
        if (!std::exchange(m_IsEndless, true))
            LoggerHelper::Error(fmt::format("Passive skill {} keeps firing itself", m_SkillData.ID));
        return;
    }

    const ChainReaction running;
    ++m_Firings;
    TARN_ASSERT(Owner->IsInPlay(), m_SkillData.ID, Owner);
    const ScopeExit fired([this] { --m_Firings; });
    // Count, time and flag change before the result is applied, so a firing that the result causes
    // already meets the limits: with a `Times` of 1 it is refused. An exit that it causes finds
    // `Triggered` set.
    ++m_TriggerCount;
    m_LastTriggerTime = Time::GameTime();
    Triggered = true;
    ChooseTargets(target);
    ApplyResult(fromBuff);
}

void RoguelikeSkill::ChooseTargets(Entity* supplied) {
    // Replaces the earlier targets, so a later exit reaches only those of the last firing.
    m_Targets.clear();
    const auto choose = [this](Entity* target) {
        if (target)
            m_Targets.emplace_back(target);
    };
    // Also leaves the list empty when there is no attacked enemy, no hero with health or no
    // supplied target, since `choose` drops null.
    const EntityManager::Entities& heroes = Owner->EntityMgr().GetEntityGroup(EntityType::Hero);
    switch (const auto kind = static_cast<TargetKind>(m_SkillData.Target)) {
    case TargetKind::Owner: return choose(Owner);
    case TargetKind::AttackTarget: return choose(Owner->AttackingEnemy());
    case TargetKind::AllHeroes:
    case TargetKind::OtherHeroes:
        for (Entity* hero : heroes)
            if (kind == TargetKind::AllHeroes || hero->EntityId != Owner->EntityId)
                choose(hero);
        return;
    case TargetKind::LeastHealth: return choose(Weakest(heroes, &EntityHealth::CurHP));
    case TargetKind::LeastRatio: return choose(Weakest(heroes, &EntityHealth::HPRatio));
    default: return choose(supplied);
    }
}

/// Calls `work` with each target that is still in play and each id of `ResultNum`.
template <class Work>
void RoguelikeSkill::ForEachTargetAndId(Work work) {
    // Each walk owns the range from `first` to `end`. If the outer walk has 2 targets it uses 0 to
    // 2; a walk inside it with 1 target uses 2 to 3 and then cuts the list back to 2.
    const std::size_t first = m_Walked.size();
    m_Walked.insert(m_Walked.end(), m_Targets.begin(), m_Targets.end());
    const std::size_t end = m_Walked.size();
    const ScopeExit walked([&] {
        TARN_ASSERT(m_Walked.size() == end, m_SkillData.ID); // each walk inside this one has taken its copies off
        m_Walked.resize(first);
    });
    // Goes by index, because a walk inside `work` may make the vector reallocate. The target is
    // looked up again for each id, as the work for the one before may have taken it out of play.
    for (std::size_t i = first; i < end; ++i)
        for (const int id : m_SkillData.ResultNum)
            if (Entity* target = m_Walked[i].Get(); target && target->IsInPlay())
                work(*target, id);
}

void RoguelikeSkill::ApplyResult(bool fromBuff) {
    const auto kind = static_cast<ResultKind>(m_SkillData.Result);
    if (kind == ResultKind::TimeLine) {
        // Without a target no time line starts, even though the firing has been counted.
        if (m_Targets.empty())
            return;
        // A time line gets the first target only. The handle is copied because a firing caused by
        // the first id may refill `m_Targets` before the second id runs.
        const LifeHandle<Entity> target = m_Targets.front();
        for (const int id : m_SkillData.ResultNum)
            if (Owner)
                Owner->GetSkillTimeLineSystem()->TriggerTimeLine(id, AttributeBaseData(Owner->AttributeData),
                                                                 target.Get());
        return;
    }
    ForEachTargetAndId([&](Entity& target, int id) {
        // Released by an earlier target or id: the rest of the firing is dropped.
        if (!Owner)
            return;
        if (kind == ResultKind::Buff && fromBuff)
            target.GetBuffSystem()->AddNeedAddBuff(id, Owner);
        else if (kind == ResultKind::Buff)
            target.GetBuffSystem()->AttachBuff(id, Owner);
        else if (kind == ResultKind::Ability)
            target.GetAbilitySystem()->AddAbility(id);
        else if (kind == ResultKind::PassiveSkill && SkillsOf(target))
            SkillsOf(target)->AddSkill(id);
    });
}

void RoguelikeSkill::Exit(bool fromBuff) {
    // Cleared first, so that an event raised by the removals below can't start the same exit
    // again.
    Triggered = false;
    const auto kind = static_cast<ResultKind>(m_SkillData.Result);
    // Time lines and abilities have no branch here, so they aren't taken back. `Owner` isn't
    // asked, which lets an exit finish on its copied targets after a release.
    ForEachTargetAndId([&](Entity& target, int id) {
        if (kind == ResultKind::Buff && fromBuff)
            target.GetBuffSystem()->AddNeedRemoveBuff(id);
        else if (kind == ResultKind::Buff)
            target.GetBuffSystem()->RemoveBuff(id);
        else if (kind == ResultKind::PassiveSkill && SkillsOf(target))
            SkillsOf(target)->RemoveSkill(id);
    });
    // Goes by bullet id alone, whatever the result kind and the targets are.
    for (const int bulletId : m_SkillData.RemoveBulletID)
        InjectorFactory::Get<BulletManager>().RemoveSkillBullet(bulletId);
}
