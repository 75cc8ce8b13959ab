/*
 * Repeats the whole login as a chain of callbacks: the account login by HTTP, the connection to
 * the game server its answer names, the game login over that socket, and last the new player
 * record and the delayed messages. `m_AccountId` carries the account from the HTTP answer to the
 * later stages. Failures meet in `TreatRefusal` and `OnNetError`, which show nothing while
 * `KeepsTrying` holds and otherwise leave the next step to the player. Once the socket is open, a
 * failure drops the connection first.
 */
#include "shell/session/GameReloginCommand.h"

#include "engine/core/Assert.h"
#include "framework/core/RefPool.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/ui/UIManager.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ViewConst.h"
#include "shell/game/IGameBattle.h"
#include "shell/game/IGameServices.h"
#include "shell/script/LuaManager.h"
#include "shell/session/GameClient.h"
#include "shell/session/SessionSupport.h"

using namespace LumoFramework;

namespace {

constexpr const char* NetError = "Net Error";

/// Whether a failure is only tried again: in a battle, and while there is no UI yet to show it.
bool KeepsTrying() {
    const IGameBattle* battle = InjectorFactory::Find<IGameBattle>();
    return !UIManager::IsInit() || (battle && battle->IsGaming());
}

void LeaveItToThePlayer(std::string reason) {
    // Lowered before the panel opens, so that whatever the panel runs already finds the
    // reconnecting over.
    GameClient::IsReConnect = false;
    UIManager::ShowUI(ViewConst::prefab_UIReloginTip, UIOpenType::Stack, nullptr, {std::move(reason)});
}

void TreatRefusal(const IncommingMessage& notice) {
    // The notice is then neither decoded nor logged, since `ReadRefusal` does both.
    if (KeepsTrying())
        return;
    const std::optional<int> errorId = Session::ReadRefusal(notice);
    // An id without a text still shows as its number, such as 620002; only a notice that doesn't
    // decode gives the general text.
    LeaveItToThePlayer(errorId ? Session::ErrorText(*errorId) : NetError);
}

/// The next attempt starts only without a connection.
void GiveUpConnection() {
    Session::RemoveSocketHandler();
    // Set before the disconnect, so that whatever the disconnect calls finds it already true.
    GameClient::HasLoginFailed = true;
    InjectorFactory::Get<NetworkManager>().SwsClient()->Peer()->Disconnect("the login has failed");
}

} // namespace

void GameReloginCommand::Execute() {
    TARN_ASSERT(!RefPool::IsContains(this), this); // a pool would hand it out while its callbacks still hold it
    Session::SendAccountLogin(Owning(&GameReloginCommand::OnLoginSuccess), Owning(&GameReloginCommand::OnLoginError),
                              Owning(&GameReloginCommand::OnNetError));
}

void GameReloginCommand::OnLoginSuccess(const Answer& answer) {
    Session::RemoveHttpHandler();
    // Tests the optional, not the number, so an account id of 0 passes. Without an id no
    // connection was begun, and there is none to give up.
    if (const auto accountId = Session::ConnectToGameServer(answer, Owning(&GameReloginCommand::OnSocketConnected)))
        m_AccountId = *accountId;
    else
        OnNetError(answer);
}

void GameReloginCommand::OnLoginError(const Answer& notice) {
    Session::RemoveHttpHandler();
    TreatRefusal(notice);
}

void GameReloginCommand::OnGameLoginRefused(const Answer& notice) {
    GiveUpConnection();
    TreatRefusal(notice);
}

void GameReloginCommand::OnNetError(const Answer&) {
    Session::RemoveHttpHandler();
    if (!KeepsTrying())
        LeaveItToThePlayer(NetError);
}

void GameReloginCommand::OnSocketConnected() {
    InjectorFactory::Get<NetworkManager>().SetSocketHandler(OpCodeConst::SC_GAME_LOGIN_MSG,
                                                            Owning(&GameReloginCommand::OnLoginGameSuccess));
    Session::SendGameLogin(m_AccountId);
}

void GameReloginCommand::OnLoginGameSuccess(const Answer& answer) {
    auto& network = InjectorFactory::Get<NetworkManager>();
    // "logged in to the game server again"
    if (!Session::TakePlayerRecord(answer, m_AccountId, "游戏服务器重新登录成功！")) {
        GiveUpConnection();
        return OnNetError(answer);
    }
    // The scripts have seen this answer once already, but before the player's record was new.
    if (auto* scripts = InjectorFactory::Find<LuaManager>())
        LoggerHelper::Guard(
            [&] { scripts->CallFunction("NetResponse.HandleMessage", answer.OpCode(), answer.AsBytes()); });
    // Comes after the record and the scripts are up to date. A script's error is caught above and
    // doesn't hold the queue back.
    network.SendDelayedMessages();
    Session::Tell(&IGameServices::LoguserLogin, "1");
    Session::RemoveSocketHandler();
    Release();
}
