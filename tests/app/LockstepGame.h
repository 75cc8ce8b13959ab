#pragma once

#include "battle/entities/EntityType.h"
#include "tests/support/game/RunningGame.h"

#include <condition_variable>
#include <mutex>

namespace LumoFramework {
class HttpClient;
}

/// The running game with a server that answers only between two frames, and only in frames that the test chooses. No
/// thread and no load on the machine then has a say in what happens: a seed always plays the same, at full speed.
class LockstepGame : public RunningGame {
protected:
    ~LockstepGame() override;

    /// Starts the game for a player who has consented, and returns as its login waits for the answer.
    void StartInLockstep(std::uint32_t seed, bool tutorial = false);

    /// Runs frames until `condition` holds; throws, showing the log and the screen, after so much time of the game.
    void RunUntil(const std::function<bool()>& condition, std::string_view what, float seconds = 30);
    /// Clicks the element as soon as it can be clicked.
    void Tap(std::string_view path);
    /// The home screen is shown, and nothing lies over its Battle button.
    static bool IsAtHome();

    static void RunScript(std::string_view source);
    /// Asks for a stage as the scripts' buttons do.
    static void StartStage(int stageId);
    /// Leaves every entity of that type one point of health.
    static void Weaken(EntityType type);
    /// Plays the battle that was asked for until its result or defeat is shown; the tanks must not fall. In a hurry,
    /// each enemy falls at the first hit.
    void DriveToTheOutcome(bool hurry);
    /// The same, but some seconds after the first door the team dies, and isn't revived.
    void DriveToADefeat();
    static bool ShowsOutcome();
    void GoHomeFromTheOutcome();

    /// The server answers what it has got, and then drops its connections.
    void DropSession();

    /// The server answers after every frame whose number is a multiple of this.
    int m_AnswerEvery = 6;

private:
    void DriveUntil(const std::function<bool()>& condition, bool hurry);
    void HoldRequest(const std::string& target);
    /// Answers how many requests have passed.
    int SetHolding(bool holds);
    /// Lets client and server talk until neither has anything more to say.
    void Exchange();
    void PumpUntil(const std::function<bool()>& condition);

    std::shared_ptr<LumoFramework::HttpClient> m_Http;
    bool m_HasEcho = false;
    /// The id of the last request before the last exchange ended.
    std::int32_t m_Answered = 0;

    /// Guards all below.
    std::mutex m_Lock;
    std::condition_variable m_HoldEnded;
    bool m_Holds = true;
    bool m_HasRequest = false;
    int m_Passed = 0;
};

/// The seeds of a test in every run, unless the environment names others: TARN_SEEDS=7, or TARN_SEEDS=100-199.
testing::internal::ParamGenerator<int> Seeds(int first, int last);
