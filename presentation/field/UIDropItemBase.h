#pragma once

#include "engine/tween/Tween.h"
#include "framework/ui/UIView.h"
#include "presentation/field/UIDropItemData.h"

/// A pooled pickup on the map. It flies to its landing point and spins there; when it is collected it rises, is pulled
/// ever faster to the collection point, tells the drop logic and goes back to its pool. The kinds are in UIDropItems.h.
class UIDropItemBase : public LumoFramework::UIView {
public:
    static void Describe(Engine::TypeBuilder<UIDropItemBase>& type);

    /// Finds its parts; `SetData` runs it once.
    virtual void Init();
    /// Begins a use: `m_TargetPos` must be set. The index has no effect.
    virtual void SetData(const UIDropItemData& data, Engine::Transform* parent, int index, bool isRecyleImmediately);
    /// Starts the landing flight.
    virtual void PlayAni();
    /// Asks for its collection, which begins once the flight is over. The argument has no effect.
    virtual void Recycle(bool immediately);
    /// One fixed step. On arrival the pickup leaves the drop logic's list inside this call.
    virtual void SelfUpdate();
    /// Ends the flight where it is.
    virtual void KillMoveAni();

    /// Rises, if its collection has been asked for.
    void TryToRecycle();
    void PrepareRiseUp();

    UIDropItemData m_Data;
    /// Where it lands, in the world.
    Engine::Vec3 m_TargetPos{0};

protected:
    /// Takes `flight` as the landing flight, and goes on when it is over.
    void Fly(Engine::Tween flight);

    /// Seconds of the landing flight.
    float m_FlyTime = 1;

private:
    void OnFrame(float deltaTime) override;
    void Pull();

    /// Growth of the pull per second, and its base rate per second.
    float m_AcceSpeed = 1;
    float m_RecycleSpeed = 12;
    /// It has arrived when its squared distance is below this.
    float m_RecycleDis = 1;
    float m_TempAcceSpeed = 0;
    /// Seconds of the rise.
    float m_UpTime = 0.3f;
    /// The spin of the child "root/Rotate", in degrees per second.
    Engine::Vec3 m_RotateSpeed{0, 0, 90};
    /// While `m_IsEnableCheckDis` is set, it collects itself within this squared distance.
    float m_RecycleDisSqr = 50;
    Engine::Handle<Engine::Transform> m_RotateTrans;
    Engine::Tween moveTween;
    Engine::Tween m_RiseTween;
    /// Whether the pickup's collection has been asked for.
    bool m_IsRecycleStatus = false;
    /// The flight is over.
    bool m_IsAnimatorOver = true;
    /// The rise is over.
    bool m_IsCanRecycle = false;
    bool m_IsEnableCheckDis = false;
    bool m_IsInit = false;
};
