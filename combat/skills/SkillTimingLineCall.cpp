/*
 * Brings in the actors of one call row when the step triggers. The start looks up the row and
 * prepares the place, either a radius or a named part; the trigger chooses a position for each
 * listed actor and passes it to `Summons`. Where the target or the part is missing, the owner's
 * position takes its place.
 */
#include "combat/skills/SkillTimingLineCall.h"

#include "battle/entities/Entity.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "combat/skills/Summons.h"
#include "engine/core/Numbers.h"
#include "tables/Tables.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;

namespace {

/// Column `Type`; any other value calls an ally.
enum class CallType { Summon = 1, Split = 2 };
/// Column `PositionType`.
enum class Place { AroundOwner = 1, AtPartOfOwner, AroundTarget, AtPartOfTarget };

} // namespace

// The row's `Parameter` is a radius for the two ring places and the name of a part for the other
// two. The part is found now, but its position is read at the trigger, so it may move in between.
void SkillTimingLineCall::OnStartTimer() {
    m_CallData = Tables::Get<SkillCallBusinessDataList>().Get(Num());
    if (!m_CallData)
        return;
    const std::string& parameter = m_CallData->Parameter;
    switch (static_cast<Place>(m_CallData->PositionType)) {
    case Place::AroundOwner:
    case Place::AroundTarget: m_Radius = ParsePaddedNumber<int>(parameter).value_or(0); break;
    case Place::AtPartOfOwner: m_RefTrans = Owner().GetTransform().FindDescendant(parameter); break;
    case Place::AtPartOfTarget: m_RefTrans = Target() ? Target()->GetTransform().FindDescendant(parameter) : nullptr;
    }
}

void SkillTimingLineCall::OnTrigger() {
    // Without a row the step calls nobody and merely counts its time.
    if (!m_CallData)
        return;
    const Vec3 ownPosition = Owner().GetTransform().Position();
    switch (static_cast<Place>(m_CallData->PositionType)) {
    case Place::AroundOwner: return CallAround(ownPosition);
    case Place::AroundTarget: return CallAround(Target() ? Target()->GetTransform().Position() : ownPosition);
    case Place::AtPartOfOwner:
    case Place::AtPartOfTarget:
        for (const int actorId : m_CallData->Monster)
            Call(actorId, m_RefTrans ? m_RefTrans->Position() : ownPosition);
    }
}

void SkillTimingLineCall::CallAround(Vec3 centre) {
    const Quiltmap* map = GameNode::QmCreator();
    m_FreeCells.clear();
    // Without a map or an empty cell, the actors appear at the centre itself.
    if (map)
        m_FreeCells = map->GetRoundEmptyCells(centre, 0, m_Radius, Owner().CapsuleRadius(), /*containPos=*/false);
    for (const int actorId : m_CallData->Monster) {
        Vec3 position = centre;
        if (!m_FreeCells.empty()) {
            // Drawn without putting back, so no two actors share a cell. With 3 cells and 5
            // actors, the last 2 appear at the centre.
            const auto cell = m_FreeCells.begin() + Random::Range(0, static_cast<int>(m_FreeCells.size()));
            position = CommonUtility::GetNearestPostion(map->GetWorldPosition(*cell));
            m_FreeCells.erase(cell);
        }
        Call(actorId, position);
    }
}

void SkillTimingLineCall::Call(int actorId, Vec3 position) const {
    const Summons summons(actorId, position, m_CallData);
    switch (static_cast<CallType>(m_CallData->Type)) {
    case CallType::Summon: return summons.AnnounceEnemy();
    case CallType::Split: return summons.SplitEnemyOff(Owner().GetTransform().Position());
    }
    summons.CreateAlly();
}

// The free cells may stay, because `CallAround` empties them before use.
void SkillTimingLineCall::Clear() {
    m_CallData = nullptr;
    m_Radius = 0;
    m_RefTrans = nullptr;
}
