/*
 * Pauses the battle from OnEnable to OnDisable, which must run as a pair.
 */
#include "presentation/dialogs/PausingDialog.h"

#include "battle/world/GameLogic.h"
#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/sound/SoundSignals.h"
#include "framework/util/ViewConst.h"

using namespace LumoFramework;

void PausingDialog::Describe(Engine::TypeBuilder<PausingDialog>& type) {
    type.Base<UIBase>();
}

// An override that skips this leaves OnDisable to release a pause that was not taken.
void PausingDialog::OnEnable() {
    GameLogic::SetPause(true);
}

void PausingDialog::OnDisable() {
    GameLogic::SetPause(false);
}

void PausingDialog::PlayClick() {
    Post<PlaySFXSignal>(ViewConst::ogg_sfx_ButtonClick);
}
