#pragma once

#include "combat/bullets/BulletOrigin.h"

class BulletManager;
struct SkillBulletCommonBusinessData;

/// The child bullets that wait for their delay or their template. They come whatever has become of their parent and
/// caster, unless they are dropped meanwhile. The manager owns this.
class ChildBullets {
public:
    explicit ChildBullets(const BulletManager& manager) : m_Manager(manager) {}

    /// `delay` is in seconds of real time. A row may be its own child, or have several: what a child orders as it
    /// starts comes in a later frame, and a field that is full of bullets gets no more children.
    void Order(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin, float delay);

    /// Drops those whose row has `OrRemoved`.
    void OnEnterNextLevel();
    void DropAll();

private:
    struct Pending {
        /// Null once it is dropped.
        const SkillBulletCommonBusinessData* Data = nullptr;
        BulletOrigin Origin;
    };

    void Spawn(std::size_t slot);
    void Start(std::size_t slot, Engine::Transform* instance);
    /// Logs the first order of a battle that finds it so.
    bool IsFieldFull(const SkillBulletCommonBusinessData& data);

    const BulletManager& m_Manager;
    bool m_IsStarting = false;
    bool m_WasFull = false;
    /// Callbacks name a slot, because an order is too large for them to carry without allocating.
    std::vector<Pending> m_Slots;
    std::vector<std::size_t> m_FreeSlots;
};
