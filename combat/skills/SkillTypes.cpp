/*
 * Registers the names of the `AbilityType` values with the engine, pairing each listed value with
 * its text.
 */
#include "combat/skills/SkillTypes.h"

#include "combat/skills/AbilityType.h"
#include "engine/core/Describe.h"

void RegisterSkillTypes() {
    Engine::DescribeEnum<AbilityType>({{"None", AbilityType::None},
                                       {"Normal", AbilityType::Normal},
                                       {"Skill", AbilityType::Skill},
                                       {"Reborn", AbilityType::Reborn},
                                       {"Initiative", AbilityType::Initiative}});
}
