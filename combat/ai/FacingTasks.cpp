// The actions that turn the owner at a limited speed.

#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/patterns/ZorUtil.h"
#include "combat/skills/Facing.h"
#include "engine/core/Time.h"

using namespace Engine;

/// Both parts, the turret or the hull. An entity that lacks the part turns its root.
enum class RotateType { Total, Rotate, Body };
/// The variable "Target", or "Destination".
enum class RotateTargetType { Target, Destation };

namespace {

/// Either may be null.
std::array<Transform*, 2> PartsOf(const Entity& entity, RotateType type) {
    if (type != RotateType::Rotate && type != RotateType::Body)
        return TurningParts(entity);
    Transform* part = type == RotateType::Rotate ? entity.RotateTransform() : entity.BodyTransform();
    return {part ? part : &entity.GetTransform(), nullptr};
}

bool IsAligned(const Transform& part, Vec3 direction) {
    constexpr float ToleranceDegrees = 3;
    return AngleBetween(OnGround(part.Forward()), OnGround(direction)) <= ToleranceDegrees;
}

/// One fixed step of turning towards `point`; pitch and roll stay.
void YawStep(Transform& part, Vec3 point, float degreesPerSecond) {
    if (OnGround(point - part.Position()) == Vec3())
        return;
    // A bearing is a yaw with the other sign.
    const float bearing =
        MoveTowardsAngle(-ZorTransformExtention::Yaw(part.LocalRotation()),
                         ZorUtil::GetAngleFromTwoPosition(&part, point), degreesPerSecond * Time::FixedDeltaTime);
    ZorTransformExtention::SetLocalEulerAnglesY(part, -bearing);
}

} // namespace

/// Turns to where the target or the destination is at the start.
class Action_LookAtTarget final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_LookAtTarget>& type) {
        type.Base<ActionBase>()
            .Field("m_RotateType", &Action_LookAtTarget::m_RotateType)
            .Field("TargetType", &Action_LookAtTarget::TargetType)
            .Field("m_RotateSpeed", &Action_LookAtTarget::m_RotateSpeed);
    }
    std::string info() const override { return "朝向目标"; } // face the target

private:
    void OnInit() override {
        ActionBase::OnInit();
        m_Parts = Read(m_RotateType);
    }

    void OnExecute() override {
        const bool atTarget = Read(TargetType) != RotateTargetType::Destation;
        if (!m_Entity || (atTarget && !Target()))
            return Fail();
        m_TargetPos = atTarget ? Target()->Position() : Destination();
        m_TargetPos.y = Position().y;
    }

    void OnUpdate() override {
        bool allAligned = true;
        for (Transform* part : PartsOf(*m_Entity, m_Parts)) {
            if (!part)
                continue;
            const Vec3 direction = Normalized(m_TargetPos - part->Position());
            if (IsAligned(*part, direction)) {
                FaceAlong(*part, direction);
            } else {
                YawStep(*part, m_TargetPos, Read(m_RotateSpeed));
                allAligned = false;
            }
        }
        if (allAligned)
            Succeed();
    }

    /// Read once, when the tree is set up.
    TaskParameter<RotateType> m_RotateType;
    TaskParameter<RotateTargetType> TargetType;
    /// Degrees a second.
    TaskParameter<float> m_RotateSpeed{300, {}};

    RotateType m_Parts = RotateType::Total;
    Vec3 m_TargetPos;
};

/// Turns to a fixed yaw.
class Action_LookAtQuaternion final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_LookAtQuaternion>& type) {
        type.Base<ActionBase>()
            .Field("RotateAngle", &Action_LookAtQuaternion::RotateAngle)
            .Field("RotateSpeed", &Action_LookAtQuaternion::RotateSpeed);
    }
    std::string info() const override { return "朝向角度"; } // face an angle

private:
    void OnExecute() override {
        if (!m_Entity)
            return Fail();
        m_Direction = DirectionOfYaw(Read(RotateAngle));
    }

    void OnUpdate() override {
        bool allAligned = true;
        for (Transform* part : TurningParts(*m_Entity)) {
            if (!part || IsAligned(*part, m_Direction))
                continue;
            YawStep(*part, part->Position() + m_Direction, Read(RotateSpeed));
            allAligned = false;
        }
        if (!allAligned)
            return;
        FaceAlong(*m_Entity, m_Direction);
        Succeed();
    }

    /// Degrees: 0 is +z, 90 is +x.
    TaskParameter<float> RotateAngle;
    /// Degrees a second.
    TaskParameter<float> RotateSpeed{300, {}};

    Vec3 m_Direction;
};

/// Follows "Target" with its eyes until it is interrupted. Fails when the target dies or leaves.
class Action_KeepLookAtTarget final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_KeepLookAtTarget>& type) {
        type.Base<ActionBase>()
            .Field("RotateSpeed", &Action_KeepLookAtTarget::RotateSpeed)
            .Field("m_RotateType", &Action_KeepLookAtTarget::m_RotateType);
    }
    std::string info() const override { return "保持朝向目标"; } // keep facing the target

private:
    void OnExecute() override {
        m_Target = Target();
        m_TargetEntity = TargetEntity();
        if (!m_Entity || !m_Target)
            Fail();
    }

    void OnUpdate() override {
        if (!m_Target || (m_TargetEntity && m_TargetEntity->Dead))
            return Fail();
        for (Transform* part : PartsOf(*m_Entity, Read(m_RotateType)))
            if (part)
                YawStep(*part, m_Target->Position(), RotateSpeed);
    }

    /// Degrees a second.
    float RotateSpeed = 360;
    TaskParameter<RotateType> m_RotateType;

    LifeHandle<Transform> m_Target;
    LifeHandle<Entity> m_TargetEntity;
};

void RegisterFacingTasks() {
    DescribeEnum<RotateType>(
        {{"Total", RotateType::Total}, {"Rotate", RotateType::Rotate}, {"Body", RotateType::Body}});
    DescribeEnum<RotateTargetType>({{"Target", RotateTargetType::Target}, {"Destation", RotateTargetType::Destation}});
    Register<Action_LookAtTarget, Action_LookAtQuaternion, Action_KeepLookAtTarget>();
}
