/*
 * Sets the pose of a new bullet from the row's placement rule, measured from the caster, the
 * target or the parent bullet. The constructor turns the offset columns into vectors once, and
 * Place then picks one case per rule. Most cases end in Put, which adds the row's rotation to a
 * yaw, while CarriedBy can instead hang the bullet on a bone so that it moves along. A case that
 * lacks what it needs returns before it touches the transform.
 */
#include "combat/bullets/BulletPlacement.h"

#include "battle/entities/Entity.h"
#include "battle/world/CommonUtility.h"
#include "combat/bullets/BulletPhysics.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;

namespace {

/// The values of the column `CreateTarget`.
enum Rule {
    AtCaster = 0,
    AtTarget = 1,
    AtParent = 2,
    BelowParent = 3,
    NearTarget = 4,
    WithCaster = 5,
    TurnedLikeParent = 6,
    NearCaster = 7,
    OnParentsBone = 8,
    AtParentAimed = 9,
    LevelFromParent = 10,
    WithTarget = 11,
};

// A column without exactly three numbers counts as zero, so a lone number in RotOffset adds
// nothing here and is left to the constructor.
Vec3 VectorOrZero(const std::vector<float>& values) {
    return values.size() == 3 ? Vec3(values[0], values[1], values[2]) : Vec3();
}

} // namespace

BulletPlacement::BulletPlacement(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin)
    : m_Data(data), m_Origin(origin), m_PosOffset(VectorOrZero(data.PosOffset)),
      m_RotateOffset(VectorOrZero(data.RotOffset)) {
    // A single number is the full width of a random spread: 30 gives a yaw between -15 and 15. It
    // is drawn here and not in Place, so one placement keeps one yaw.
    if (data.RotOffset.size() == 1)
        m_RotateOffset.y = Random::Range(-data.RotOffset[0] / 2, data.RotOffset[0] / 2);
}

void BulletPlacement::Place(Transform& bullet) const {
    const Vec3 parentPos = m_Origin.ParentBulletPos;
    const Remembered<Transform>& parent = m_Origin.ParentBullet;
    const Remembered<Entity>& target = m_Origin.Target;
    switch (m_Data.CreateTarget) {
    case AtCaster: return At(bullet, m_Origin.Owner);
    case AtTarget: return At(bullet, target);
    case AtParent: return Put(bullet, parentPos + m_PosOffset);
    case BelowParent: return Put(bullet, {parentPos.x, BulletPhysics::GroundHeight, parentPos.z});
    case NearTarget: return OnFreeCellNear(bullet, target);
    case WithCaster: return CarriedBy(bullet, m_Origin.Owner);
    case TurnedLikeParent:
        if (parent.IsKnown()) {
            bullet.SetEulerAngles(m_RotateOffset + ToEuler(m_Origin.ParentBulletQua));
            bullet.SetPosition(parentPos + parent.Rotation() * m_PosOffset);
        }
        return;
    case NearCaster: return OnFreeCellNear(bullet, m_Origin.Owner);
    case OnParentsBone:
        // Without a bone name the caster carries the bullet, not the parent, though the parent
        // must be known in either case.
        if (parent.IsKnown())
            m_Data.CreateBone.empty() ? CarriedBy(bullet, m_Origin.Owner) : CarriedBy(bullet, parent);
        return;
    case AtParentAimed:
        return Put(bullet, parentPos + m_PosOffset,
                   target.IsKnown() ? CommonUtility::GetAngle(target.Position() - parentPos) : 0);
    case LevelFromParent: {
        // The pitch is dropped, yaw and roll stay. The angles must be set before the position,
        // because TransformDirection turns the offset by the bullet's own new rotation.
        const Vec3 angles = m_RotateOffset + ToEuler(m_Origin.ParentBulletQua);
        bullet.SetEulerAngles({0, angles.y, angles.z});
        return bullet.SetPosition(parentPos + bullet.TransformDirection(m_PosOffset));
    }
    case WithTarget: return CarriedBy(bullet, target);
    }
}

void BulletPlacement::At(Transform& bullet, const Remembered<Entity>& entity) const {
    if (!entity.IsKnown())
        return;
    // Without a bone the offset runs along the world axes; the poses below turn it with the entity
    // or bone.
    if (m_Data.CreateBone.empty())
        return Put(bullet, entity.Position() + m_PosOffset);
    if (!entity.Get())
        return Following(bullet, entity.Position(), entity.Rotation());
    if (const Transform* bone = entity.Get()->GetTransform().FindDescendant(m_Data.CreateBone))
        Following(bullet, bone->Position(), bone->Rotation());
}

void BulletPlacement::OnFreeCellNear(Transform& bullet, const Remembered<Entity>& entity) const {
    if (!entity.IsKnown())
        return;
    // Here the first number of PosOffset is a distance in cells, cut to a whole number: 2.7 gives
    // 2. The raw column is read because m_PosOffset is zero unless there are three numbers.
    const int cells = m_Data.PosOffset.empty() ? 0 : static_cast<int>(m_Data.PosOffset[0]);
    bullet.SetPosition(
        CommonUtility::GetRandomRoundEmptyCell(entity.Position(), 0, cells, /*canMove=*/false, /*containPos=*/true));
}

template <class T>
void BulletPlacement::CarriedBy(Transform& bullet, const Remembered<T>& carrier) const {
    if (!carrier.IsKnown())
        return;
    if (m_Data.CreateBone.empty() || !carrier.Get())
        return Following(bullet, carrier.Position(), carrier.Rotation());
    if (Transform* bone = carrier.Get()->GetTransform().FindDescendant(m_Data.CreateBone)) {
        // The parent comes first, since the local angles and position below are relative to it.
        bullet.SetParent(bone);
        bullet.SetLocalEulerAngles(m_RotateOffset);
        bullet.SetLocalPosition(m_PosOffset);
    }
}

void BulletPlacement::Following(Transform& bullet, Vec3 position, Quat rotation) const {
    // The offset takes the whole rotation, but the bullet takes just the heading of its forward
    // axis.
    Put(bullet, position + rotation * m_PosOffset, CommonUtility::GetAngle(rotation * AxisForward));
}

void BulletPlacement::Put(Transform& bullet, Vec3 position, float yaw) const {
    bullet.SetEulerAngles({m_RotateOffset.x, yaw + m_RotateOffset.y, m_RotateOffset.z});
    bullet.SetPosition(position);
}
