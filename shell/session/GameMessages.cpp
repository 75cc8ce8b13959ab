/*
 * Hands the server's results to the battle or the services through `Session::Tell`, which drops
 * them when nobody implements the interface, and writes a new diamond balance into the player
 * record.
 */
#include "shell/session/GameMessages.h"

#include "framework/commands/CommandChannel.h"
#include "shell/game/IGameBattle.h"
#include "shell/game/IGameServices.h"
#include "shell/game/ItemConst.h"
#include "shell/session/BinderCommandEvent.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"

using namespace LumoFramework;

void GameRevChallengeStage::OnRevMsg(const Protocol::StageRecord& record) {
    Session::Tell(&IGameBattle::OnStageRecord, record);
}

void GameRevPayMessage::OnRevMsg(const Protocol::PayResult& verdict) {
    Session::Tell(&IGameServices::OnPayResult, verdict);
}

void GameRevChannelMessage::OnRevMsg(const Protocol::ChannelResult& result) {
    Session::Tell(&IGameServices::OnChannelResult, result);
}

void GameRevMoneyChangeMessage::OnRevMsg(const Protocol::MoneyChange& change) {
    if (change.moneytype() != ItemConst::Diamond)
        return;
    // Replaces, not adds: 100 held and 80 in the message leave 80. Stored before the event goes
    // out, so its listeners read the new balance.
    Session::Player().Ingot = change.money();
    CommandChannel::GetInstance().PostEventCommand(BinderCommandEvent::MoneyChange);
}
