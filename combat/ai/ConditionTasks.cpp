// The conditions. Unless one says otherwise, it is false without an owner.

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/damage/EntityHealth.h"
#include "engine/physics/Collider.h"
#include "framework/commands/CommandChannel.h"

using namespace Engine;
using namespace LumoFramework;

/// True while the owner has taken exactly that many hits.
class Condition_AttackedCount final : public ConditionBase {
public:
    static void Describe(TypeBuilder<Condition_AttackedCount>& type) {
        type.Base<ConditionBase>().Field("Conut", &Condition_AttackedCount::Conut);
    }

private:
    bool OnCheck() override { return m_Entity && m_Entity->BeHitCount == Read(Conut); }

    TaskParameter<int> Conut;
};

/// True when the owner stands in a cone in front of "Target".
class Condition_CheckAngleAndDistance final : public ConditionBase {
public:
    static void Describe(TypeBuilder<Condition_CheckAngleAndDistance>& type) {
        type.Base<ConditionBase>()
            .Field("viewAngle", &Condition_CheckAngleAndDistance::viewAngle)
            .Field("distance", &Condition_CheckAngleAndDistance::distance);
    }
    std::string info() const override { return "检查目标距离和朝向"; } // check the target's distance and facing

private:
    bool OnCheck() override {
        const Transform* target = Target();
        if (!m_Entity || !target)
            return false;
        const Vec3 toOwner = OnGround(Position() - target->Position());
        return AngleBetween(toOwner, target->Forward()) < Read(viewAngle) && glm::length(toOwner) < Read(distance);
    }

    /// Degrees to either side.
    TaskParameter<float> viewAngle;
    TaskParameter<float> distance;
};

/// True when the way to "Target" is free for the owner's body; so also without owner or target.
class Condition_CheckBlockToTarget final : public ConditionBase {
public:
    static void Describe(TypeBuilder<Condition_CheckBlockToTarget>& type) {
        type.Base<ConditionBase>()
            .Field("m_Distance", &Condition_CheckBlockToTarget::m_Distance)
            .Field("ContainWater", &Condition_CheckBlockToTarget::ContainWater);
    }
    std::string info() const override { return "检查是否有障碍物"; } // check for obstacles

private:
    bool OnCheck() override {
        const Transform* target = Target();
        if (!m_Entity || !target)
            return true;
        const float length = std::min(DistanceTo(target->Position()), Read(m_Distance));
        const LayerMask layers =
            Read(ContainWater) ? LayerManager::MoveGroundMask : LayerManager::MoveNoWaterGroundMask;
        return BodyCapsule(*m_Entity).Cast(Normalized(target->Position() - Position()), length, layers).empty();
    }

    /// How much of the way is tested.
    TaskParameter<float> m_Distance;
    /// Whether water blocks it too.
    TaskParameter<bool> ContainWater{true, {}};
};

/// Needs no owner.
class Condition_CheckChapterLevel final : public ConditionBase {
public:
    static void Describe(TypeBuilder<Condition_CheckChapterLevel>& type) {
        type.Base<ConditionBase>()
            .Field("Chapter", &Condition_CheckChapterLevel::Chapter)
            .Field("Level", &Condition_CheckChapterLevel::Level);
    }
    std::string info() const override { return "检查是否在对应章节层级"; } // check the chapter and the level

private:
    bool OnCheck() override {
        const auto& battle = Battle();
        return battle.CurrentChapter() == Chapter && battle.CurrentLevel() == Level;
    }

    /// A stage id.
    int Chapter = 0;
    /// From 0.
    int Level = 0;
};

class Condition_CheckDead final : public ConditionBase {
    std::string info() const override { return "检查是否死亡"; } // check for death
    bool OnCheck() override { return m_Entity && m_Entity->Dead; }
};

/// True once after a named event that came while it was enabled, if it is checked within a frame.
class Condition_CheckEvent final : public ConditionBase {
public:
    static void Describe(TypeBuilder<Condition_CheckEvent>& type) {
        type.Base<ConditionBase>().Field("m_EventName", &Condition_CheckEvent::m_EventName);
    }
    std::string info() const override { return "接收事件" + TextOf(m_EventName); } // receive the event

    ~Condition_CheckEvent() override { StopListening(); }

private:
    // A tree may disable and enable it in every step, and listening anew allocates. So the listener stays; while the
    // condition is disabled, `YieldReturn` ignores it.
    void OnEnable() override {
        const std::string_view name = ReadText(m_EventName);
        if (!m_Entity || (m_Listener && m_ListensTo == name))
            return;
        StopListening();
        m_ListensTo = name;
        m_Listener = {this, [this] { YieldReturn(true); }};
        Events().AddListener(m_ListensTo, m_Listener);
    }

