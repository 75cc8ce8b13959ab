/*
 * Keeps the buffs of one entity: it decides whether a new one stacks, replaces or is refused,
 * steps them all, and takes them out when they end. Buffs can be attached or removed at once, or
 * queued for the next Update, which handles additions, then steps, then removals. Starting,
 * stepping or ending a buff can call back into this system and even release it, so owner and lists
 * are checked again after such calls. Ended buffs are set aside and go back to the pool only at
 * the next Update or on destruction.
 */
#include "combat/buffs/BuffSystem.h"

#include "battle/entities/Entity.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/FloatingText.h"
#include "engine/core/Assert.h"
#include "framework/core/RefPool.h"
#include "framework/util/ScopeExit.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/SkillLookups.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

// A row's `AddMethod`.
constexpr int Stacks = 1;
constexpr int Replaces = 2;
/// A row's `OrAddSameKindBuff`.
constexpr int OneOfItsFamily = 2;
constexpr int NoLanguage = -1;

/// Handles the entries of `queue` in order, and those that are added meanwhile too. The handling can feed the queue for
/// ever, so what comes after a hundred additions waits for the next call.
template <class Entry, class Work>
void Drain(std::vector<Entry>& queue, Work handle) {
    // Three waiting entries allow up to 103 to be handled in this call.
    const std::size_t most = queue.size() + 100;
    std::size_t taken = 0;
    // The handling may clear the queue through ReleaseBuffs, hence the clamp to its present size.
    const ScopeExit dropTaken([&] { queue.erase(queue.begin(), queue.begin() + std::min(taken, queue.size())); });
    while (taken < std::min(most, queue.size())) {
        const Entry entry = queue[taken++]; // a copy, since the queue may move
        handle(entry);
    }
}

} // namespace

BuffSystem::BuffSystem(Entity& owner) : m_Owner(&owner) {
    // Room for what an enemy usually gets, so that its first burn allocates nothing.
    constexpr std::size_t Usual = 4;
    m_HaveBuffs.reserve(Usual);
    m_NeedAdd.reserve(Usual);
    m_NeedRemove.reserve(Usual);
    m_Starting.reserve(Usual);
    m_Walk.reserve(Usual);
    m_Ended.reserve(Usual);
}

BuffSystem::~BuffSystem() {
    TARN_ASSERT(m_HaveBuffs.empty()); // whoever drops a system releases its buffs
    RecycleEnded();
}

void BuffSystem::AttachBuff(int buffId, Entity* caster, const AttributeBaseData* casterAttributes) {
    // A buff whose start or replacement leads to the same id again would recurse without end, so
    // ids in progress are refused.
    if (!m_Owner || m_Owner->Dead || std::ranges::count(m_Starting, buffId))
        return;
    const BuffBusinessData* row = Tables::Get<BuffBusinessDataList>().Get(buffId);
    if (!row || (row->OrWorkForBoss == 0 && IsBoss(m_Owner->ActorData)))
        return;

    BuffBase* replaced = GetBuff(buffId);
    if (replaced) {
        if (row->AddMethod == Stacks)
            replaced->Overlay();
        // Only a replacing row goes on from here; a stacking one is done, and any other method
        // leaves the present buff as it is.
        if (row->AddMethod != Replaces)
            return;
    } else if (BuffBase* relative = GetSameKindBuff(*row); relative && row->OrAddSameKindBuff == OneOfItsFamily &&
                                                           relative->BuffData()->OrAddSameKindBuff == OneOfItsFamily) {
        // An equal level does not replace: level 2 over level 2 is ignored, level 3 over level 2
        // takes its place.
        if (relative->BuffData()->KindLv >= row->KindLv)
            return;
        replaced = relative;
    }

    m_Starting.push_back(buffId);
    const ScopeExit started([this, buffId] {
        TARN_ASSERT(m_Starting.back() == buffId, buffId);
        m_Starting.pop_back();
    });
    // Ending the old buff may despawn the caster, in which case the handle yields null and the
    // kept attributes serve instead.
    const LifeHandle<Entity> casterLife = caster;
    if (replaced)
        Drop(*replaced);
    // The old buff's end may also have released this system.
    if (m_Owner)
        AddBuff(*row, casterLife.Get(), casterAttributes);
}

void BuffSystem::AttachBuff(const AddBuffData& data) {
    // The pointer leads into the copy made by Drain, so it stays valid if the queue moves.
    AttachBuff(data.BuffID, data.Sellcaster.Get(), data.CasterAttributes ? &*data.CasterAttributes : nullptr);
}

