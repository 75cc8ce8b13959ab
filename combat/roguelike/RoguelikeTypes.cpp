#include "combat/roguelike/RoguelikeTypes.h"

#include "combat/roguelike/SkillManager.h"

void RegisterRoguelikeTypes() {
    Engine::Register<SkillManager>();
}
