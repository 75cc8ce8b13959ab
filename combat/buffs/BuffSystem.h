#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "combat/buffs/BuffBase.h"

#include <optional>
#include <vector>

/// A buff that is to be attached.
struct AddBuffData {
    int BuffID = 0;
    Engine::LifeHandle<Entity> Sellcaster;
    /// What the buff goes by should the caster be gone by then.
    std::optional<AttributeBaseData> CasterAttributes;
};

/// The buffs on one entity, at most one for each id, in the order in which they came.
///
/// Every operation may be called from inside a buff, also to end that very buff. An ended buff goes back to its pool
/// only at the next `Update`, so a pointer to it holds for the rest of a hit.
class BuffSystem : public Engine::Object {
public:
    explicit BuffSystem(Entity& owner);
    BuffSystem(const BuffSystem&) = delete;
    ~BuffSystem() override;

    /// Null after `ReleaseBuffs`.
    Entity* Owner() const { return m_Owner; }

    /// Attaches, stacks or replaces, as the row says. `caster` may be null; `casterAttributes` then stand in for its.
    void AttachBuff(int buffId, Entity* caster, const AttributeBaseData* casterAttributes = nullptr);
    void AttachBuff(const AddBuffData& data);
    /// Adds the buff at the start of the next `Update`.
    void AddNeedAddBuff(int buffId, Entity* caster, const AttributeBaseData* casterAttributes = nullptr);
    void RemoveBuff(int buffId);
    /// Removes the buff at the end of the running or the next `Update`.
    void AddNeedRemoveBuff(int buffId);

    /// One fixed step. A buff that is attached while the others run has its first step next time.
    void Update();
    /// Ends every buff; after that nothing can be attached. Harmless a second time.
    void ReleaseBuffs();

    // These three also see buffs that are finished but not yet removed.
    bool HaveBuffStatus(BuffStatus status) const;
    BuffBase* GetBuff(int buffId) const;
    /// The oldest buff of that class, or null.
    template <class T>
    T* GetBuffByType() const {
        for (const auto& buff : m_HaveBuffs)
            if (buff->EffectKind() == T::Kind)
                return static_cast<T*>(buff.get());
        return nullptr;
    }
    const std::vector<std::shared_ptr<BuffBase>>& Buffs() const { return m_HaveBuffs; }

private:
    struct Removal {
        int BuffID;
        /// When set, only this very buff is meant, and not one that has replaced it since.
        const BuffBase* Only;
    };

    BuffBase* GetSameKindBuff(const BuffBusinessData& row) const;
    void AddBuff(const BuffBusinessData& row, Entity* caster, const AttributeBaseData* casterAttributes);
    /// Takes a present buff out, and ends it.
    void Drop(const BuffBase& buff);
    void End(std::shared_ptr<BuffBase> buff);
    void RecycleEnded();

    Entity* m_Owner;
    std::vector<std::shared_ptr<BuffBase>> m_HaveBuffs;
    std::vector<AddBuffData> m_NeedAdd;
    std::vector<Removal> m_NeedRemove;
    /// The ids whose attach is under way.
    std::vector<int> m_Starting;
    /// The buffs as they were when the walk of `Update` began.
    std::vector<BuffBase*> m_Walk;
    std::vector<std::shared_ptr<BuffBase>> m_Ended;
};
