/*
 * Runs the boss stage's top bar, mostly in answer to signals that it hears only while enabled.
 * MakeBossHP picks the first boss and its threshold rows; from then on each accepted hit goes
 * through LostHP, which adds to the total in BattleManager and starts a fill tween. When the tween
 * completes, MakeReward compares that total with the rows, raises the boss's attack rate and
 * launches a box for each new group. NextGroup steers the bar and CurRewardIndex the rewards, and
 * the two advance separately. The countdown is handed on to m_CountDown.
 */
#include "presentation/hud/UITalentTop.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/animation/Animator.h"
#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/window/Screen.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ProgressLog.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"
#include "presentation/field/Listening.h"
#include "presentation/hud/BossBar.h"
#include "presentation/hud/BossHealth.h"
#include "presentation/hud/BossHealthView.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float FillSeconds = 0.9f;
constexpr float FlightSeconds = 1;
/// A flying box grows from the one to the other.
constexpr float BoxStartScale = 0.1f, BoxEndScale = 0.8f;

} // namespace

void UITalentTop::Describe(TypeBuilder<UITalentTop>& type) {
    type.Base<UIBase>().Field("FlyBox", &UITalentTop::FlyBox).Method("ClickPause", &UITalentTop::ClickPause);
}

UITalentTop::UITalentTop() = default;
// Defined here, where BossHealth is a complete type: the unique_ptr member can't delete a type
// that is only declared, as it is in the header.
UITalentTop::~UITalentTop() = default;

void UITalentTop::OnAwake() {
    UIBase::OnAwake();
    pauseGo = &RequireElement(GetTransform(), "Content/But-Pause")->GetObject();
    Transform& holder = *RequireElement(GetTransform(), "Content/BossStageHpParent");
    m_BossHPObj = RequireElement<CanvasGroup>(holder, "BossHP");
    m_BossHealthView = RequireElement<BossHealthView>(holder, "BossHP");
    m_BoxCount = RequireElement<Text>(holder, "Box/box_count");
    boxAnimator = RequireElement<Animator>(holder, "Box/BoxImage");
    m_CountDown.Find(GetTransform());
}

void UITalentTop::OnEnable() {
    LoggerHelper::Log("创建天赋本top"); // "the talent stage's top bar is made"
    ForgetDamage();
    m_BoxCount->SetText("x0");
    Listen(true);
}

void UITalentTop::OnDisable() {
    LoggerHelper::Log("关闭天赋本top"); // "... is closed"
    ForgetDamage();
    Listen(false);
    StopTimeDown();
}

// The total lives in BattleManager and so outlasts this bar; clearing it on both enabling and
// disabling keeps one run's damage out of the next.
void UITalentTop::ForgetDamage() {
    CurRewardIndex = -1;
    Battle().CurBossStageAttackHP = 0;
}

// One list serves both directions, so a signal added here is also taken back in OnDisable.
void UITalentTop::Listen(bool listens) {
    SetListening<CreateBossStageHPSignal>(listens, {this, &UITalentTop::MakeBossHP});
    SetListening<GamePauseClickSignal>(listens, {&m_CountDown, &CountDown::OnGamePause});
    SetListening<TrialStartTimerSignal>(listens, {this, &UITalentTop::StartTopTimer});
    SetListening<TrialStopTimeSignal>(listens, {this, &UITalentTop::StopTimeDown});
    SetListening<CopyShowTimeSignal>(listens, {this, &UITalentTop::ShowCopyTimeTop});
}

void UITalentTop::MakeBossHP() {
    ProgressLog::Write("Boss 天赋本 初始化血条"); // "boss talent stage: initialising the bar"
    // 1 is the neutral ratio: MakeReward divides the attack rate by the current ratio before it
    // applies a row's own.
    Battle().CurBossStageAttackRatio = 1;
    const std::vector<Entity*> bosses = BossHealth::FindBosses();
    InjectorFactory::Get<GameDropItemManager>().IsBossLevel = !bosses.empty();
    if (bosses.empty())
        m_BossHPObj->SetAlpha(0);
    else
        ShowDamageBar(bosses);
    ProgressLog::Write("Boss 天赋本 初始化血条 完毕"); // "... done"
}

