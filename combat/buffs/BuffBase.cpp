/*
 * Runs the life of a single buff, from its table row to its end. Start copies the row's settings,
 * shows tint and effect and then hands over to the derived kind; Update counts down the life time
 * and fires the periodic kinds; Clear undoes everything and readies the object for reuse. Expiry
 * only sets a mark here, and the actual end comes from outside through Clear. The row pointer
 * doubles as the sign of life, so it is set first and dropped first.
 */
#include "combat/buffs/BuffBase.h"

#include "battle/entities/Entity.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/Saturating.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "framework/pools/SpawnFromPool.h"
#include "tables/lookups/SkillLookups.h"

#include <cmath>
#include <ranges>

using namespace Engine;
using namespace LumoFramework;

namespace {

bool Tints(const BuffBusinessData& data) {
    return data.ColorChange.size() == 3;
}

void ShowTint(Entity& owner, const BuffBusinessData& data) {
    owner.SetMeshColor({data.ColorChange[0] / 255, data.ColorChange[1] / 255, data.ColorChange[2] / 255, 1});
}

/// Shows the newest tint of those that last.
void EndTint(Entity& owner) {
    owner.ResetMeshColor();
    const BuffSystem* buffs = owner.GetBuffSystem();
    if (!buffs)
        return;
    // Every buff in this list must still have its row, so an ending buff has to be out of the list
    // before it is cleared.
    for (const auto& buff : std::views::reverse(buffs->Buffs()))
        if (!buff->NeedRemove && Tints(*buff->BuffData()))
            return ShowTint(owner, *buff->BuffData());
}

} // namespace

void BuffBase::Start(const BuffBusinessData& data, Entity& owner, Entity* caster) {
    TARN_ASSERT(HasEnded() && owner.IsInPlay(), data.ID, &owner);
    m_BuffData = &data;
    m_Owner = &owner;
    m_Spellcaster = caster;
    NeedRemove = false;
    m_OverlayNum = 1;
    m_LifeTimer = 0;
    m_EffectKind = static_cast<BuffEffectKind>(data.AttriID);
    m_LifeTime = SkillSeconds(data.Duration);
    m_EffectOffest = data.Offset.size() == 3 ? Vec3(data.Offset[0], data.Offset[1], data.Offset[2]) : Vec3();
    // With any other count the values stay 0, as Clear left them.
    if (data.AttriNum.size() == ValueCount()) {
        int* const values[] = {&m_Value1, &m_Value2, &m_Value3, &m_Value4};
        for (std::size_t i = 0; i < ValueCount(); ++i)
            *values[i] = data.AttriNum[i];
    }

    if (Tints(data))
        ShowTint(owner, data);
    ShowEffect();
    // Last, because a kind may deal damage here and needs its values and owner in place.
    OnStart();
}

void BuffBase::ShowEffect() {
    Transform& root = m_Owner->GetTransform();
    Transform* bone = m_BuffData->Bone.empty() ? nullptr : root.FindDescendant(m_BuffData->Bone);
    m_Effect.Spawn({.Name = m_BuffData->EffectRes, .Parent = bone ? bone : &root, .Position = m_EffectOffest});
}

void BuffBase::Update() {
    if (NeedRemove)
        return;
    TARN_ASSERT(m_Owner->IsInPlay(), m_BuffData->ID, m_Owner);
    // An expiring buff still runs the rest of this step, so a trigger due now is not lost.
    if (m_LifeTime > 0 && IsTimeUp(m_LifeTime - m_LifeTimer))
        NeedRemove = true;

    const bool isPeriodic = m_EffectKind == BuffEffectKind::ChangeHp || m_EffectKind == BuffEffectKind::ChangeMp;
    if (isPeriodic && m_Value3 > 0) {
        if (IsTimeUp(m_IntervalTimer)) {
            OnTrigger();
            // The trigger may have ended this buff, and its owner pointer with it.
            if (HasEnded())
                return;
            // Adding to the timer rather than setting it keeps what it ran past 0, so the
            // intervals do not drift.
            m_IntervalTimer += SkillSeconds(m_Value3);
        }
        m_IntervalTimer -= Time::FixedDeltaTime;
    }
    m_LifeTimer += Time::FixedDeltaTime;
    OnUpdate();
}

void BuffBase::Overlay() {
    // With a limit of 3, the third layer is the last; a further call leaves the life time running
    // as well.
    if (HasEnded() || m_OverlayNum >= m_BuffData->AddMaxLayer)
        return;
    ++m_OverlayNum;
    OnOverlay();
    ResetTime();
}

void BuffBase::Clear() {
    // Dropping the row first makes a nested Clear return at once and HasEnded true while OnClear
    // runs.
    const BuffBusinessData* data = std::exchange(m_BuffData, nullptr);
    if (!data)
        return;
    NeedRemove = true;
    OnClear();

    // The values go only after OnClear, which still needs them, and the zeros are what the next
    // Start relies on.
    m_IntervalTimer = 0;
    m_Value1 = m_Value2 = m_Value3 = m_Value4 = 0;
    if (Tints(*data))
        EndTint(*m_Owner);
    m_Effect.Despawn();
    m_Owner = nullptr;
    m_Spellcaster = nullptr;
}

BuffStatus BuffBase::GetStatus() const {
    return m_BuffData ? static_cast<BuffStatus>(m_BuffData->StatusMark) : BuffStatus::None;
}

// An amount of 250 at 15 per mille gives 3.75 and so 3; a negative -3.75 becomes -4.
std::int64_t BuffBase::PerMilleOf(std::int64_t amount, int perMille) {
    return RoundToInt64(std::floor(GameConst::MilliValue * static_cast<float>(SaturatingProduct(amount, perMille))));
}
