/*
 * Gives a handful of protocol messages a wrapper type each, so that sender and receiver work with
 * typed fields. The sending types add nothing to their base but its constructors. The receiving
 * types, the heart answer apart, override `OnRevMsg`, which passes the decoded message on to the
 * battle, to the services or into the player record.
 */
#pragma once

#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/Pay.pb.h"
#include "protocol/Stage.pb.h"
#include "shell/session/GameBaseMessages.h"

// The few messages that compiled code sends or handles through the game client; all others are the scripts'.

struct GameSendChallengeStage : GameBaseSendMessage<Protocol::ChallengeStage> {
    using GameBaseSendMessage::GameBaseSendMessage;
};
struct GameBattleReportMessage : GameBaseSendMessage<Protocol::BattleReport> {
    using GameBaseSendMessage::GameBaseSendMessage;
};
struct GameSendHeartMessage : GameBaseSendMessage<Protocol::HeartRequest> {
    using GameBaseSendMessage::GameBaseSendMessage;
};
struct GameSendPayMessage : GameBaseSendMessage<Protocol::PayRequest> {
    using GameBaseSendMessage::GameBaseSendMessage;
};
struct GameSendChannelMessage : GameBaseSendMessage<Protocol::ChannelRequest> {
    using GameBaseSendMessage::GameBaseSendMessage;
};
struct GameSendDungeonListMessage : GameBaseSendMessage<Protocol::DungeonStarListRequest> {
    using GameBaseSendMessage::GameBaseSendMessage;
};

// Overrides nothing, so a heart answer gets only what the base class does with it.
struct GameRevHeartMessage : GameBaseRevMessage<Protocol::HeartResult> {
    using GameBaseRevMessage::GameBaseRevMessage;
};
// The record goes to `IGameBattle`, while pay and channel results go to `IGameServices`.
struct GameRevChallengeStage : GameBaseRevMessage<Protocol::StageRecord> {
    using GameBaseRevMessage::GameBaseRevMessage;
    void OnRevMsg(const Protocol::StageRecord& record) override;
};
// The handler passes the verdict on and leaves `Ingot` as it is.
struct GameRevPayMessage : GameBaseRevMessage<Protocol::PayResult> {
    using GameBaseRevMessage::GameBaseRevMessage;
    void OnRevMsg(const Protocol::PayResult& verdict) override;
};
struct GameRevChannelMessage : GameBaseRevMessage<Protocol::ChannelResult> {
    using GameBaseRevMessage::GameBaseRevMessage;
    void OnRevMsg(const Protocol::ChannelResult& result) override;
};
/// Keeps the player's ingots current; the other currencies are the scripts'.
struct GameRevMoneyChangeMessage : GameBaseRevMessage<Protocol::MoneyChange> {
    using GameBaseRevMessage::GameBaseRevMessage;
    void OnRevMsg(const Protocol::MoneyChange& change) override;
};