void UITalentTop::ShowDamageBar(const std::vector<Entity*>& bosses) {
    BossEntity = bosses.front();
    // Kept apart from the entity, so that a box can still start from the right place when the boss
    // is gone.
    m_BossPosition = BossEntity->GetTransform().Position();
    curBossStageDatas =
        Tables::Get<MonsterBusinessDataList>().GetBossStageData(Battle().CurrentChapter(), BossEntity->ActorData->ID);
    if (!m_bossHealth) {
        m_bossHealth = std::make_unique<BossHealth>();
        m_bossHealth->Init(bosses);
        m_bossHealth->lostHPListener = {this, &UITalentTop::LostHP};
        m_BossHPObj->SetAlpha(1);
        ProgressLog::Write("Boss 天赋本 设置化血条"); // "boss talent stage: setting up the bar"
    }

    NextGroup = 0;
    m_BossHealthView->SetData(static_cast<int>(curBossStageDatas.size()), /*pageIndex=*/0, /*fill=*/0);
    m_BossHealthView->bloodBarCountTxt->GetObject().SetActive(false);
    m_BossHealthView->bottomSliderImg->GetObject().SetActive(false);
    ProgressLog::Write("Boss 天赋本 设置化血条 完毕"); // "... done"
}

void UITalentTop::LostHP(int, std::int64_t lostHp) {
    if (!m_bossHealth || isFilling)
        return;
    // The compound assignment yields the new total, so the fill below already includes this hit.
    const std::int64_t damage = Battle().CurBossStageAttackHP += lostHp;
    isFilling = true;
    if (BossEntity)
        m_BossPosition = BossEntity->GetTransform().Position();
    // The first hit moves both counters to their starting points: no group rewarded yet, and group
    // 1 as the one to fill.
    if (NextGroup == 0) {
        CurRewardIndex = 0;
        NextGroup = 1;
    }

    // Past the last group the line that was filled last stays, and stays full.
    float fill = 1;
    const BossStageData* next = FindGroup(NextGroup);
    if (next) {
        const BossStageData* last = NextGroup > 1 ? FindGroup(NextGroup - 1) : nullptr;
        const int passed = last ? last->BossHp : 0;
        // The bar shows progress within the group alone. With thresholds of 1000 and 3000, a total
        // of 1500 gives (1500 - 1000) / (3000 - 1000) = 0.25 in group 2. Equal thresholds would
        // divide by zero, so the fill stays 1.
        if (next->BossHp != passed)
            fill = static_cast<float>(damage - passed) / static_cast<float>(next->BossHp - passed);
        m_BossHealthView->SetBossValue(fill, NextGroup);
    }
    m_Boss_Process()->GetTransform().SetAsLastSibling();

    // Whether the group is done is settled at the hit and carried to the end of the tween, where
    // the bool adds 0 or 1. One fill thus moves the bar on by at most one group, even if the
    // damage passed several; MakeReward still pays for them all.
    const auto whenFilled = [this, isGroupDone = next && fill >= 1] {
        NextGroup += isGroupDone;
        MakeReward();
        isFilling = false;
    };
    Tween::Fill(*m_Boss_Process(), InWholePercents(fill), FillSeconds).SetUnscaled().OnComplete({this, whenFilled});
}

const BossStageData* UITalentTop::FindGroup(int group) const {
    const auto row = std::ranges::find(curBossStageDatas, group, &BossStageData::Group);
    return row != curBossStageDatas.end() ? *row : nullptr;
}

