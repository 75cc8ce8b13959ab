/*
 * Runs Lua chunks inside a started battle and checks that scripts and C++ see the same signals,
 * events and state. The chunks go through one helper into the Lua state of the injected
 * LuaManager. What a chunk stores in a global stays there, so a later chunk can read a result or
 * remove a listener that an earlier one set up. The checks go both ways: a script dispatches or
 * writes and C++ reads, or C++ posts and the script records what it heard.
 */
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "engine/script/ScriptState.h"
#include "framework/commands/CommandChannel.h"
#include "protocol/Stage.pb.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/Arena.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class BattleScripts : public Arena {
protected:
    // Runs the source as one chunk and returns its result as text, which lets the tests compare
    // numbers and strings alike. Find is a local of the chunk, so it is put before every source
    // anew; names that a later call needs must be globals.
    static std::string Lua(const std::string& source) {
        const std::string prelude = "local Find = LumoFramework.InjectorFactory.GetInstanceInLua\n";
        return InjectorFactory::Get<LuaManager>().State().DoString(prelude + source).ToString();
    }
};

TEST_F(BattleScripts, RaiseAndHearSignalsWithTheirArguments) {
    Start();
    HeroEntity& hero = AddHero(Middle);
    std::string heard;
    SignalOf<UpdateSkillEnergySignal>().AddListener(
        [&](int id, float ratio, bool fromBuff) { heard = fmt::format("{} {} {}", id, ratio, fromBuff); });
    // The three Lua values must arrive as int, float and bool; the text made from them, "7 0.5
    // true", shows a lost fraction or a swapped argument.
    Lua(R"(Find("UpdateSkillEnergySignal"):Dispatch(7, 0.5, true))");
    EXPECT_EQ(heard, "7 0.5 true");

    // OnAimed is a named global because the later chunk has to pass the same function to
    // RemoveListener. The function given to AddOnce needs no name, since nothing removes it by
    // hand. The last line looks a signal up by its name with the namespace, the others by the
    // short name.
    Lua(R"(Heard = ""
           function OnAimed(entity) Heard = Heard .. entity.EntityId end
           Find("GameEnemyBeAimedSignal"):AddListener(OnAimed)
           Find("MapCreateFinishSignal"):AddOnce(function() Heard = Heard .. "m" end)
           assert(Find("LumoFramework.BattleEnterArenaSignal")))");
    Post<GameEnemyBeAimedSignal>(&hero);
    Post<MapCreateFinishSignal>();
    Lua(R"(Find("GameEnemyBeAimedSignal"):RemoveListener(OnAimed))");
    Post<GameEnemyBeAimedSignal>(&hero);
    // The hero's id appears once, from the post before the removal, followed by the "m" of the
    // single map signal. A second id at the end would mean that the removed listener was still
    // called.
    EXPECT_EQ(Lua("return Heard"), fmt::format("{}m", hero.EntityId));
}

TEST_F(BattleScripts, ReadAndChangeTheBattlesState) {
    Start();
    AddHero(Middle);
    auto& battle = Battle();
    // The level data is kept in a local while the battle's field is nil, so that it can be put
    // back and compared by ID. SetPause must come before the check of Paused and GameState.
    // GetAngle is called with both vector types: the Vec3 one ignores the height of 5 and gives
    // 180 for a heading of -z, the Vec2 one gives 270 for -x.
    Lua(R"(local battle = Find("BattleManager")
           battle.TankRecordString = "1001&3"
           battle.TestTankID = battle:GetCurrentConfigData().ID + battle.SceneLevelData.LevelType
           local level = battle.SceneLevelData
           battle.SceneLevelData, battle.bossData = nil, nil
           assert(not battle.SceneLevelData)
           battle.SceneLevelData = level
           assert(battle.SceneLevelData.ID == level.ID)
           battle.HeroCombatDatas[900001].TakeDamage = 12
           battle.PvpBattleEvent:AddListener(function(result) Result = result end)
           GameLogic.SetPause(true)
           assert(GameLogic.Paused and GameLogic.GameState == GameLogic.EGameState.Pause)
           assert(GameNode.MainHero and GameNode.CameraFollow and not GameNode.GameTop)
           assert(LayerManager.MapBulletCollisionMask == LayerManager.WallLayerMask + LayerManager.EdgeLayerMask)
           assert(CommonUtility.GetAngle(Engine.Vec3.New(0, 5, -1)) == 180)
           assert(CommonUtility.GetAngle(Engine.Vec2.New(-1, 0)) == 270)
           assert(BattleCommandEvent.HeroFSMChanged == "HeroActionChanged"))");
    // Raised from C++ after the chunk has ended, so the Lua function must outlive the chunk that
    // added it. It leaves its argument in the global Result.
    battle.PvpBattleEvent(1);

    EXPECT_EQ(Lua("return Result"), "1");
    EXPECT_EQ(battle.TankRecordString(), "1001&3");
    // The script added the config's ID and the level's LevelType, which gives the stage's id plus
    // 1.
    EXPECT_EQ(battle.TestTankID, StageId + 1);
    EXPECT_EQ(battle.HeroCombatDataOf(HeroId).TakeDamage, 12);
}

// A script may change the list it gets, and the rewards in it, without touching the stage record.
// Both the 7 written into the first reward and the Clear must be gone in the second list, which
// again holds one reward with the record's 100.
TEST_F(BattleScripts, GetANewListOfTheVideoRewards) {
    Start();
    auto record = std::make_shared<Protocol::StageRecord>();
    Protocol::RewardInfo& reward = *record->add_accountvideorewardlist();
    reward.set_rewardid(1);
    reward.set_rewardnum(100);
    Battle().SetCurStageReocrd(record);
    EXPECT_EQ(Lua(R"(local battle = Find("BattleManager")
                     local rewards = battle:GetVideoReward()
                     rewards[0].RewardNum = 7
                     rewards:Clear()
                     rewards = battle:GetVideoReward()
                     return rewards.Count .. ": " .. tostring(rewards[0]))"),
              R"(1: {"rewardId":1,"rewardNum":100})");
}

} // namespace
