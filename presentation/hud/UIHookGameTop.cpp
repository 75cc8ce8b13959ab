/*
 * Shows the idle mode's bonus, art and red dots from what the scripts hold, and opens the idle
 * panels. OnOpen enters a new run and then calls RefreshScene, which HookRefreshSceneSignal calls
 * again while the bar is enabled. Each refresh redraws the model, schedules the signal for the
 * heroes and asks the scripts about both dots.
 */
#include "presentation/hud/UIHookGameTop.h"

#include "battle/modes/HookManager.h"
#include "battle/state/BattleSignals.h"
#include "engine/core/Describe.h"
#include "engine/ui/Text.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Listening.h"
#include "shell/script/LuaManager.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int BonusWord = 60310;
/// The longest idle time of each art piece but the last, in seconds.
constexpr double ArtLimits[] = {3600, 14'400, 86'400};
/// In game time.
constexpr float HeroesDelay = 0.02f;

/// What a script function answers; false, and logged, when it is missing or fails.
bool AskScript(std::string_view name) {
    // Set outside the guard, so that a script that throws leaves the answer at false and its red
    // dot off.
    bool answer = false;
    LoggerHelper::Guard([&] {
        if (const ScriptFunctionPtr function = InjectorFactory::Get<LuaManager>().GetFunction(name))
            answer = function->Call() == Value(true);
        else
            LoggerHelper::ErrorFormat("The scripts have no function {0}", name);
    });
    return answer;
}

} // namespace

void UIHookGameTop::Describe(TypeBuilder<UIHookGameTop>& type) {
    type.Base<UIBase>()
        .Field("bottomText", &UIHookGameTop::bottomText)
        .Field("bottomArts", &UIHookGameTop::bottomArts)
        .Field("fastRedObj", &UIHookGameTop::fastRedObj)
        .Field("caoweiRedObj", &UIHookGameTop::caoweiRedObj)
        .Method("ClickBack", &UIHookGameTop::ClickBack)
        .Method("ClickSetUp", &UIHookGameTop::ClickSetUp)
        .Method("ClickAuto", &UIHookGameTop::ClickAuto)
        .Method("ClickBox", &UIHookGameTop::ClickBox);
}

void UIHookGameTop::OnAwake() {
    UIBase::OnAwake();
    FindBossBar(GetTransform());
    MakeBossHP();
}

void UIHookGameTop::OnOpen() {
    UIBase::OnOpen();
    InjectorFactory::Get<HookManager>().EnterNewHook();
    RefreshScene();
}

void UIHookGameTop::Listen(bool listens) {
    SetListening<CreateBossHPSignal>(listens, {this, &UIHookGameTop::MakeBossHP});
    SetListening<HookRefreshSceneSignal>(listens, {this, &UIHookGameTop::RefreshScene});
}

void UIHookGameTop::RefreshScene() {
    // Guarded on its own, so that a failure in the scripts' model does not keep the heroes and the
    // red dots from their refresh.
    LoggerHelper::Guard([this] { ShowModel(); }, this);
    TimersManager::Delay(*this, HeroesDelay, [] { Post<HookCreateHeroSignal>(); }, TIME::DELTA_TIME);
    fastRedObj->SetActive(AskScript("HookManagerLua.FastTaskFinish"));
    caoweiRedObj->SetActive(AskScript("HookManagerLua.CaoweiTaskFinish"));
}

void UIHookGameTop::ShowModel() {
    const ScriptTablePtr model = InjectorFactory::Get<LuaManager>().GetLuaModelTable("HookModel");
    if (!model)
        return LoggerHelper::Error("The scripts have no table HookModel", this);
    // A number the model lacks counts as 0, which gives "+0%" and the first art piece.
    const double bonus = model->Get<std::optional<double>>("additionValue").value_or(0);
    const double seconds = model->Get<std::optional<double>>("time").value_or(0);

    // The first limit not below the time gives the index, so the limits are inclusive: 3600 gives
    // 0, 3601 gives 1, and 90000 gives 3, one past the last limit.
    const auto art = std::ranges::lower_bound(ArtLimits, seconds) - std::begin(ArtLimits);
    // Every piece is set, so the one from the last refresh goes out. The index is unsigned and art
    // is signed, hence cmp_equal.
    for (std::size_t i = 0; i < bottomArts.size(); ++i)
        bottomArts[i]->SetActive(std::cmp_equal(i, art));
    // Fifteen significant digits without trailing zeros: 20 reads "+20%" and 12.5 reads "+12.5%",
    // while a sum such as 0.1 + 0.2 still reads 0.3.
    bottomText->SetText(fmt::format("{0} <#7df82c>+{1:.15g}%</color>", LanguageManager::Get(BonusWord), bonus));
}

// Only announces the end of the run; the bar does not close itself here.
void UIHookGameTop::ClickBack() {
    Post<HookFinishSignal>();
}

void UIHookGameTop::ClickSetUp() {
    UIManager::ShowUI(ViewConst::prefab_UIHookMultiTank, UIOpenType::Stack);
}

void UIHookGameTop::ClickAuto() {
    UIManager::ShowUI(ViewConst::prefab_UIHookQuick, UIOpenType::Stack);
}

void UIHookGameTop::ClickBox() {
    UIManager::ShowUI(ViewConst::prefab_UIHook, UIOpenType::Stack);
}
