#pragma once

#include "engine/tween/Tween.h"

namespace Engine {
class CanvasGroup;
class Image;
} // namespace Engine
class BossHealth;
class BossHealthView;

/// What the battle's and the idle mode's top bars share: the bosses' health, shown as lines that run down with a white
/// trail behind each hit.
class BossBar {
public:
    /// How many lines a bar of that much health has.
    static int GetBossHpNumger(std::int64_t bossHpCount);

    /// Shows a hit that the `BossHealth` has counted; at 0 the bar goes.
    void LostHP(int tankId, std::int64_t lostHp);
    /// Has the bosses that came later report to the bar too.
    void NewEnemyFromTimeLine();

    /// 0 while there is no bar.
    float m_FullHP() const;
    float m_CurHP() const;
    /// The trail of the latest hit, and the current line.
    Engine::Image* m_Boss_Process_W() const;
    Engine::Image* m_Boss_Process() const;

protected:
    BossBar();
    ~BossBar();

    void FindBossBar(Engine::Transform& panel);
    /// Shows the bar of the living bosses, unless it is shown. Without any it hides it, and answers false.
    bool ShowBosses();

private:
    void Finish();

    Engine::Handle<Engine::CanvasGroup> m_BossHPObj;
    Engine::Handle<BossHealthView> m_BossHealthView;
    std::unique_ptr<BossHealth> m_bossHealth;
    /// The chapter and level that `m_bossHealth` belongs to.
    std::pair<int, int> m_BossLevel;
    Engine::Tween m_LatestTrail;
};

/// A share in whole percents, halves to even: how the boss bars draw their fills.
float InWholePercents(float share);
