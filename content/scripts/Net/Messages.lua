-- The messages that the scripts exchange: name = { opcode, schema file, message }. To use another, add its line.
return {
    -- From the server.
    Refusal         = { 1000, "NetDownError", "NetDownError", package = "com.orvanta.core.message.proto." },
    GameLogin       = { 1101, "CharacterInfoDetail", "CharacterInfoDetail" },
    StageList       = { 1102, "Stage", "StageList" },
    TankList        = { 1103, "TankList", "TankList" },
    ItemList        = { 1104, "ItemList", "ItemList" },
    Item            = { 1105, "ItemList", "ItemInfo" },
    LevelChange     = { 1107, "CharacterInfoDetail", "LevelChange" },
    Strength        = { 1108, "CharacterInfoDetail", "StrengthDetail" },
    Tank            = { 1109, "TankList", "TankDetail" },
    StageRecord     = { 1111, "Stage", "StageRecord" },
    BattleResult    = { 1113, "Stage", "BattleReportResult" },
    HookState       = { 1146, "Hook", "HookShowList" },
    HookCollected   = { 1148, "Hook", "ReceiveHookRewardResult" },
    HookTeamSet     = { 1150, "Hook", "HookAddTankResult" },
    MoneyChange     = { 1160, "CharacterInfoDetail", "MoneyChange" },
    PayVerdict      = { 1241, "Pay", "PayResult" },
    TeamList        = { 1280, "Team", "TeamList" },
    DungeonStars    = { 1315, "Stage", "DungeonStarListResult" },
    MonthCards      = { 1521, "MonthCard", "MonthCardListResult" },

    -- To the server.
    Challenge       = { 1110, "Stage", "ChallengeStage" },
    AskHookState    = { 1145, "Hook", "HookShowRequest" },
    CollectHook     = { 1147, "Hook", "ReceiveHookRewardRequest" },
    SetHookTeam     = { 1149, "Hook", "HookAddTankRequest" },
    SetArenaDefense = { 1330, "Arena", "ArenaSetDefenseRequest" },
}