void UITalentTop::MakeReward() {
    BattleManager& battle = Battle();
    // The comparison is strict: a total of exactly 1000 doesn't yet pass a row of 1000.
    const auto isPassed = [&](const BossStageData* row) { return row->BossHp < battle.CurBossStageAttackHP; };
    // Compares a group number with a count of rows, which relies on groups numbered 1, 2, 3 and so
    // on. With two rows passed and CurRewardIndex at 2, nothing is due.
    if (CurRewardIndex >= std::ranges::count_if(curBossStageDatas, isPassed))
        return;
    // The index rises during the walk, so the rows must come in ascending group order for each to
    // be rewarded. A second row of the same group is skipped.
    for (const BossStageData* row : curBossStageDatas) {
        if (!isPassed(row) || row->Group <= CurRewardIndex)
            continue;
        CurRewardIndex = row->Group;
        if (Entity* boss = BossEntity.Get()) {
            float& rate = boss->AttributeData.ExtraAtkRate;
            // Takes out the old ratio before putting in the new one, so that ratios replace each
            // other instead of piling up. A rate of 2 becomes 3 at ratio 1.5, then 3 / 1.5 * 2 = 4
            // at ratio 2. A current ratio of 0 can't be divided out and leaves the rate alone.
            if (battle.CurBossStageAttackRatio != 0)
                rate = rate / battle.CurBossStageAttackRatio * row->AtkRatio;
            m_BossPosition = boss->GetTransform().Position();
        }
        battle.CurBossStageAttackRatio = row->AtkRatio;
        FlyOneBox();
    }
}

void UITalentTop::FlyOneBox() {
    auto* box = PoolMgr()->SpawnT<RectTransform>(ViewConst::prefab_Box_BossStage, FlyBox.Get(), {}, FromEuler(Vec3(0)),
                                                 FlyBox->Parent());
    if (const Camera* camera = GameNode::MainCamera()) {
        const Vec2 middle(Screen::Width() / 2, Screen::Height() / 2);
        // Measured from the centre of the screen: at 1920 by 1080 a boss at (1200, 700) gives
        // (240, 160), which is then converted for the UI. Without a main camera the box starts
        // where it was spawned.
        const Vec2 fromMiddle = Vec2(camera->WorldToScreenPoint(m_BossPosition)) - middle;
        box->SetAnchoredPosition(GameLogic::ConvertScreenResolution(fromMiddle.x, fromMiddle.y));
    }
    box->SetLocalScale(Vec3(BoxStartScale));
    Tween::Scale(*box, Vec3(BoxEndScale), FlightSeconds).SetUnscaled();
    Tween::Move(*box, m_BoxCount->GetTransform().Position(), FlightSeconds)
        .SetEase(Ease::OutSine)
        .SetUnscaled()
        .OnComplete({this, [this, box] { OnBoxArrived(*box); }});
}

// The text takes the index as it stands on landing, not at launch: if groups 1 and 2 were passed
// together, both boxes write "x2".
void UITalentTop::OnBoxArrived(Transform& box) {
    box.GetObject().SetActive(false);
    boxAnimator->SetTrigger("get");
    m_BoxCount->SetText(fmt::format("x{0}", CurRewardIndex));
}

Image* UITalentTop::m_Boss_Process() const {
    return m_BossHealthView->curImg.Get();
}

// Hides the pause button until StartTopTimer shows it again. If the stage has no row, it logs that
// and changes neither the button nor the countdown.
void UITalentTop::ShowCopyTimeTop(const Action& timeRanOutCallBack, bool) {
    const StageData* stage = Battle().GetCurrentConfigData();
    if (!stage)
        return Tables::LogMissingRow("Stage", Battle().CurrentChapter());
    pauseGo->SetActive(false);
    m_CountDown.Prepare(stage->StageCountdown, timeRanOutCallBack);
}

void UITalentTop::StartTopTimer() {
    pauseGo->SetActive(true);
    m_CountDown.Start();
}

void UITalentTop::ClickPause() {
    UIManager::ShowUI(ViewConst::prefab_UIGamePauseDialog, UIOpenType::Replace);
}
