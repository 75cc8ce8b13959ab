/*
 * Lists the presentation classes for Engine::Register, grouped by area: HUD, dialogs, widgets,
 * loading. The function holds nothing but these lists; what a class offers is told by the class
 * itself. The dialogs, for example, each have a Describe that names their base, the fields a
 * template sets and the methods it can bind.
 */
#include "presentation/PanelTypes.h"

#include "presentation/dialogs/AttributesDialog.h"
#include "presentation/dialogs/EndDialogs.h"
#include "presentation/dialogs/PauseSkillItem.h"
#include "presentation/dialogs/UIGamePauseDialog.h"
#include "presentation/dialogs/UIJoyStickSettingDialog.h"
#include "presentation/dialogs/UIRebornPlayerDialog.h"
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
#include "presentation/loading/LoadingLanguageManager.h"
#include "presentation/loading/UILoading.h"
#include "presentation/loading/UILoadingDialog.h"
#include "presentation/widgets/DebugConsole.h"
#include "presentation/widgets/DeveloperKeys.h"
#include "presentation/widgets/DragDrop.h"
#include "presentation/widgets/DraggedTanks.h"
#include "presentation/widgets/MaterialSelectTextureUtil.h"
#include "presentation/widgets/PageView.h"
#include "presentation/widgets/PressWidgets.h"
#include "presentation/widgets/RecyclingLists.h"
#include "presentation/widgets/SimpleTips.h"
#include "presentation/widgets/UICommonTipsDialog.h"
#include "presentation/widgets/UIEscManager.h"
#include "presentation/widgets/UIRotate.h"

using Engine::Register;

void RegisterPanelTypes() {
    Register<UIGameTop, UITalentTop, UIHookGameTop, BossHealthView, BloodBarItemTag>();
    Register<UIInGameGuide, UIInGameUpShootGuide, UIGuideJoyStick>();
    Register<UIGameSkill, UISkillItem, UIBattleButtom, UIGetItemTips, UIGetItemTipItem>();

    // PauseSkillItem and AttributeItemBase are rows, not dialogs: UIGamePauseDialog and
    // AttributesDialog spawn them from a template and fetch them with GetComponent. PausingDialog
    // is not in the list, though the dialogs name it as their base in Describe.
    Register<UIGamePauseDialog, PauseSkillItem, UIJoyStickSettingDialog, AttributesDialog, AttributeItemBase>();
    // ScriptBattleReport is plain data rather than a view. Its Describe gives it the name
    // BattleReportResult, under which scripts call Parse.
    Register<UIRebornPlayerDialog, PlayRebornTextSound, EnsureReturnHome, UIGameResultDialog, ScriptBattleReport>();
    Register<UIGameDefeatedDialog, ContinueGameDialog>();

    Register<WidgetEvent, UIAnyClickCloseView, UIClickOutSideButton, SelfChooseItemPressButton>();
    Register<UISimpleClickView, UISimpleTipView, UISimpleTipViewNoDestroy, UIRotate>();
    Register<TankUIDragButton, ArenaDragTank, ArenaTankItem, MaterialSelectTextureUtil>();
    Register<InGamePageTesty, TestNoviceGuide, DebugConsole, UICommonTipsDialog, UIEscManager>();
    Register<PageView, RecyclingList, UIVertical, UIHorizontal>();
    Register<DragDropManager, DragDropMember, PanelSettings, ObjectSettings, ObjectEvents, AIManager>();

    Register<UILoading, UILoadingDialog, LoadingLanguageInfo, LoadingLanguageData>();
}
