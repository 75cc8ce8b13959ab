/*
 * Carries a pickup through its flight, rise and pull by means of a few flags. SetData clears them
 * and starts the flight; its end sets m_IsAnimatorOver and, if collection has been asked for,
 * starts the rise, whose end sets m_IsCanRecycle. From then on SelfUpdate draws the item in, step
 * by step, until it arrives and is despawned. The rise runs in unscaled time, but the pull follows
 * game time and moves only when SelfUpdate is called.
 */
#include "presentation/field/UIDropItemBase.h"

#include "battle/world/GameDropItemManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/util/LoggerHelper.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float RiseHeight = 5;

Vec3 CollectionPoint() {
    return InjectorFactory::Get<GameDropItemManager>().GetRecycleTargetPosition();
}

float SquaredDistance(Vec3 a, Vec3 b) {
    return glm::dot(a - b, a - b);
}

} // namespace

void UIDropItemBase::Describe(TypeBuilder<UIDropItemBase>& type) {
    type.Base<UIView>()
        .Field("m_FlyTime", &UIDropItemBase::m_FlyTime)
        .Field("m_AcceSpeed", &UIDropItemBase::m_AcceSpeed)
        .Field("m_RecycleSpeed", &UIDropItemBase::m_RecycleSpeed)
        .Field("m_RecycleDis", &UIDropItemBase::m_RecycleDis)
        .Field("m_UpTime", &UIDropItemBase::m_UpTime)
        .Field("m_RotateSpeed", &UIDropItemBase::m_RotateSpeed)
        .Field("m_IsEnableCheckDis", &UIDropItemBase::m_IsEnableCheckDis)
        .Field("m_RecycleDisSqr", &UIDropItemBase::m_RecycleDisSqr);
}

void UIDropItemBase::Init() {
    m_RotateTrans = GetTransform().Find("root/Rotate");
    m_IsInit = true;
}

void UIDropItemBase::SetData(const UIDropItemData& data, Transform* parent, int, bool isRecyleImmediately) {
    if (!m_IsInit)
        Init();
    // What its last use has left.
    moveTween.Kill();
    // A rise still active from the last use would make PrepareRiseUp return early, and its end
    // would set m_IsCanRecycle in the middle of the new use.
    m_RiseTween.Kill();
    m_IsCanRecycle = false;
    m_TempAcceSpeed = 0;

    m_IsEnableCheckDis = false;
    m_IsRecycleStatus = isRecyleImmediately;
    m_Data = data;
    GetTransform().SetParent(parent);
    GetTransform().SetPosition(m_Data.m_BasePos);
    // Comes last because the flight starts from the position just set, and its end reads
    // m_IsRecycleStatus.
    PlayAni();
}

void UIDropItemBase::PlayAni() {
    Fly(Tween::Move(GetTransform(), m_TargetPos, m_FlyTime).SetUnscaled());
}

void UIDropItemBase::Fly(Tween flight) {
    m_IsAnimatorOver = false;
    moveTween = flight.OnComplete({this, [this] {
                                       m_IsAnimatorOver = true;
                                       TryToRecycle();
                                   }});
}

void UIDropItemBase::KillMoveAni() {
    // Set by hand so that a later Recycle can start the rise at once.
    m_IsAnimatorOver = true;
    moveTween.Kill();
}

void UIDropItemBase::Recycle(bool) {
    // Stored even if the flight is still running: its end reads the flag through TryToRecycle, so
    // an early request is delayed rather than lost.
    m_IsRecycleStatus = true;
    if (m_IsAnimatorOver)
        PrepareRiseUp();
    else // "the animation isn't over, so it can't be collected"
        LoggerHelper::Error("动画没完成 不能回收 " + GetObject().Name(), this);
}

void UIDropItemBase::TryToRecycle() {
    if (m_IsRecycleStatus)
        PrepareRiseUp();
}

void UIDropItemBase::PrepareRiseUp() {
    // A repeated request during the rise must not start a second one.
    if (!GetObject().ActiveInHierarchy() || m_RiseTween.IsActive())
        return;
    m_RiseTween = Tween::LocalMove(GetTransform(), Tween::Axis::Y, RiseHeight, m_UpTime)
                      .SetUnscaled()
                      .OnComplete({this, [this] { m_IsCanRecycle = true; }});
}

void UIDropItemBase::SelfUpdate() {
    if (Transform* spinner = m_RotateTrans.Get()) {
        const Quat turn = FromEuler(m_RotateSpeed * Time::UnscaledDeltaTime());
        // Multiplying on the right turns the child about its own axes; normalizing keeps rounding
        // errors from building up over many steps.
        spinner->SetLocalRotation(glm::normalize(spinner->LocalRotation() * turn));
    }
    if (m_IsAnimatorOver && m_IsCanRecycle)
        Pull();
}

void UIDropItemBase::Pull() {
    const float deltaTime = Time::DeltaTime();
    const Vec3 from = GetTransform().Position(), to = CollectionPoint();
    m_TempAcceSpeed += m_AcceSpeed * deltaTime;
    // The share of the remaining way covered in this step. With the default speeds and steps of
    // 0.02 s it is 0.24 + 0.02 = 0.26, then 0.28, and reaches 1 at the 38th step. The clamp keeps
    // the item from overshooting the target.
    const float share = glm::clamp(deltaTime * m_RecycleSpeed + m_TempAcceSpeed, 0.0f, 1.0f);
    GetTransform().SetPosition(glm::mix(from, to, share));
    // Uses the distance from before this step's move, so an item that has just been set on the
    // target counts as arrived in the next step.
    if (SquaredDistance(from, to) >= m_RecycleDis)
        return;

    // Cleared before the item is handed over, so that a further SelfUpdate doesn't report it
    // twice.
    m_IsCanRecycle = false;
    InjectorFactory::Get<GameDropItemManager>().DropItemReachPlayer(*this);
    Post<DespawnToPoolSignal>(&GetTransform());
}

void UIDropItemBase::OnFrame(float) {
    if (!m_IsEnableCheckDis || SquaredDistance(GetTransform().Position(), CollectionPoint()) > m_RecycleDisSqr)
        return;
    m_IsEnableCheckDis = false;
    Recycle(/*immediately=*/false);
}
