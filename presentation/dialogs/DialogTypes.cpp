/*
 * Registers the dialogs, the rows that two of them spawn, and the battle report that scripts
 * parse, by handing them to Engine::Register.
 */
#include "presentation/dialogs/DialogTypes.h"

#include "engine/core/Describe.h"
#include "presentation/dialogs/AttributesDialog.h"
#include "presentation/dialogs/EndDialogs.h"
#include "presentation/dialogs/PauseSkillItem.h"
#include "presentation/dialogs/UIGamePauseDialog.h"
#include "presentation/dialogs/UIJoyStickSettingDialog.h"
#include "presentation/dialogs/UIRebornPlayerDialog.h"

void RegisterDialogTypes() {
    Engine::Register<UIGamePauseDialog, PauseSkillItem, UIJoyStickSettingDialog, AttributesDialog, AttributeItemBase>();
    // ScriptBattleReport goes by the name BattleReportResult, set in its Describe.
    Engine::Register<UIRebornPlayerDialog, PlayRebornTextSound, EnsureReturnHome, UIGameResultDialog,
                     ScriptBattleReport>();
    Engine::Register<UIGameDefeatedDialog, ContinueGameDialog>();
}
