/*
 * Drives a running game from the outside: it taps and waits through the UI, pushes tank data from
 * the test's server, and checks what a battle leaves behind. Nearly all waits end in RunUntil,
 * which takes turns between a condition, the limits and a step that runs frames; HoldTimeWhile is
 * the variant in which no game time passes. Failed waits throw through GiveUp with the log and the
 * screen's texts, while the checks on leaving are expectations that let the test go on.
 */
#include "tests/support/game/PlayedGame.h"

#include "battle/entities/EntityManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/scene/Transform.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "framework/ui/UIManager.h"
#include "protocol/OpCodes.h"
#include "protocol/TankList.pb.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/TryClick.h"

#include <fmt/ranges.h>

#include <thread>

using namespace Engine;
using namespace LumoFramework;

namespace {

// The server's numbers of the attributes.
constexpr int Hp = 1, Atk = 2, HpRate = 14;

std::vector<std::pair<int, float>> AttributesOf(PlayedGame::Tanks tanks) {
    using enum PlayedGame::Tanks;
    switch (tanks) {
    case Overwhelming: return {{Hp, 1e7f}, {Atk, 5000}};
    case Harmless: return {{Hp, 1e7f}, {Atk, 1}};
    // The health comes from the rate instead of the flat value, which stays at 1.
    case HarmlessAndSelfish: return {{Hp, 1}, {HpRate, 1e9f}, {Atk, 1}};
    case Frail: break;
    }
    return {{Hp, 1}, {Atk, 1}};
}

bool IsCovered() {
    return GameNode::GetUILoadingDialog()->GetObject().ActiveSelf();
}

} // namespace

bool PlayedGame::IsOpen(std::string_view panel) {
    // Asking first whether the UI is up lets waits use this while the game is still starting.
    return UIManager::IsInit() && UIManager::GetUI(fmt::format("prefab_{0}", panel));
}

void PlayedGame::Equip(Tanks tanks) {
    SendTanks(/*level=*/1, AttributesOf(tanks));
}

void PlayedGame::EquipAsAfter(int chapters) {
    // A player with 3 chapters behind them gets tanks of level 4, with no attributes sent along.
    SendTanks(/*level=*/1 + chapters, {});
}

void PlayedGame::SendTanks(int level, const std::vector<std::pair<int, float>>& attributes) {
    ScriptState& scripts = InjectorFactory::Get<LuaManager>().State();
    // The first entry of the script's table tells whether a list has arrived. The same test serves
    // before and after the push.
    const auto isUnknown = [&scripts] { return scripts.DoString("return TankModel.Tanks[1] == nil") == Value(true); };
    HoldTimeWhile(isUnknown, "the player's tanks");

    Protocol::TankList list;
    // Script tables count from 1. The ids are taken from the present tanks, so the player keeps
    // the same ones.
    for (int index = 1; index <= ValueAs<int>(scripts.DoString("return #TankModel.Tanks")); ++index) {
        Protocol::TankDetail& tank = *list.add_tanklist();
        tank.set_tankid(ValueAs<int>(scripts.DoString(fmt::format("return TankModel.Tanks[{0}].tankId", index))));
        tank.set_level(level);
        for (const auto& [key, value] : attributes) {
            Protocol::PropertyFloat& property = *tank.add_propertyfloat();
            property.set_propertykey(key);
            property.set_propertyvalue(value);
        }
    }
    // Emptying the table makes the tanks unknown again, so the wait below ends only when the
    // pushed list has been taken in. It must come after the ids were read and before the push.
    scripts.DoString("TankModel.Tanks = {}");
    m_Server->Push(Protocol::Frame{Protocol::OpCodes::SC_TANK_LIST_MSG, 0, Protocol::Encode(list)}.ToBytes());
    HoldTimeWhile(isUnknown, "the new tanks");
}

void PlayedGame::GiveUp(std::string_view what) const {
    throw std::runtime_error(fmt::format("Waited in vain for {0}, in level {1}. Errors:\n{2}\nOn the screen:\n{3}",
                                         what, Battle().CurrentLevel(), fmt::join(m_Log.Errors(), "\n"),
                                         fmt::join(UIProbe::Texts(), "\n")));
}

void PlayedGame::HoldTimeWhile(const std::function<bool()>& isPending, std::string_view what) {
    using namespace std::chrono;
    // The limit is a minute of the machine's own clock, because the game's time doesn't move here.
    // If nothing is pending, not a single frame runs.
    for (const auto end = steady_clock::now() + 60s; isPending(); std::this_thread::sleep_for(1ms)) {
        if (steady_clock::now() > end)
            GiveUp(what);
        Loop::Advance(0);
    }
}

