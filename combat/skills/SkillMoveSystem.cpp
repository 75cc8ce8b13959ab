/*
 * Holds a single move in place and reuses it: a trigger fills it from a table row, `Update`
 * advances it, and a completed move is cleared. Its `Data` pointer tells whether a move is
 * current.
 */
#include "combat/skills/SkillMoveSystem.h"

#include "engine/scene/Transform.h"
#include "framework/util/LoggerHelper.h"
#include "tables/Tables.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;
using namespace LumoFramework;

SkillMoveSystem::SkillMoveSystem(Transform& owner, SkillMoveOwnerType ownerType)
    : m_Owner(&owner), m_OwnerType(ownerType) {}

void SkillMoveSystem::TriggerSkillMove(int id, Transform* passer, float targetDis, float amend) {
    const SkillMoveBusinessData* row = Tables::Get<SkillMoveBusinessDataList>().Get(id);
    if (!row) {
        LoggerHelper::Error("技能移动表缺少对应的id："); // the skill-move table lacks this id
        return;
    }
    // The greater weight loses here: while a move of weight 2 runs, a row of 3 is refused, and one
    // of 2 or 1 takes over from the start.
    if (amend == Immune || !m_Owner || (m_CurSkillMove.Data && row->Weight > m_CurSkillMove.Data->Weight))
        return;
    m_CurSkillMove.InitData(*m_Owner, m_OwnerType, passer, *row, targetDis, amend);
}

void SkillMoveSystem::Update() {
    if (!m_CurSkillMove.Data)
        return;
    m_CurSkillMove.Update();
    // Cleared in the step that completes it, so the next trigger meets no weight to compare with.
    if (m_CurSkillMove.Completed)
        m_CurSkillMove.Clear();
}

bool SkillMoveSystem::IsCurrent(int id) const {
    return m_CurSkillMove.Data && m_CurSkillMove.Data->ID == id;
}

void SkillMoveSystem::UpdateMoveDirection(int id, Vec3 direction) {
    if (IsCurrent(id))
        m_CurSkillMove.UpdateMoveDirection(direction);
}

void SkillMoveSystem::StopSkillMove(int id) {
    if (IsCurrent(id))
        m_CurSkillMove.Stop();
}

void SkillMoveSystem::Release() {
    m_CurSkillMove.Clear();
    // Without an owner `TriggerSkillMove` returns before it starts anything.
    m_Owner = nullptr;
}
