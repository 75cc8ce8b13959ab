#include "battle/flow/BattleTips.h"

#include "battle/flow/CurrentLevel.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

void BattleTips::Show(int languageId, const Action& whenClosed) {
    BattleVisit::ShowUI(ViewConst::prefab_UIGameTipsDialog, {languageId}, whenClosed);
}

void BattleTips::WriteOnGround(int languageId) {
    const auto write = [languageId](Transform* tip) {
        if (!tip)
            return;
        if (auto* worldText = tip->GetObject().GetComponentInChildren<WorldText>())
            worldText->SetText(LanguageManager::Get(languageId));
        else if (auto* text = tip->GetObject().GetComponentInChildren<Text>())
            text->SetText(LanguageManager::Get(languageId));
    };
    const Vec3 start = GameNode::PlayerBronPos ? GameNode::PlayerBronPos->Position() : Vec3(0);
    Post<SpawnFromPoolSignal>(ViewConst::prefab_Guide_BeginnerTips, CurrentLevel::Layer(), start, Quat(),
                              BattleVisit::Spawned(write));
}
