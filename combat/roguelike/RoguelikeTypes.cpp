/*
 * Registers the skill manager and the learning signal with the engine.
 */
#include "combat/roguelike/RoguelikeTypes.h"

#include "combat/roguelike/SkillManager.h"
#include "combat/roguelike/SkillSignals.h"

void RegisterRoguelikeTypes() {
    Engine::Register<SkillManager, LearnSkillSignal>();
}
