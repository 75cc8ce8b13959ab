/*
 * Hands the HUD's classes to the engine's type registry in three groups: the top bars with the
 * boss bar, the guides, and the skill, bottom and item-tip views. A new class needs its header and
 * an entry here.
 */
#include "presentation/hud/HudTypes.h"

#include "presentation/hud/BossHealthView.h"
#include "presentation/hud/Guides.h"
#include "presentation/hud/UIBattleButtom.h"
#include "presentation/hud/UIGameSkill.h"
#include "presentation/hud/UIGameTop.h"
#include "presentation/hud/UIGetItemTipItem.h"
#include "presentation/hud/UIGetItemTips.h"
#include "presentation/hud/UIHookGameTop.h"
#include "presentation/hud/UISkillItem.h"
#include "presentation/hud/UITalentTop.h"

void RegisterHudTypes() {
    Engine::Register<UIGameTop, UITalentTop, UIHookGameTop, BossHealthView, BloodBarItemTag>();
    Engine::Register<UIInGameGuide, UIInGameUpShootGuide, UIGuideJoyStick>();
    Engine::Register<UIGameSkill, UISkillItem, UIBattleButtom, UIGetItemTips, UIGetItemTipItem>();
}
