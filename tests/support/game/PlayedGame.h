#pragma once

#include "battle/state/BattleManager.h"
#include "protocol/Frame.h"
#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"
#include "tests/support/game/Driver.h"
#include "tests/support/game/RunningGame.h"

#include <gmock/gmock.h>

/// The sample game, played by the pointer from its home screen and back to it. Its waits count game time, which stands
/// still while the server is asked, so a busy machine only makes them slower.
class PlayedGame : public RunningGame {
public:
    /// What the server can make of the player's tanks, so that a battle's end doesn't depend on the game's balance.
    enum class Tanks {
        /// Destroy whatever they hit, and survive everything.
        Overwhelming,
        /// Survive everything, and hardly scratch.
        Harmless,
        /// The same, but an ally inherits nothing of their health.
        HarmlessAndSelfish,
        /// Fall at the first hit, and hardly scratch.
        Frail,
    };

protected:
    static bool IsOpen(std::string_view panel);

    /// For the next battle.
    void Equip(Tanks tanks);
    /// The tanks of a player who has won so many chapters.
    void EquipAsAfter(int chapters);

    /// Runs frames without touching anything. Throws, showing the log and the screen, after an error or ten minutes.
    void WaitUntil(const std::function<bool()>& condition, std::string_view what);
    void Wait(float seconds);
    /// For an answer that comes without the waiting mask: runs frames of no length for as long as `isPending` holds.
    void HoldTimeWhile(const std::function<bool()>& isPending, std::string_view what);
    void WaitFor(std::string_view text);
    /// Clicks the element as soon as it can be clicked.
    void Tap(std::string_view path);
    /// `WaitUntil`, with a `Driver` at the joystick.
    void DriveUntil(const std::function<bool()>& condition, std::string_view what,
                    Driver::Style style = Driver::Style::Straight);
    /// Until the cover is off and the level is being played.
    void WaitForTheField();
    /// Until the result, the defeat or the offer of a revive shows.
    void DriveToTheEnd(Driver::Style style = Driver::Style::Straight);

    /// Waits until the offer can be closed.
    void DeclineTheRevive();

    /// By the result dialog, by the defeat dialog, and by the pause dialog. The first two answer the battle's report.
    Protocol::BattleReport LeaveAsWinner(std::string_view title = "Victory!");
    Protocol::BattleReport LeaveAsLoser(std::string_view title = "Defeated");
    void LeaveByThePause();
    /// What every battle and idle stay must leave behind: the home screen, and nothing else. `reports` are those that
    /// were sent since the last call.
    void ExpectHome(std::size_t reports);

    /// The bodies of all requests with that opcode.
    template <class Body>
    std::vector<Body> Sent(int opCode) const {
        std::vector<Body> bodies;
        for (const DevServer::Request& request : m_Server->Requests(std::to_string(opCode)))
            EXPECT_TRUE(Protocol::Decode(bodies.emplace_back(), Protocol::Frame::Parse(request.Bytes).value().Body));
        return bodies;
    }

private:
    /// Has the server send the player's tanks anew. An attribute is its number there and its value.
    void SendTanks(int level, const std::vector<std::pair<int, float>>& attributes);
    void RunUntil(const std::function<bool()>& condition, std::string_view what, const std::function<void()>& step);
    [[noreturn]] void GiveUp(std::string_view what) const;

    std::size_t m_Reports = 0;
};
