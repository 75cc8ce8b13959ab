#pragma once

#include "devserver/PlayerStore.h"
#include "devserver/ServerTables.h"
#include "protocol/Frame.h"

#include <vector>

/// The stand-in server's game rules: takes the bytes of a frame and gives those of its answers. Knows no sockets.
class GameService {
public:
    GameService(std::filesystem::path playersFile, bool tutorial, ServerTables tables = ServerTables());

    /// Answers a frame that came over HTTP. `socketUrl` is where the player is sent.
    std::string AnswerLogin(std::string_view bytes, const std::string& socketUrl);
    /// Answers a frame of a session. `accountId` is the session's player: 0 until its login has succeeded.
    std::vector<std::string> AnswerSession(std::string_view bytes, std::int64_t& accountId);

    static std::string ErrorNotice(const Protocol::Frame& request, std::int32_t errorId);
    static std::string NotLoggedIn(const Protocol::Frame& request);

private:
    std::string LogIn(const Protocol::Frame& request, const std::string& socketUrl);
    std::vector<std::string> EnterGame(const Protocol::Frame& request, std::int64_t& accountId);
    std::vector<std::string> Play(const Protocol::Frame& request, StoredPlayer& player);
    std::string StartStage(const Protocol::Frame& request, StoredPlayer& player);
    std::vector<std::string> EndStage(const Protocol::Frame& request, StoredPlayer& player);
    std::vector<std::string> Purchase(const Protocol::Frame& request, StoredPlayer& player);
    std::string ShowIdle(const Protocol::Frame& request, StoredPlayer& player);
    std::vector<std::string> CollectIdle(const Protocol::Frame& request, StoredPlayer& player);
    std::vector<std::string> SetIdleTeam(const Protocol::Frame& request, StoredPlayer& player);
    std::string StartArenaFight(const Protocol::Frame& request, StoredPlayer& player);
    std::vector<std::string> EndArenaFight(const Protocol::Frame& request, StoredPlayer& player);

    /// A main stage that has been won gives way to the next, which may have come with newer tables.
    void OpenNextStage(StoredPlayer& player) const;
    int ChaptersWon(const StoredPlayer& player) const;
    int TankLevelOf(const StoredPlayer& player) const { return 1 + ChaptersWon(player); }
    /// The first team, and whoever has joined since.
    std::vector<std::int32_t> TanksOf(const StoredPlayer& player) const;
    std::string TankNotice(const StoredPlayer& player) const;

    PlayerStore m_Players;
    ServerTables m_Tables;
    bool m_Tutorial;
};
