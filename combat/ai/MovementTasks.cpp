// The actions that move the owner by writing its position, without the path agent.

#include "battle/state/BattleCommandEvent.h"
#include "battle/world/LayerManager.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/skills/Facing.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "framework/commands/CommandChannel.h"
#include "presentation/field/HealthViewBase.h"

using namespace Engine;
using namespace LumoFramework;

/// Runs along one of the four axes, through everything, until it is interrupted.
class Action_MoveDirection final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_MoveDirection>& type) {
        type.Base<ActionBase>()
            .Field("MoveDirection", &Action_MoveDirection::MoveDirection)
            .Field("MoveSpeed", &Action_MoveDirection::MoveSpeed)
            .Field("MoveToDespawn", &Action_MoveDirection::MoveToDespawn)
            .Field("MoveDistance", &Action_MoveDirection::MoveDistance);
    }
    std::string info() const override { return "朝某个方向移动"; } // move in one direction

private:
    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        m_BeginPos = Position();
        m_HasAskedToLeave = false;
        const float yaw = Read(MoveDirection);
        m_Direction = yaw == 90 ? AxisRight : yaw == 180 ? -AxisForward : yaw == 270 ? -AxisRight : AxisForward;
        HoldMoveFlag();
    }

    void OnUpdate() override {
        MoveBy(m_Direction * SpeedOr(Read(MoveSpeed)) * Time::FixedDeltaTime);
        FaceAlong(*m_Entity, m_Direction);
        const float travelled = std::abs(glm::dot(Position() - m_BeginPos, m_Direction));
        if (Read(MoveToDespawn) && Read(MoveDistance) <= travelled && !std::exchange(m_HasAskedToLeave, true))
            m_Entity->AutoDespawn();
    }

    void OnStop(bool) override { ReleaseMoveFlag(); }
    void OnPause() override { ReleaseMoveFlag(); }
    void OnResume() override { HoldMoveFlag(); }

    /// A yaw of 90, 180 or 270; anything else counts as 0.
    TaskParameter<float> MoveDirection;
    /// Units a second; 0 or less for the owner's own.
    TaskParameter<float> MoveSpeed{-1, {}};
    /// Whether the owner leaves the battle after `MoveDistance`.
    TaskParameter<bool> MoveToDespawn;
    TaskParameter<float> MoveDistance;

    Vec3 m_Direction;
    Vec3 m_BeginPos;
    bool m_HasAskedToLeave = false;
};

/// Runs straight on and bounces off walls and water, until it is interrupted.
class Action_ReboundWallMove final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_ReboundWallMove>& type) {
        type.Base<ActionBase>()
            .Field("RandomAngle", &Action_ReboundWallMove::RandomAngle)
            .Field("MoveSpeed", &Action_ReboundWallMove::MoveSpeed)
            .Field("PlayRunAni", &Action_ReboundWallMove::PlayRunAni);
    }
    std::string info() const override { return "墙壁反弹移动"; } // move, bouncing off walls

private:
    /// How far short of a wall it turns.
    static constexpr float Clearance = 0.1f;

    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        m_Direction = DirectionOfYaw(DrawYaw());
        if (Read(PlayRunAni))
            HoldMoveFlag();
    }

    float DrawYaw() const {
        const auto any = static_cast<float>(Random::Range(0, 360));
        std::string_view yaws = ReadText(RandomAngle);
        if (yaws.empty())
            return any;
        for (int skip = Random::Range(0, static_cast<int>(std::ranges::count(yaws, '|')) + 1); skip > 0; --skip)
            yaws.remove_prefix(yaws.find('|') + 1);
        const std::optional<float> yaw = ParsePaddedNumber<float>(yaws.substr(0, yaws.find('|')));
        return yaw && std::isfinite(*yaw) ? *yaw : any;
    }

    void OnUpdate() override {
        Vec3 step = m_Direction * SpeedOr(Read(MoveSpeed)) * Time::FixedDeltaTime;
        const Vec3 ahead = Normalized(step);
        const auto hits =
            BodyCapsule(*m_Entity).Cast(ahead, glm::length(step) + Clearance, LayerManager::MoveGroundMask);
        if (!hits.empty()) {
            const RaycastHit& nearest = *std::ranges::min_element(hits, {}, &RaycastHit::Distance);
            step = ahead * std::max(nearest.Distance - Clearance, 0.0f);
            m_Direction = glm::reflect(m_Direction, OnGround(nearest.Normal));
        }
        MoveBy(step);
        FaceAlong(*m_Entity, m_Direction);
    }

    void OnStop(bool) override {
        if (Read(PlayRunAni))
            ReleaseMoveFlag();
    }
    void OnPause() override { ReleaseMoveFlag(); }
    void OnResume() override { HoldMoveFlag(); }

    /// The yaws that it may start with, like "45|135"; empty for any.
    TaskParameter<std::string> RandomAngle;
    /// Units a second; 0 or less for the owner's own.
    TaskParameter<float> MoveSpeed{-1, {}};
    /// Whether it sets the animator's flag "move".
    TaskParameter<bool> PlayRunAni{true, {}};

    Vec3 m_Direction;
};

