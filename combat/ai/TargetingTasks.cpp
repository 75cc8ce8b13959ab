// The actions that choose a target or a skill, and test that choice. All end in the tick that starts them.

#include "battle/entities/EntityManager.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/damage/EntityHealth.h"
#include "combat/skills/Ability.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Random.h"
#include "tables/lookups/SkillLookups.h"

#include <algorithm>

using namespace Engine;

/// With `None` nobody is found.
enum class SearchRangeType { None, InRange, OutRange };

/// With `None` the search only tells whether there is somebody.
enum class SearchTargetConditionType {
    None,
    Random,
    Sequence,
    Nearest,
    Farthest,
    LeastRatioHp,
    MaximumRatioHp,
    LeastHp,
    MaximumHp,
};

/// Writes one of the living entities of some types to "Target". Without any it fails, and leaves the variable alone.
class Action_SearchTarget final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_SearchTarget>& type) {
        type.Base<ActionBase>()
            .Field("m_Radius", &Action_SearchTarget::m_Radius)
            .Field("m_Self", &Action_SearchTarget::m_Self)
            .Field("m_RangeType", &Action_SearchTarget::m_RangeType)
            .Field("m_EntityTypeList", &Action_SearchTarget::m_EntityTypeList)
            .Field("m_ConditionType", &Action_SearchTarget::m_ConditionType);
    }
    std::string info() const override { return "寻找目标"; } // look for a target

private:
    void OnExecute() override {
        if (!m_Entity)
            return Succeed();
        Entity* chosen = m_Entity.Get();
        if (!Read(m_Self)) {
            GatherCandidates();
            if (m_Temp.empty())
                return Fail();
            chosen = Choose();
        }
        if (chosen) {
            Board().Set(TreeVariables::Target, &chosen->GetTransform());
            m_Entity->SetAttackingEnemy(chosen);
        }
        Succeed();
    }

    void GatherCandidates() {
        const SearchRangeType range = Read(m_RangeType);
        const float radius = Read(m_Radius);
        m_Temp.clear();
        for (const TaskParameter<EntityType>& type : m_EntityTypeList) {
            for (Entity* candidate : m_Entity->EntityMgr().GetEntityGroup(Read(type))) {
                if (candidate == m_Entity.Get() || !candidate->IsInPlay() || !candidate->CanBeAttack() ||
                    candidate->Dead)
                    continue;
                const float distance = DistanceTo(candidate->GetTransform().Position());
                if ((range == SearchRangeType::InRange && distance <= radius) ||
                    (range == SearchRangeType::OutRange && distance >= radius))
                    m_Temp.push_back(candidate);
            }
        }
    }

    /// Of equals, the first.
    Entity* Choose() const {
        const auto distance = [this](const Entity* entity) { return DistanceTo(entity->GetTransform().Position()); };
        const auto ratio = [](const Entity* entity) { return entity->GetEntityHealth()->HPRatio(); };
        const auto health = [](const Entity* entity) { return static_cast<float>(entity->GetEntityHealth()->CurHP()); };
        using By = SearchTargetConditionType;
        switch (Read(m_ConditionType)) {
        case By::Random: return m_Temp[Random::Range(0, static_cast<int>(m_Temp.size()))];
        case By::Sequence: return m_Temp.front();
        case By::Nearest: return *std::ranges::min_element(m_Temp, {}, distance);
        case By::Farthest: return *std::ranges::max_element(m_Temp, {}, distance);
        case By::LeastRatioHp: return *std::ranges::min_element(m_Temp, {}, ratio);
        case By::MaximumRatioHp: return *std::ranges::max_element(m_Temp, {}, ratio);
        case By::LeastHp: return *std::ranges::min_element(m_Temp, {}, health);
        case By::MaximumHp: return *std::ranges::max_element(m_Temp, {}, health);
        default: return nullptr;
        }
    }

    TaskParameter<float> m_Radius;
    /// The owner chooses itself, whatever the other fields say.
    TaskParameter<bool> m_Self;
    TaskParameter<SearchRangeType> m_RangeType;
    std::vector<TaskParameter<EntityType>> m_EntityTypeList;
    TaskParameter<SearchTargetConditionType> m_ConditionType;
    /// The candidates; valid within one search.
    std::vector<Entity*> m_Temp;
};

/// Writes to "SkillId" the first ready ability of the greatest weight; weights below 0 count as 0.
class Action_SelectSkill final : public ActionBase {
    std::string info() const override { return "选择技能"; } // choose a skill

    void OnExecute() override {
        if (!Abilities())
            return Fail();
        const SkillBusinessData* best = nullptr;
        for (const auto& ability : Abilities()->AllAbility())
            if (!ability->IsCoolingDown() && (!best || ability->SkillData->Weight > std::max(best->Weight, 0)))
                best = ability->SkillData;
        if (!best)
            return Fail();
        Board().Set(TreeVariables::SkillId, best->ID);
        Succeed();
    }
};

/// Writes the first normal ability to "SkillId".
class Action_SelectNormalSkill final : public ActionBase {
    std::string info() const override { return "选择普通技能"; } // choose the normal skill

    void OnExecute() override {
        const Ability* first = Abilities() ? Abilities()->GetNormalAbility(1) : nullptr;
        if (!first)
            return Fail();
        Board().Set(TreeVariables::SkillId, first->SkillData->ID);
        Succeed();
    }
};

class Action_SetSkillId final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_SetSkillId>& type) {
        type.Base<ActionBase>().Field("m_SkillId", &Action_SetSkillId::m_SkillId);
    }
    std::string info() const override { return "设置技能ID" + TextOf(m_SkillId); } // set the skill id

private:
    void OnExecute() override {
        Board().Set(TreeVariables::SkillId, Read(m_SkillId));
        Succeed();
    }

    TaskParameter<int> m_SkillId;
};

/// Succeeds when the ability "SkillId" is ready, that is, has cooled down.
class Action_SkillIsCooldown final : public ActionBase {
    std::string info() const override { return "技能是否CD好了"; } // has the skill cooled down?

    void OnExecute() override {
        const Ability* ability = ChosenAbility();
        EndAction(ability && !ability->IsCoolingDown());
    }
};

/// Succeeds when "Target" is within the range of the ability "SkillId".
class Action_InSkillRange final : public ActionBase {
    std::string info() const override { return "是否在技能攻击范围内"; } // within the skill's range?

    void OnExecute() override {
        const Ability* ability = ChosenAbility();
        const Transform* target = Target();
        EndAction(ability && target && DistanceTo(target->Position()) <= static_cast<float>(ability->Range()));
    }
};

void RegisterTargetingTasks() {
    DescribeEnum<SearchRangeType>({{"None", SearchRangeType::None},
                                   {"InRange", SearchRangeType::InRange},
                                   {"OutRange", SearchRangeType::OutRange}});
    using By = SearchTargetConditionType;
    DescribeEnum<By>({{"None", By::None},
                      {"Random", By::Random},
                      {"Sequence", By::Sequence},
                      {"Nearest", By::Nearest},
                      {"Farthest", By::Farthest},
                      {"LeastRatioHp", By::LeastRatioHp},
                      {"MaximumRatioHp", By::MaximumRatioHp},
                      {"LeastHp", By::LeastHp},
                      {"MaximumHp", By::MaximumHp}});
    Register<Action_SearchTarget, Action_SelectSkill, Action_SelectNormalSkill, Action_SetSkillId,
             Action_SkillIsCooldown, Action_InSkillRange>();
}
