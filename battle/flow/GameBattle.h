#pragma once

#include "battle/state/RunMessages.h"
#include "engine/core/Object.h"
#include "shell/game/IGameBattle.h"

/// The battle as the shell sees it: a singleton of the injector.
class GameBattle : public Engine::Object, public IGameBattle {
public:
    void SetDesignResolutionSize() override;
    void EnterTutorial() override;
    bool IsGaming() const override;
    /// Keeps the record as the run, and enters the stage's mode, whatever the player is doing. One whose stage has no
    /// row is only logged, and the run in progress goes on; so it does after a second one of the stage that is being
    /// fought, which comes when the player has asked twice.
    void OnStageRecord(const Protocol::StageRecord& record) override;
    void AttachBuffToMainHero(int buffId) override { BuffMainHero(buffId); }
    std::optional<int> SkillRollAdNum() const override;

    /// With itself as the caster; nothing when there is no main hero.
    static void BuffMainHero(int buffId);
};
