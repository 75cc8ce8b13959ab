/*
 * Replays gained levels one at a time through a chain of callbacks: a slide to full, the new level
 * with an empty bar, a delay, the pick dialog, and on its closing the next slide. Each `Climb`
 * reads the battle's present level and experience, so gains made meanwhile are caught up.
 * `m_IsClimbing` keeps a second chain from starting beside the first, and `ClearExpAnim` cuts the
 * chain.
 */
#include "presentation/hud/ExperienceBar.h"

#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/PathFindingManager.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/Elements.h"
#include "presentation/hud/ExperienceShown.h"
#include "tables/Tables.h"
#include "tables/lookups/MetaLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int MaxLevelRow = 210;
constexpr int SlideSecondsRow = 217;
/// Real seconds for the heroes' level-up effect, before the pick covers it.
constexpr float PickDelay = 0.8f;

/// A level that needs nothing counts as full.
float ShareOfLevel(int level, int experience) {
    // 10 experience of 40 needed gives 0.25.
    const int need = Tables::Get<StageLevelUpDataList>().GetNeedExp(level);
    return need > 0 ? static_cast<float>(experience) / static_cast<float>(need) : 1;
}

} // namespace

void ExperienceBar::InitPlayerExp(Transform& block) {
    m_ExpLevelText = RequireElement<Text>(block, "Image/Text (TMP)");
    m_ExpSlider = RequireElement<Slider>(block, "Slider");
    m_ExpAnimTime = Tables::GlobalFloat(SlideSecondsRow);

    const GlobalBusinessData* row = Tables::FindGlobal(MaxLevelRow);
    // Without the row the limit is 0, and the bar shows level 0 as full.
    const int maxLevel = row ? row->ValueInt : 0;
    const BattleManager& battle = Battle();
    m_LastExpLevel = battle.ExpLevel();
    if (battle.ExpLevel() < maxLevel)
        Show(battle.ExpLevel(), ShareOfLevel(battle.ExpLevel(), battle.CurExperience()));
    else
        Show(maxLevel, 1);
}

void ExperienceBar::UpdatePlayerExp(int lastLevel, int lastExp) {
    if (m_IsClimbing)
        return;
    m_LastExpLevel = lastLevel;
    Climb(ShareOfLevel(lastLevel, lastExp));
}

void ExperienceBar::Climb(float from) {
    const BattleManager& battle = Battle();
    // With the bar at 3 and the battle at 5, two rounds go to a full bar; then the flag falls and
    // the partial slide follows.
    m_IsClimbing = m_LastExpLevel < battle.ExpLevel();
    if (m_IsClimbing) {
        m_ExpTweener1 = Slide(from, 1).OnComplete(InThisLife(*this, [this] { OnLevelFilled(); }));
        return;
    }
    const float to = ShareOfLevel(m_LastExpLevel, battle.CurExperience());
    // This callback uses only static state and its own copy of `to`, so it isn't tied to this
    // object's life.
    m_ExpTweener2 = Slide(from, to).OnComplete([to] { ExperienceShown::expValue = to; });
}

void ExperienceBar::OfferOwedPicks() {
    if (m_IsClimbing || Battle().SkillPicksOwed() == 0)
        return;
    // Set for the waiting time too, so that neither a gain nor a second offer starts another
    // sequence before the pick.
    m_IsClimbing = true;
    TimersManager::Delay(PickDelay, {this, &ExperienceBar::ShowRandomSkillDialog});
}

void ExperienceBar::ClearExpAnim() {
    m_ExpTweener1.Kill();
    m_ExpTweener2.Kill();
    TimersManager::ClearTimer({this, &ExperienceBar::ShowRandomSkillDialog});
    // If the flag stayed on, `UpdatePlayerExp` would ignore every later gain.
    m_IsClimbing = false;
    BeginNewLife(); // cuts off what still waits for a slide or a pick
}

Tween ExperienceBar::Slide(float from, float to) {
    return Tween::Float(from, to, m_ExpAnimTime, {m_ExpSlider.Get(), &Slider::SetValue});
}

void ExperienceBar::OnLevelFilled() {
    Show(++m_LastExpLevel, 0);
    Post<PlayerUpdataEcceftSignal>();
    TimersManager::Delay(PickDelay, {this, &ExperienceBar::ShowRandomSkillDialog});
}

void ExperienceBar::ShowRandomSkillDialog() {
    // The battle can end during the delay. The pick then stays owed, since only `OnPickClosed`
    // lowers the number.
    if (Battle().BattleFinish() || Battle().IsBattleOver())
        return ClearExpAnim();
    if (Battle().IsReviveOnOffer()) { // without a tank no skill qualifies, and the pick would be lost
        TimersManager::Delay(PickDelay, {this, &ExperienceBar::ShowRandomSkillDialog});
        return;
    }
    constexpr std::string_view Pick = ViewConst::prefab_UIInGameRandomSkillDialog;
    if (UIManager::GetUI(Pick) || UIManager::IsOpening(Pick)) { // somebody else's pick goes first
        // The retry runs this method from its top, so the checks for the battle's end and the
        // revive are made again.
        const auto retry = BattleVisit::Bind(InThisLife(*this, [this] { ShowRandomSkillDialog(); }));
        if (UIBase* open = UIManager::GetUI(Pick))
            return open->AddCloseCallback(retry);
        return UIManager::ShowUIUntilClosed(Pick, UIOpenType::Stack, retry);
    }

    GameLogic::SetPause(true);
    const auto resume = [] { GameLogic::SetPause(false); };
    // Only the continuation is tied to this object's life; `resume` is not, so ending the pause
    // doesn't depend on the bar.
    const auto goOn = InThisLife(*this, [this] { OnPickClosed(); });
    const auto whenPicked = [=] {
        // The scan needs the pause to be over, and `goOn` comes last because it may arrange the
        // next pick.
        resume();
        InjectorFactory::Get<PathFindingManager>().ScanAfterPause();
        goOn();
    };
    BattleVisit::ShowUI(Pick, {}, whenPicked, /*whenLeft=*/resume);
}

void ExperienceBar::OnPickClosed() {
    BattleManager& battle = Battle();
    battle.SetSkillPicksOwed(std::max(0, battle.SkillPicksOwed() - 1));
    // `Climb` sets the flag anew, so it must run before the owed picks, which wait while levels
    // are still to be climbed. The slider stands at 0 after a filled level, and wherever it was
    // after an owed pick.
    Climb(m_ExpSlider->GetValue());
    OfferOwedPicks();
}

void ExperienceBar::Show(int level, float value) {
    ExperienceShown::expLevel = std::to_string(level);
    m_ExpLevelText->SetText(ExperienceShown::expLevel);
    m_ExpSlider->SetValue(value);
    // Read back from the slider, so that the record holds what it really shows.
    ExperienceShown::expValue = m_ExpSlider->GetValue();
}
