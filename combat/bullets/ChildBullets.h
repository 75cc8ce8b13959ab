#pragma once

#include "combat/bullets/BulletOrigin.h"

class BulletManager;
struct SkillBulletCommonBusinessData;

/// The child bullets that wait for their delay or their template. They come whatever has become of their parent and
/// caster, but not after `BulletManager::RemoveAllBullets`. The manager owns this.
class ChildBullets {
public:
    explicit ChildBullets(const BulletManager& manager) : m_Manager(manager) {}

    /// `delay` is in seconds of real time.
    void Order(const SkillBulletCommonBusinessData& data, const BulletOrigin& origin, float delay);

private:
    struct Pending {
        const SkillBulletCommonBusinessData* Data = nullptr;
        BulletOrigin Origin;
        std::uint32_t RemoveAllCount = 0;
    };

    void Spawn(std::size_t slot);
    void Start(std::size_t slot, Engine::Transform* instance);
    bool IsDropped(std::size_t slot) const;

    const BulletManager& m_Manager;
    /// Callbacks name a slot, because an order is too large for them to carry without allocating.
    std::vector<Pending> m_Slots;
    std::vector<std::size_t> m_FreeSlots;
};
