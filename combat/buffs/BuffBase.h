#pragma once

#include "combat/buffs/BuffEffectKind.h"
#include "combat/effects/HeldEffect.h"
#include "framework/core/IReference.h"

class Entity;
struct AttributeBaseData;
struct BuffBusinessData;

/// A `Buff` row at work on one entity: its life time, layers, tint and effect. The kinds derive from it; by itself it
/// is the kind that only shows and marks. The entity's `BuffSystem` holds it, and `RefPool` recycles it.
///
/// Whatever deals damage or raises an event may end the very buff that does it. Its memory stays, but its row and owner
/// are gone then: a kind keeps its books before such a call, or asks `HasEnded` after it.
class BuffBase : public Engine::Object, public LumoFramework::IReference {
public:
    /// `caster` may be null.
    void Start(const BuffBusinessData& data, Entity& owner, Entity* caster);
    /// One fixed step.
    void Update();
    /// Adds a layer and restarts the life time; at the row's limit it does neither.
    void Overlay();
    void ResetTime() { m_LifeTimer = 0; }
    /// Ends it. Only the first call does anything.
    void Clear() final;
    /// Comes before `Start`: the attributes to go by should the caster be gone.
    virtual void KeepCasterAttributes(const AttributeBaseData& /*attributes*/) {}
    /// How many numbers `AttriNum` must have to be read, into `m_Value1` to `m_Value4`; 0 for a kind that reads none.
    virtual std::size_t ValueCount() const { return 0; }

    /// Null once it has ended.
    const BuffBusinessData* BuffData() const { return m_BuffData; }
    bool HasEnded() const { return !m_BuffData; }
    BuffEffectKind EffectKind() const { return m_EffectKind; }
    BuffStatus GetStatus() const;
    int OverlayNum() const { return m_OverlayNum; }

    /// Expired or used up. It does nothing more, but is present until its owner's next step.
    bool NeedRemove = false;

protected:
    virtual void OnStart() {}
    virtual void OnUpdate() {}
    /// Every `m_Value3` milliseconds, for the two periodic kinds.
    virtual void OnTrigger() {}
    virtual void OnClear() {}
    virtual void OnOverlay() {}

    /// 0.001 x `amount` x `perMille`, rounded down.
    static std::int64_t PerMilleOf(std::int64_t amount, int perMille);

    /// Null once it has ended.
    Entity* m_Owner = nullptr;
    Engine::LifeHandle<Entity> m_Spellcaster;
    int m_Value1 = 0;
    int m_Value2 = 0;
    int m_Value3 = 0;
    int m_Value4 = 0;

private:
    void ShowEffect();

    const BuffBusinessData* m_BuffData = nullptr;
    BuffEffectKind m_EffectKind = BuffEffectKind::None;
    /// Seconds since the start or the last layer.
    float m_LifeTimer = 0;
    /// Seconds; 0 or less: until it is removed.
    float m_LifeTime = 0;
    /// Seconds to the next `OnTrigger`.
    float m_IntervalTimer = 0;
    int m_OverlayNum = 0;
    /// Where the effect sits on its bone.
    Engine::Vec3 m_EffectOffest;
    HeldEffect m_Effect;
};
