#pragma once

#include "battle/world/Vec2Int.h"
#include "combat/skills/SkillTimingLine.h"

#include <vector>

namespace Engine {
class Transform;
}
struct SkillCallBusinessData;

/// Summons the enemies or allies of row `Num` of table `SkillCall`.
class SkillTimingLineCall final : public SkillTimingLine {
public:
    void Clear() override;

private:
    void OnStartTimer() override;
    void OnTrigger() override;
    void CallAround(Engine::Vec3 centre);
    void Call(int actorId, Engine::Vec3 position) const;

    const SkillCallBusinessData* m_CallData = nullptr;
    /// The ring's radius, in cells.
    int m_Radius = 0;
    /// Where they appear when there is no ring.
    Engine::LifeHandle<Engine::Transform> m_RefTrans;
    /// The ring's cells that nobody has taken yet.
    std::vector<Vec2Int> m_FreeCells;
};
