/*
 * Brings a language text before the player in one of two ways, as a dialog over the battle or as
 * writing that stands in the world. Both take only a language id. The dialog is handed the id
 * itself, while the writing looks the text up when its prefab has arrived.
 */
#include "battle/flow/BattleTips.h"

#include "battle/flow/CurrentLevel.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

void BattleTips::Show(int languageId, const Action& whenClosed) {
    BattleVisit::ShowUI(ViewConst::prefab_UIGameTipsDialog, {languageId}, whenClosed);
}

void BattleTips::WriteOnGround(int languageId) {
    // The prefab may carry a WorldText or a UI Text. The first kind found is written, and a prefab
    // with neither is left as it is.
    const auto write = [languageId](const Transform& tip) {
        if (auto* worldText = tip.GetObject().GetComponentInChildren<WorldText>())
            worldText->SetText(LanguageManager::Get(languageId));
        else if (auto* text = tip.GetObject().GetComponentInChildren<Text>())
            text->SetText(LanguageManager::Get(languageId));
    };
    // Without a start marker the text stands at the origin.
    const Vec3 start = GameNode::PlayerBronPos ? GameNode::PlayerBronPos->Position() : Vec3(0);
    SpawnFromPool({.Name = ViewConst::prefab_Guide_BeginnerTips, .Parent = CurrentLevel::Layer(), .Position = start},
                  BattleVisit::Current(), write);
}
