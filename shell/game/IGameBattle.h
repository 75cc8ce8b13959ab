#pragma once

#include <optional>

namespace com::orvanta::online::message::proto {
class StageRecord;
}

/// What the start-up, the session and the functions for scripts ask of the battle. They look for a singleton of the
/// injector that implements it, and go on without when there is none.
class IGameBattle {
public:
    /// The UI root exists now.
    virtual void SetDesignResolutionSize() = 0;
    /// Sets the stored progress to the tutorial chapter, which the start-up is about to ask the server for.
    virtual void EnterTutorial() = 0;

    /// Whether a battle runs or is paused, which a failed relogin must not interrupt.
    virtual bool IsGaming() const = 0;
    /// The server has started a stage.
    virtual void OnStageRecord(const com::orvanta::online::message::proto::StageRecord& record) = 0;

    /// With the main hero as its own caster; nothing when there is none.
    virtual void AttachBuffToMainHero(int buffId) = 0;
    /// Of the run record; none without one.
    virtual std::optional<int> SkillRollAdNum() const = 0;

protected:
    ~IGameBattle() = default;
};