/// Vanishes, so that nothing hits it or aims at it, and appears at "Destination".
class Action_BlinkToDestination final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_BlinkToDestination>& type) {
        type.Base<ActionBase>()
            .Field("DisappearAniTrigger", &Action_BlinkToDestination::DisappearAniTrigger)
            .Field("AnimatorLength", &Action_BlinkToDestination::AnimatorLength)
            .Field("AppearAniTrigger", &Action_BlinkToDestination::AppearAniTrigger);
    }
    std::string info() const override { return "瞬移至选点"; } // blink to the chosen point

private:
    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        m_Destination = Destination();
        m_IsHidden = true;
        SetTrigger(ReadText(DisappearAniTrigger));
        SetSolid(false);
        if (m_Entity->healthView)
            m_Entity->healthView->HideUI();
        Events().Dispatch(BattleCommandEvent::HeroRemoveSearchEntity, m_Entity.Get());
    }

    void OnUpdate() override {
        if (ElapsedTime() < Read(AnimatorLength))
            return;
        Root().SetPosition(m_Destination);
        SetTrigger(ReadText(AppearAniTrigger));
        Succeed();
    }

    // An interrupted blink shows its owner again too, where it stands.
    void OnStop(bool) override {
        if (!std::exchange(m_IsHidden, false) || !m_Entity)
            return;
        SetSolid(true);
        if (m_Entity->Dead || m_Entity->IsLeaving())
            return;
        if (m_Entity->healthView)
            m_Entity->healthView->ShowUI();
        Events().Dispatch(BattleCommandEvent::HeroAddSearchEntity, m_Entity.Get());
    }

    void SetSolid(bool solid) const {
        if (CapsuleCollider* collider = m_Entity->GetCapsuleCollider())
            collider->SetEnabled(solid);
        LayerManager::ChangeObjectContainChildrenLayer(m_Entity->GetObject(), solid ? LayerManager::EntityLayerId
                                                                                    : LayerManager::DefaultLayerId);
    }

    TaskParameter<std::string> DisappearAniTrigger;
    /// The seconds for which it is gone.
    TaskParameter<float> AnimatorLength;
    TaskParameter<std::string> AppearAniTrigger;

    Vec3 m_Destination;
    bool m_IsHidden = false;
};

/// Crosses the ground to "Destination" in a fixed time, over whatever is in the way. The animation supplies the height.
class Action_JumpToDestination final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_JumpToDestination>& type) {
        type.Base<ActionBase>()
            .Field("AnimatorTrigger", &Action_JumpToDestination::AnimatorTrigger)
            .Field("AnimatorLength", &Action_JumpToDestination::AnimatorLength)
            .Field("JumpTimer", &Action_JumpToDestination::JumpTimer);
    }
    std::string info() const override { return "跳跃至选点"; } // jump to the chosen point

private:
    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        m_Destination = Destination();
        m_Speed = Read(AnimatorLength) > 0 ? DistanceTo(m_Destination) / Read(AnimatorLength) : 0;
        m_Direction = OnGround(Normalized(m_Destination - Position()));
        SetTrigger(ReadText(AnimatorTrigger));
    }

    void OnUpdate() override {
        const float takeOff = Read(JumpTimer);
        const float flight = Read(AnimatorLength);
        if (ElapsedTime() < takeOff)
            return;
        if (flight <= 0) {
            Root().SetPosition({m_Destination.x, Position().y, m_Destination.z});
            return Succeed();
        }
        if (ElapsedTime() > takeOff + flight)
            return Succeed();
        MoveBy(m_Direction * m_Speed * Time::FixedDeltaTime);
        m_Entity->IsJumpping = true;
    }

    void OnStop(bool) override {
        if (m_Entity)
            m_Entity->IsJumpping = false;
    }

    TaskParameter<std::string> AnimatorTrigger;
    /// The seconds of the flight, and those before it.
    TaskParameter<float> AnimatorLength;
    TaskParameter<float> JumpTimer;

    Vec3 m_Destination;
    float m_Speed = 0;
    Vec3 m_Direction;
};

void RegisterMovementTasks() {
    Register<Action_MoveDirection, Action_ReboundWallMove, Action_BlinkToDestination, Action_JumpToDestination>();
}
