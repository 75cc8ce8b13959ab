#include "presentation/widgets/UIEscManager.h"

#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "engine/core/Describe.h"
#include "engine/window/Input.h"
#include "framework/commands/CommandChannel.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

void UIEscManager::Describe(TypeBuilder<UIEscManager>& type) {
    type.Base<Component>().StaticProperty("IsKillEsc", [] { return IsKillEsc; }, [](bool kills) { IsKillEsc = kills; });
}

void UIEscManager::OnFrame(float) {
    if (IsKillEsc || !Input::WasPressed(Key::Escape))
        return;
    // Under the cover a battle comes or goes: the home screen may still be open while the top panel is the battle's
    // bar, and a dialog would open over whichever screen comes next.
    if (const Transform* cover = GameNode::GetUILoadingDialog(); cover && cover->GetObject().ActiveSelf())
        return;
    if (UIManager::GetUI(ViewConst::prefab_UIHome)) {
        if (!UIManager::GetUI(ViewConst::prefab_UIGuide))
            UIManager::CloseTopUI(/*inGame=*/false);
        return;
    }
    const BattleManager* battle = InjectorFactory::Find<BattleManager>();
    if (!battle || !GameNode::HeroRoot() /* still starting up */ || battle->CurrentChapter() == StageIds::Tutorial)
        return;
    if (UIManager::GetUI(ViewConst::prefab_UIHookGameTop))
        Post<HookFinishSignal>();
    else
        UIManager::CloseTopUI(/*inGame=*/true);
}