void PlayedGame::RunUntil(const std::function<bool()>& condition, std::string_view what,
                          const std::function<void()>& step) {
    for (const float end = Time::RealTime() + 600;; step()) {
        // While the waiting mask is up, time is held, so a slow answer uses up none of the 600
        // seconds.
        HoldTimeWhile([] { return IsOpen("UIToastLoadingPanel"); }, "the server's answer");
        // The condition is asked before the errors and the limit, so a wait that is already
        // fulfilled returns without a step, even if an error has been logged.
        if (condition())
            return;
        if (Time::RealTime() > end || !m_Log.Errors().empty())
            GiveUp(what);
    }
}

void PlayedGame::WaitUntil(const std::function<bool()>& condition, std::string_view what) {
    RunUntil(condition, what, [] { Loop::Advance(); });
}

void PlayedGame::Wait(float seconds) {
    // The end is fixed when the lambda is made, not at each question.
    WaitUntil([end = Time::RealTime() + seconds] { return Time::RealTime() >= end; }, "time to pass");
}

void PlayedGame::WaitFor(std::string_view text) {
    WaitUntil([text] { return UIProbe::Shows(text); }, text);
}

void PlayedGame::Tap(std::string_view path) {
    bool isDone = false;
    RunUntil([&isDone] { return isDone; }, path,
             [&] {
                 // A failed click is followed by one frame and another try; after a success the
                 // condition ends the loop.
                 isDone = TryClick(path);
                 if (!isDone)
                     Loop::Advance();
             });
}

void PlayedGame::DriveUntil(const std::function<bool()>& condition, std::string_view what, Driver::Style style) {
    // Each drive starts with a fresh Driver, so nothing is carried over from an earlier one, such
    // as the count of cards picked.
    Driver driver(style);
    RunUntil(condition, what, [&driver] { driver.Step(); });
    // Without this the pointer would stay pressed into the taps that follow.
    driver.LetGo();
}

void PlayedGame::WaitForTheField() {
    // The joystick alone isn't enough: the home screen must be gone and the loading cover off as
    // well.
    WaitUntil([] { return GameNode::JoyStick() && !IsOpen("UIHome") && !IsCovered(); }, "the field");
}

void PlayedGame::DriveToTheEnd(Driver::Style style) {
    DriveUntil(
        [] { return IsOpen("UIGameResultDialog") || IsOpen("UIGameDefeatedDialog") || IsOpen("UIReBornPlayerDialog"); },
        "the battle's end", style);
}

void PlayedGame::DeclineTheRevive() {
    Wait(3);
    Tap("UIReBornPlayerDialog/Window/Close");
}

Protocol::BattleReport PlayedGame::LeaveAsWinner(std::string_view title) {
    // A wrong title is only recorded, whereas a missing dialog throws below, since there would be
    // nothing to tap.
    EXPECT_THAT(UIProbe::Texts(), testing::Contains(title));
    if (!IsOpen("UIGameResultDialog"))
        GiveUp("a win");
    Tap("UIGameResultDialog/Window/Collect");
    ExpectHome(/*reports=*/1);
    // The last one is the newest, the report of the battle just left.
    return Sent<Protocol::BattleReport>(1112).back();
}

Protocol::BattleReport PlayedGame::LeaveAsLoser(std::string_view title) {
    EXPECT_THAT(UIProbe::Texts(), testing::Contains(title));
    if (!IsOpen("UIGameDefeatedDialog"))
        GiveUp("a defeat");
    Tap("UIGameDefeatedDialog/Window/Home");
    ExpectHome(/*reports=*/1);
    return Sent<Protocol::BattleReport>(1112).back();
}

void PlayedGame::LeaveByThePause() {
    Tap("Content/But-Pause");
    Tap("UIGamePauseDialog/Window/Home");
    Tap("EnsureRetureHome/Window/Ok");
    // A battle that is broken off must send no report.
    ExpectHome(/*reports=*/0);
}

void PlayedGame::ExpectHome(std::size_t reports) {
    WaitUntil([] { return IsOpen("UIHome") && !IsCovered(); }, "the home screen");
    // The pause comes before the checks, so that leftovers get the chance to show themselves.
    Wait(5); // for what a battle may have left running
    EXPECT_EQ(GameLogic::bPause, 0);
    EXPECT_EQ(Time::TimeScale(), 1);
    EXPECT_EQ(InjectorFactory::Get<EntityManager>().EntityCount(), 0);
    EXPECT_EQ(GameNode::HeroRoot()->ChildCount() + GameNode::EnemyRoot()->ChildCount(), 0);
    EXPECT_FALSE(std::filesystem::exists(System::PersistentFolder() / "Batting")) << "the run's file";
    for (const char* panel : {"UIGameTop", "UITalentGameTop", "UIHookGameTop", "UIGameSkill", "UIArena",
                              "UIGameResultDialog", "UIGameDefeatedDialog"})
        EXPECT_FALSE(IsOpen(panel)) << panel;
    const std::size_t sent = m_Server->Requests("1112").size();
    // The server keeps every request, so the new ones are the difference to the last count: 3 now
    // after 2 before makes 1. The count is stored even if the expectation fails, so the next call
    // starts afresh.
    EXPECT_EQ(sent - std::exchange(m_Reports, sent), reports);
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}