    void StopListening() {
        if (m_Listener)
            Events().RemoveListener(m_ListensTo, m_Listener);
    }

    bool OnCheck() override { return false; }

    TaskParameter<std::string> m_EventName;
    std::string m_ListensTo;
    EmptyCallback m_Listener;
};

/// Compares something that it measures with a field.
class ComparingCondition : public ConditionBase {
public:
    static void Describe(TypeBuilder<ComparingCondition>& type) {
        type.Base<ConditionBase>()
            .Field("checkType", &ComparingCondition::checkType)
            .Field("differenceThreshold", &ComparingCondition::differenceThreshold);
    }

protected:
    bool Holds(float measured, const TaskParameter<float>& parameter) const {
        constexpr float Rounding = 1e-5f; // a difference of just the threshold still counts as equal
        return Compare(measured, Read(parameter), checkType, differenceThreshold + Rounding);
    }

    /// Like " < 0.5".
    std::string RuleText(const TaskParameter<float>& parameter) const {
        constexpr std::array Symbols{" == ", " > ", " < ", " >= ", " <= "};
        const auto index = static_cast<std::size_t>(checkType);
        return (index < Symbols.size() ? Symbols[index] : " ") + TextOf(parameter);
    }

private:
    Comparison checkType = Comparison::Equal;
    /// What still counts as equal.
    float differenceThreshold = 0.05f;
};

class Condition_CheckHpRatio final : public ComparingCondition {
public:
    static void Describe(TypeBuilder<Condition_CheckHpRatio>& type) {
        type.Base<ComparingCondition>().Field("m_Ratio", &Condition_CheckHpRatio::m_Ratio);
    }
    std::string info() const override { return "当前血量比例" + RuleText(m_Ratio); } // the share of health

private:
    bool OnCheck() override {
        const EntityHealth* health = m_Entity ? m_Entity->GetEntityHealth() : nullptr;
        return health && Holds(health->HPRatio(), m_Ratio);
    }

    /// From 0 to 1.
    TaskParameter<float> m_Ratio;
};

class Condition_CheckTargetDistance final : public ComparingCondition {
public:
    static void Describe(TypeBuilder<Condition_CheckTargetDistance>& type) {
        type.Base<ComparingCondition>().Field("m_Distance", &Condition_CheckTargetDistance::m_Distance);
    }
    std::string info() const override { return "当前目标距离" + RuleText(m_Distance); } // the target's distance

private:
    bool OnCheck() override {
        const Transform* target = Target();
        return m_Entity && target && Holds(DistanceTo(target->Position()), m_Distance);
    }

    TaskParameter<float> m_Distance;
};

/// Never true: the game has nothing to lift. Trees may still name it.
class Condition_CheckPickEneryBall final : public ConditionBase {
    std::string info() const override { return "检查是否举起了火盆"; } // check whether the brazier is lifted
    bool OnCheck() override { return false; }
};

class Condition_CheckStunning final : public ConditionBase {
    std::string info() const override { return "检查是否瘫痪或冰冻"; } // check whether it is dizzy or frozen
    bool OnCheck() override { return m_Entity && m_Entity->IsStunning; }
};

/// True when the owner's position is at a hero's capsule, while both the owner and the main hero live.
class Condition_Collide final : public ConditionBase {
    bool OnCheck() override { return m_Entity && !m_Entity->Dead && HeroEntity::AnyTouches(Position()); }
};

/// Asks the physics whether the owner bumps into the player's own tank.
class Condition_CollideMotorEngine final : public ConditionBase {
    bool OnCheck() override {
        constexpr float Reach = 0.01f;
        const Transform* hero = GameNode::MainHero();
        if (!m_Entity || !hero)
            return false;
        BodyCapsule body(*m_Entity);
        body.Radius *= Root().LocalScale().x;
        return std::ranges::any_of(body.Cast(Normalized(hero->Position() - Position()), Reach, Layers::All),
                                   [hero](const RaycastHit& hit) { return &hit.Collider->GetTransform() == hero; });
    }
};

class Condition_FullEnergy final : public ConditionBase {
    std::string info() const override { return "检查大招充能完成"; } // check that the big skill is charged
    bool OnCheck() override { return m_Entity && m_Entity->CurEnergy >= m_Entity->FullEnergy(); }
};

void RegisterConditionTasks() {
    Register<Condition_AttackedCount, Condition_CheckAngleAndDistance, Condition_CheckBlockToTarget,
             Condition_CheckChapterLevel, Condition_CheckDead, Condition_CheckEvent, Condition_CheckHpRatio,
             Condition_CheckPickEneryBall, Condition_CheckStunning, Condition_CheckTargetDistance, Condition_Collide,
             Condition_CollideMotorEngine, Condition_FullEnergy>();
}
