/*
 * Caches its time label and registers for the round-time event when it wakes, and takes the same
 * pair of object and method off the event again when it is disabled.
 */
#include "presentation/hud/UIBattleButtom.h"

#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "presentation/field/Elements.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr char StartRoundTime[] = "StartRoundTime";

} // namespace

void UIBattleButtom::OnAwake() {
    UIBase::OnAwake();
    m_TimeText = ComponentOf<Text>(GetTransform().FindDescendant("Time_tx"));
    Events().AddListener(StartRoundTime, Action{this, &UIBattleButtom::OnStartRoundTime});
}

void UIBattleButtom::OnDisable() {
    Events().RemoveListener(StartRoundTime, Action{this, &UIBattleButtom::OnStartRoundTime});
}
