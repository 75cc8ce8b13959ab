/*
 * Shows the summed health of the bosses as a stack of lines, drawing the current one. FindBossBar
 * must come first, since the other steps use its handles unchecked. ShowBosses creates the
 * BossHealth and hooks LostHP to it; each hit then derives the current line and its fill from the
 * sums and sends a fading trail after the drop. When nothing is left, Finish empties the bar and
 * drops the BossHealth, so the next ShowBosses that finds bosses starts a new sum.
 */
#include "presentation/hud/BossBar.h"

#include "battle/state/BattleManager.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "presentation/field/Elements.h"
#include "presentation/hud/BossHealth.h"
#include "presentation/hud/BossHealthView.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

#include <ranges>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float TrailSeconds = 1;
/// What a trail has faded to when it goes.
constexpr float TrailAlpha = 0.3f;

} // namespace

float InWholePercents(float share) {
    // For example, 0.376 becomes 37.6, then 38, and comes back as 0.38.
    return static_cast<float>(RoundToInt64(share * 100)) / 100;
}

BossBar::BossBar() = default;
BossBar::~BossBar() = default;

int BossBar::GetBossHpNumger(std::int64_t bossHpCount) {
    // Searching from the end finds the highest threshold that has been reached, provided the rows
    // are sorted by rising HpRange. With thresholds of 0, 1000 and 5000, a health of 3000 takes
    // the row of 1000. Health below all of them gets one line.
    for (const BossHPNumberBusinessData& row : std::views::reverse(Tables::Get<BossHPNumberBusinessDataList>().datas))
        if (row.HpRange <= bossHpCount)
            return row.HpNumber;
    return 1;
}

void BossBar::FindBossBar(Transform& panel) {
    m_BossHPObj = RequireElement<CanvasGroup>(panel, "Content/BossHpParent/BossHP");
    m_BossHealthView = RequireElement<BossHealthView>(m_BossHPObj->GetTransform(), "");
}

bool BossBar::ShowBosses() {
    // Copies that were counted but never came keep a sum above 0 for good.
    const BattleManager& battle = Battle();
    const std::pair level(battle.CurrentChapter(), battle.CurrentLevel());
    if (std::exchange(m_BossLevel, level) != level)
        m_bossHealth.reset();

    const std::vector<Entity*> bosses = BossHealth::FindBosses();
    if (bosses.empty()) {
        m_BossHPObj->SetAlpha(0);
        return false;
    }
    if (m_bossHealth)
        return true;

    m_bossHealth = std::make_unique<BossHealth>();
    m_bossHealth->Init(bosses);
    m_bossHealth->lostHPListener = {this, &BossBar::LostHP};
    m_BossHPObj->SetAlpha(1);
    // A new sum is full, so its first line is current.
    m_BossHealthView->SetData(GetBossHpNumger(static_cast<std::int64_t>(m_FullHP())), /*pageIndex=*/0, /*fill=*/1);
    return true;
}

void BossBar::NewEnemyFromTimeLine() {
    // Passes on all living bosses, old ones included; hooking one again only replaces its
    // listener.
    if (m_bossHealth)
        m_bossHealth->NewSplitEnemyCreated(BossHealth::FindBosses());
}

void BossBar::LostHP(int, std::int64_t) {
    if (!m_bossHealth)
        return;
    // Also catches a full sum of 0 before it is used as a divisor below.
    if (m_CurHP() <= 0)
        return Finish();

    BossHealthView& view = *m_BossHealthView;
    const int lines = std::max(view.totalCount, 1);
    const float lineHP = m_FullHP() / static_cast<float>(lines);
    // With 1000 health on 4 lines, a line holds 250. At 600 left, 400 are lost, so the page is 1
    // and 150 of that line are gone: its fill is (250 - 150) / 250 = 0.4, while the slider shows
    // 0.6.
    const float lost = m_FullHP() - m_CurHP();
    // In single precision the last few points of a large sum can read as all of it lost.
    const int page = std::min(static_cast<int>(lost / lineHP), lines - 1);
    view.SetSliderValue(InWholePercents(m_CurHP() / m_FullHP()), page);
    const float fill = InWholePercents((lineHP - (lost - lineHP * static_cast<float>(page))) / lineHP);

    Image& trail = *view.whiteImg;
    // The trail starts from the fill before this hit, so the current line must get its new fill
    // only after this.
    trail.SetFillAmount(view.curImg->FillAmount());
    m_LatestTrail = Tween::Sequence()
                        .Append(Tween::Fill(trail, fill, TrailSeconds))
                        .Join(Tween::Fade(trail, TrailAlpha, TrailSeconds))
                        .SetUnscaled()
                        .OnComplete({&trail, [&trail] { trail.GetObject().SetActive(false); }});
    view.curImg->SetFillAmount(fill);
}

void BossBar::Finish() {
    // Stopped first, or a running trail would go on writing the fill that is set to 0 next.
    m_LatestTrail.Kill();
    m_Boss_Process_W()->SetFillAmount(0);
    m_Boss_Process()->SetFillAmount(0);
    m_BossHPObj->SetAlpha(0);
    // This can run inside a call from the very BossHealth that is destroyed here. That works
    // because BossHealth::LostHP calls a copy of its listener and uses none of its members
    // afterwards.
    m_bossHealth.reset();
}

float BossBar::m_FullHP() const {
    return m_bossHealth ? m_bossHealth->FullHP() : 0;
}

float BossBar::m_CurHP() const {
    return m_bossHealth ? m_bossHealth->CurHP() : 0;
}

Image* BossBar::m_Boss_Process_W() const {
    return m_BossHealthView->whiteImg.Get();
}

Image* BossBar::m_Boss_Process() const {
    return m_BossHealthView->curImg.Get();
}
