#pragma once

#include "battle/flow/BattleCommand.h"

/// Starts the uncovered level: the guides of the first chapters, the level's statistics and its count-down.
class BattleStartCommond : public BattleCommand {
public:
    void Execute() override;

private:
    void GuideTutorial();
    void ShowFirstTimeTip();
    void StartUpShoot();
    void StartSpecialLevel();
    static void OnSpecialTimeOut();
    void Finish();
};

/// The last step into a level. It holds the game while a talent chapter is introduced and a skill is chosen, and
/// announces the boss.
class EnterGameOptionCommond : public BattleCommand {
public:
    void Execute() override;

private:
    void IntroduceTalentChapter();
    void SelectSkill();
    void Finish();
    void ShowBossCloseUp();
};
