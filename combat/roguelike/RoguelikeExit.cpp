/*
 * Passes an exit's event on to its skill, and refuses while that skill has no firing to undo.
 */
#include "combat/roguelike/RoguelikeExit.h"

#include "combat/roguelike/RoguelikeSkill.h"

bool RoguelikeExit::Exit() {
    if (!m_Skill || !m_Skill->Triggered)
        return false;
    m_Skill->Exit(m_FromBuff);
    return true;
}

void RoguelikeExit::CountEvent() {
    // A refused event keeps its count: with a parameter of 3, events past the third ask again
    // until one acts.
    if (++m_Index >= m_Param && Exit())
        m_Index = 0;
}