void BuffSystem::AddBuff(const BuffBusinessData& row, Entity* caster, const AttributeBaseData* casterAttributes) {
    std::shared_ptr<BuffBase> buff = AcquireBuff(static_cast<BuffEffectKind>(row.AttriID));
    if (!buff)
        return;
    // A living caster's present attributes win over the kept ones.
    if (caster || casterAttributes)
        buff->KeepCasterAttributes(caster ? caster->AttributeData : *casterAttributes);
    // Until this returns the buff is not in the list, so lookups by id do not find it yet.
    buff->Start(row, *m_Owner, caster);
    if (!m_Owner) // its start has despawned the owner
        return End(std::move(buff));

    m_HaveBuffs.push_back(std::move(buff));
    if (row.Language != NoLanguage)
        FloatingText::ShowLanguage(*m_Owner, row.Language);
}

void BuffSystem::AddNeedAddBuff(int buffId, Entity* caster, const AttributeBaseData* casterAttributes) {
    if (!m_Owner)
        return;
    AddBuffData& data = m_NeedAdd.emplace_back(AddBuffData{.BuffID = buffId, .Sellcaster = caster});
    // Copied now, so that the buff can still go by them if the caster is gone when its turn comes.
    if (caster || casterAttributes)
        data.CasterAttributes = caster ? caster->AttributeData : *casterAttributes;
}

void BuffSystem::RemoveBuff(int buffId) {
    if (const BuffBase* buff = GetBuff(buffId))
        Drop(*buff);
}

void BuffSystem::AddNeedRemoveBuff(int buffId) {
    // Without a particular buff named, this removes whichever one has the id when the queue is
    // handled.
    if (m_Owner)
        m_NeedRemove.push_back({.BuffID = buffId, .Only = nullptr});
}

void BuffSystem::Update() {
    RecycleEnded();
    Drain(m_NeedAdd, [this](const AddBuffData& data) { AttachBuff(data); });

    // Updates may change the list, so the walk goes over a snapshot. Buffs dropped on the way stay
    // in memory through the ended list, and those added wait for the next step.
    m_Walk.clear();
    for (const auto& buff : m_HaveBuffs)
        m_Walk.push_back(buff.get());
    for (BuffBase* buff : m_Walk) {
        if (!buff->NeedRemove)
            buff->Update();
        else if (!buff->HasEnded())
            m_NeedRemove.push_back({.BuffID = buff->BuffData()->ID, .Only = buff});
    }

    Drain(m_NeedRemove, [this](const Removal& removal) {
        // A buff that has been replaced under the same id meanwhile must not take its successor
        // with it.
        if (!removal.Only || removal.Only == GetBuff(removal.BuffID))
            RemoveBuff(removal.BuffID);
    });
}

void BuffSystem::ReleaseBuffs() {
    // Cleared first, so that whatever the ending buffs set off can neither attach nor queue
    // anything here.
    m_Owner = nullptr;
    m_NeedAdd.clear();
    m_NeedRemove.clear();
    // Looks at the front anew each time, since ending one buff may drop others.
    while (!m_HaveBuffs.empty())
        Drop(*m_HaveBuffs.front());
}

bool BuffSystem::HaveBuffStatus(BuffStatus status) const {
    return std::ranges::any_of(m_HaveBuffs, [status](const auto& buff) { return buff->GetStatus() == status; });
}

BuffBase* BuffSystem::GetBuff(int buffId) const {
    for (const auto& buff : m_HaveBuffs)
        if (buff->BuffData()->ID == buffId)
            return buff.get();
    return nullptr;
}

BuffBase* BuffSystem::GetSameKindBuff(const BuffBusinessData& row) const {
    for (const auto& buff : m_HaveBuffs)
        if (buff->BuffData()->KindID == row.KindID)
            return buff.get();
    return nullptr;
}

void BuffSystem::Drop(const BuffBase& buff) {
    const auto place = std::ranges::find(m_HaveBuffs, &buff, &std::shared_ptr<BuffBase>::get);
    if (!TARN_ASSERT(place != m_HaveBuffs.end(), m_Owner))
        return;
    // Out of the list before it is cleared, because the lookups read the row of every listed buff
    // and an ended one has none.
    std::shared_ptr<BuffBase> taken = std::move(*place);
    m_HaveBuffs.erase(place);
    End(std::move(taken));
}

void BuffSystem::End(std::shared_ptr<BuffBase> buff) {
    // Holding it here first keeps the object alive even when its own code is what led to its end.
    m_Ended.push_back(buff);
    buff->Clear();
}

void BuffSystem::RecycleEnded() {
    for (const auto& buff : m_Ended)
        RefPool::Release(buff);
    m_Ended.clear();
}
