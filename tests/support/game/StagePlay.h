#pragma once

#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "framework/commands/CommandChannel.h"
#include "protocol/Stage.pb.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

/// The arena's stage, played from the server's record to the home screen by the real sequences. The map has a door; the
/// scripts' panels are bare ones, of which the tips close after a second; what is sent to the server is kept.
class StagePlay : public Arena {
protected:
    /// Each panel of the scripts that has opened: its name without "prefab_UI", then its data.
    static inline std::vector<std::string> Shown;

    StagePlay();

    // Before `Launch`:
    /// Cells of the stage's row, and of one level's.
    void SetStage(std::string_view cells) { AddRow("Stage", fmt::format("ID={0} {1}", StageId, cells)); }
    void SetLevel(int level, std::string_view cells);
    /// The members of the chapter asset's "listLevel". A "@" stands for the arena's enemy.
    void SetPlacements(std::string levels);

    /// Starts the game, with those tanks as the team of every mode.
    void Launch(const std::vector<int>& team = {HeroId});
    static void Script(std::string_view source);

    /// Hands `m_Record` to the game as the server would. Launches first, if that is still to do.
    void SendRecord();
    /// The same, up to the moment at which the cover is off.
    void Enter();
    /// The script's part of a trial or defence: takes the skill choice when it comes.
    void PickSkill();
    /// Says yes to "Leave the battle?".
    static void AskToLeave();
    /// Leaves the battle, and expects nothing to be left of it.
    void GoHome();

    static const EntityManager::Entities& Group(EntityType type);
    static std::vector<int> EnemyIds();
    static void Kill(EntityType type);
    /// Kills the enemies, and runs until they are gone.
    static void ClearField();
    static void DriveThroughDoor();
    static bool IsDoorOpen();
    static bool IsCovered();
    static bool IsOpen(std::string_view panel);
    static void Close(std::string_view panel);

    /// The bodies of the messages with that opcode.
    std::vector<std::string> Sent(int opCode) const;
    /// Waits for the report, and then long enough to see that it stays the only one.
    Protocol::BattleReport TheReport();

    /// With three gates.
    Protocol::StageRecord m_Record;

private:
    class RecordingClient;

    std::shared_ptr<RecordingClient> m_Client;
};
