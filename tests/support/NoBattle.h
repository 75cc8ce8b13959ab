#pragma once

#include "shell/game/IGameBattle.h"

/// A battle that does nothing, for the shell's tests to override what they watch.
struct NoBattle : IGameBattle {
    void SetDesignResolutionSize() override {}
    void EnterTutorial() override {}
    bool IsGaming() const override { return false; }
    void OnStageRecord(const com::orvanta::online::message::proto::StageRecord&) override {}
    void AttachBuffToMainHero(int) override {}
    std::optional<int> SkillRollAdNum() const override { return std::nullopt; }
};
