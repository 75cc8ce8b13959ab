/*
 * Gives frames their 16-bit codes and lists the requests whose answers the client waits for. Codes
 * are grouped in blocks, and a request with an answer sits directly before it, so the answer's
 * code follows from the request's: 1110 gives 1111. Server codes without a request stand among the
 * pairs, which is why neither odd nor even values tell the direction. A new request that is to be
 * waited for needs its pair of codes and also an entry in AwaitedRequests, placed by value. Both
 * ends of the connection must agree on the values, so renumbering one breaks that message.
 */
#pragma once

#include <array>
#include <cstdint>

namespace Protocol {

/// What a frame carries. CS_ goes from the client to the server, SC_ the other way; an answer is its request plus one.
struct OpCodes {
    /// Never on the wire: the client's own answer to a request that got none in time.
    static constexpr std::int16_t CS_TIMEOUT = -1;
    /// Despite its name the server's answer to a request that came before the login.
    static constexpr std::int16_t CS_NOT_LOGIN = -2;

    // Neither this request nor CS_BIND_INFO_MSG is in AwaitedRequests, so the wait which that list
    // governs doesn't cover them. The plus-one rule still holds: 200 is answered by 201, and 202
    // by 203.
    static constexpr std::int16_t CS_LOGIN_MSG = 200;
    static constexpr std::int16_t SC_LOGIN_MSG = 201;
    static constexpr std::int16_t CS_BIND_INFO_MSG = 202;
    static constexpr std::int16_t SC_BIND_INFO_MSG = 203;

    // Has no request: 998 is not assigned. Subtracting one from a server code gives a request only
    // where that code is an answer.
    static constexpr std::int16_t SC_CLOSE_SERVER_MSG = 999;
    // One above SC_CLOSE_SERVER_MSG, but no answer to it, as both go to the client. The prefix
    // tells the direction, not the neighbour.
    static constexpr std::int16_t SC_ERROR_MSG = 1000;

    // Has an answer code, yet is left out of AwaitedRequests like the login at 200.
    static constexpr std::int16_t CS_GAME_LOGIN_MSG = 1100;
    static constexpr std::int16_t SC_GAME_LOGIN_MSG = 1101;
    // From here to 1109 the server codes run on without requests. The plus-one rule can't be read
    // backwards here: one below 1103 is this code, not a request.
    static constexpr std::int16_t SC_STAGE_LIST_MSG = 1102;
    static constexpr std::int16_t SC_TANK_LIST_MSG = 1103;
    static constexpr std::int16_t SC_ITEM_LIST_MSG = 1104;
    static constexpr std::int16_t SC_ITEM_MSG = 1105;
    static constexpr std::int16_t SC_PROPERTY_CHANGE_MSG = 1106;
    static constexpr std::int16_t SC_LEVEL_CHANGE_MSG = 1107;
    static constexpr std::int16_t SC_STRENGTH_INFO_MSG = 1108;
    // Lies six above SC_TANK_LIST_MSG, whereas SC_ITEM_MSG directly follows SC_ITEM_LIST_MSG, so
    // the one code can't be worked out from the other.
    static constexpr std::int16_t SC_TANK_MSG = 1109;

    // The three pairs of this block fill 1110 to 1115 without a gap, and all three requests are
    // awaited.
    static constexpr std::int16_t CS_CHALLENGE_MSG = 1110;
    static constexpr std::int16_t SC_CHALLENGE_MSG = 1111;
    static constexpr std::int16_t CS_BATTLE_REPORT_MSG = 1112;
    static constexpr std::int16_t SC_BATTLE_REPORT_MSG = 1113;
    static constexpr std::int16_t CS_BATTLE_EXTRA_VIDEO_MSG = 1114;
    static constexpr std::int16_t SC_BATTLE_EXTRA_VIDEO_MSG = 1115;

    // This request and CS_TANK_UP_STAR_MSG are both awaited, with the answers 1121 and 1123.
    static constexpr std::int16_t CS_TANK_UP_LEVEL_MSG = 1120;
    static constexpr std::int16_t SC_TANK_UP_LEVEL_MSG = 1121;
    static constexpr std::int16_t CS_TANK_UP_STAR_MSG = 1122;
    static constexpr std::int16_t SC_TANK_UP_STAR_MSG = 1123;
    // The values jump from 1123 to 1126. As 1124 and 1125 have no name here, a loop over the
    // numeric range would meet codes without a meaning.
    static constexpr std::int16_t CS_EQUIP_STRENGTHEN_MSG = 1126;
    static constexpr std::int16_t SC_EQUIP_STRENGTHEN_MSG = 1127;
    static constexpr std::int16_t CS_EQUIP_MOVE_MSG = 1128;
    static constexpr std::int16_t SC_EQUIP_MOVE_MSG = 1129;

    // Five pairs fill 1130 to 1139, and all five requests are awaited. Another pair wouldn't fit
    // in before CS_HEART_MSG at 1140.
    static constexpr std::int16_t CS_USE_CHOOSE_ITEM_MSG = 1130;
    static constexpr std::int16_t SC_USE_CHOOSE_ITEM_MSG = 1131;
    // Easily confused with CS_HOOK_SHOW_MSG at 1145, whose name lacks only ITEM. The two have
    // separate answers, 1133 and 1146.
    static constexpr std::int16_t CS_HOOK_ITEM_SHOW_MSG = 1132;
    static constexpr std::int16_t SC_HOOK_ITEM_SHOW_MSG = 1133;
    static constexpr std::int16_t CS_USE_HOOK_ITEM_MSG = 1134;
    static constexpr std::int16_t SC_USE_HOOK_ITEM_MSG = 1135;
    static constexpr std::int16_t CS_EQUIP_RESOLVE_MSG = 1136;
    static constexpr std::int16_t SC_EQUIP_RESOLVE_MSG = 1137;
    // Comes after CS_EQUIP_RESOLVE_MSG by value, and AwaitedRequests has to keep the two in that
    // order.
    static constexpr std::int16_t CS_EQUIP_RESOLVE_SHOW_MSG = 1138;
    static constexpr std::int16_t SC_EQUIP_RESOLVE_SHOW_MSG = 1139;

    // Not in AwaitedRequests although it has an answer code, so the mask and time-out tied to that
    // list don't apply to it.
    static constexpr std::int16_t CS_HEART_MSG = 1140;
    static constexpr std::int16_t SC_HEART_MSG = 1141;
    // From here the requests are odd and the answers even, the reverse of the pairs above: 1145 is
    // answered by 1146. A test for parity would get the direction wrong. The three hook requests
    // up to 1149 are awaited.
    static constexpr std::int16_t CS_HOOK_SHOW_MSG = 1145;
    static constexpr std::int16_t SC_HOOK_SHOW_MSG = 1146;
    static constexpr std::int16_t CS_HOOK_RECEIVE_REWARD_MSG = 1147;
    static constexpr std::int16_t SC_HOOK_RECEIVE_REWARD_MSG = 1148;
    static constexpr std::int16_t CS_HOOK_ADD_TANK_MSG = 1149;
    static constexpr std::int16_t SC_HOOK_ADD_TANK_MSG = 1150;
    // The four email requests, 1151, 1153, 1157 and 1161, are all awaited, but other codes lie
    // between them.
    static constexpr std::int16_t CS_EMAIL_READ_MSG = 1151;
    static constexpr std::int16_t SC_EMAIL_READ_MSG = 1152;
    static constexpr std::int16_t CS_EMAIL_ONCE_RECEIVE_MSG = 1153;
    static constexpr std::int16_t SC_EMAIL_ONCE_RECEIVE_MSG = 1154;
    // This code and the next have no request. As they are two, the request after them is odd
    // again.
    static constexpr std::int16_t SC_EMAIL_LIST_MSG = 1155;
    static constexpr std::int16_t SC_EMAIL_INFO_MSG = 1156;
    // Differs from CS_EMAIL_ONCE_RECEIVE_MSG by one word only; that one is 1153 with the answer
    // 1154, this one is answered by 1158.
    static constexpr std::int16_t CS_EMAIL_RECEIVE_MSG = 1157;
    static constexpr std::int16_t SC_EMAIL_RECEIVE_MSG = 1158;

    // A server code without a request, set between two email pairs, so the email codes aren't one
    // unbroken range.
    static constexpr std::int16_t SC_MONEY_CHANGE_MSG = 1160;
    // Follows CS_EMAIL_RECEIVE_MSG directly in AwaitedRequests, since no other request lies
    // between them by value.
    static constexpr std::int16_t CS_EMAIL_ONCE_DEL_MSG = 1161;
    static constexpr std::int16_t SC_EMAIL_ONCE_DEL_MSG = 1162;

    // Two server codes without a request open this block. The awaited requests after them are
    // even, 1172 and 1174, with their answers at 1173 and 1175.
    static constexpr std::int16_t SC_TASK_LIST_MSG = 1170;
    static constexpr std::int16_t SC_TASK_INFO_MSG = 1171;
    static constexpr std::int16_t CS_TASK_RECEIVE_MSG = 1172;
    static constexpr std::int16_t SC_TASK_RECEIVE_MSG = 1173;
    static constexpr std::int16_t CS_TASK_EXP_RECEIVE_MSG = 1174;
    static constexpr std::int16_t SC_TASK_EXP_RECEIVE_MSG = 1175;

    // Awaited, with its answer at 1181.
    static constexpr std::int16_t CS_GUIDE_MSG = 1180;
    static constexpr std::int16_t SC_GUIDE_MSG = 1181;
    // Follows an answer and is none itself, since 1181 already goes to the client.
    static constexpr std::int16_t SC_DATA_POINT_MSG = 1182;

    // This single code without a request moves the pairs after it to odd requests: 1191, 1193 and
    // 1195, each awaited and answered by the next even code.
    static constexpr std::int16_t SC_BATTLE_PASS_MSG = 1190;
    static constexpr std::int16_t CS_BUY_BATTLE_PASS_LEVEL_MSG = 1191;
    static constexpr std::int16_t SC_BUY_BATTLE_PASS_LEVEL_MSG = 1192;
    static constexpr std::int16_t CS_RECEIVE_BATTLE_PASS_LEVEL_MSG = 1193;
    static constexpr std::int16_t SC_RECEIVE_BATTLE_PASS_LEVEL_MSG = 1194;
    static constexpr std::int16_t CS_EXTRA_BATTLE_PASS_MSG = 1195;
    static constexpr std::int16_t SC_EXTRA_BATTLE_PASS_MSG = 1196;

    // Neither 1210 nor 1211 has a request; the first request of the block is 1212.
    static constexpr std::int16_t SC_SIGN_LIST_MSG = 1210;
    static constexpr std::int16_t SC_SIGN_DAY_MSG = 1211;
    static constexpr std::int16_t CS_SIGN_REWARD_MSG = 1212;
    static constexpr std::int16_t SC_SIGN_REWARD_MSG = 1213;
    static constexpr std::int16_t CS_SIGN_ONCE_MSG = 1214;
    static constexpr std::int16_t SC_SIGN_ONCE_MSG = 1215;
    // A server code without a request in the middle of the block. It shifts the next request to
    // the odd 1217, while 1212 and 1214 before it are even. All three requests are awaited.
    static constexpr std::int16_t SC_NEW_SIGN_LIST_MSG = 1216;
    static constexpr std::int16_t CS_NEW_SIGN_RECEIVE_MSG = 1217;
    static constexpr std::int16_t SC_NEW_SIGN_RECEIVE_MSG = 1218;

    // This request and CS_TURNTABLE_MSG are both awaited and have separate answers, 1221 and 1223.
    static constexpr std::int16_t CS_TURNTABLE_DETAIL_MSG = 1220;
    static constexpr std::int16_t SC_TURNTABLE_DETAIL_MSG = 1221;
    static constexpr std::int16_t CS_TURNTABLE_MSG = 1222;
    static constexpr std::int16_t SC_TURNTABLE_MSG = 1223;

    // Has no request of its own: CS_OPEN_BOX_MSG at 1231 is awaited and answered by 1232, not by
    // this code.
    static constexpr std::int16_t SC_BOX_LIST_MSG = 1230;
    static constexpr std::int16_t CS_OPEN_BOX_MSG = 1231;
    static constexpr std::int16_t SC_OPEN_BOX_MSG = 1232;

    // Awaited, in contrast to CS_CHANNEL_MSG right after it.
    static constexpr std::int16_t CS_PAY_MSG = 1240;
    static constexpr std::int16_t SC_PAY_MSG = 1241;
    // Has the answer 1243 but no entry in AwaitedRequests. Sharing a block with an awaited request
    // therefore says nothing about waiting; look in the list.
    static constexpr std::int16_t CS_CHANNEL_MSG = 1242;
    static constexpr std::int16_t SC_CHANNEL_MSG = 1243;

    // Built like the box codes: a server code without a request, then one awaited request at 1251
    // and its answer at 1252.
    static constexpr std::int16_t SC_CHAIN_GIFT_LIST_MSG = 1250;
    static constexpr std::int16_t CS_CHAIN_GIFT_RECEIVE_MSG = 1251;
    static constexpr std::int16_t SC_CHAIN_GIFT_RECEIVE_MSG = 1252;

    // Two server codes without a request come first; the awaited requests are 1262 and 1264.
    static constexpr std::int16_t SC_OPEN_SERVER_LIST_MSG = 1260;
    static constexpr std::int16_t SC_OPEN_SERVER_DETAIL_MSG = 1261;
    static constexpr std::int16_t CS_OPEN_SERVER_RECEIVE_MSG = 1262;
    static constexpr std::int16_t SC_OPEN_SERVER_RECEIVE_MSG = 1263;
    static constexpr std::int16_t CS_OPEN_SERVER_END_REWARD_MSG = 1264;
    static constexpr std::int16_t SC_OPEN_SERVER_END_REWARD_MSG = 1265;

    // TALNET is the spelling in all four names here and in AwaitedRequests, so a search has to use
    // it. Both requests are awaited.
    static constexpr std::int16_t CS_OPEN_TALNET_MSG = 1270;
    static constexpr std::int16_t SC_OPEN_TALNET_MSG = 1271;
    static constexpr std::int16_t CS_TALNET_RESET_MSG = 1272;
    static constexpr std::int16_t SC_TALNET_RESET_MSG = 1273;

    // Has no request, which puts the awaited CS_TEAM_SET_MSG on the odd 1281.
    static constexpr std::int16_t SC_TEAM_LIST_MSG = 1280;
    static constexpr std::int16_t CS_TEAM_SET_MSG = 1281;
    static constexpr std::int16_t SC_TEAM_SET_MSG = 1282;

    // Seven pairs run without a gap from here to 1303, all with even, awaited requests. They cross
    // 1300, so a round hundred doesn't mark the start of a block.
    static constexpr std::int16_t CS_TANK_RESET_LEVEL_MSG = 1290;
    static constexpr std::int16_t SC_TANK_RESET_LEVEL_MSG = 1291;
    static constexpr std::int16_t CS_EQUIP_ONCE_PUT_MSG = 1292;
    static constexpr std::int16_t SC_EQUIP_ONCE_PUT_MSG = 1293;
    static constexpr std::int16_t CS_EQUIP_ONCE_DROP_MSG = 1294;
    static constexpr std::int16_t SC_EQUIP_ONCE_DROP_MSG = 1295;
    static constexpr std::int16_t CS_EQUIP_UP_QUALITY_MSG = 1296;
    static constexpr std::int16_t SC_EQUIP_UP_QUALITY_MSG = 1297;
    static constexpr std::int16_t CS_EQUIP_PROPERTY_LOCK_MSG = 1298;
    static constexpr std::int16_t SC_EQUIP_PROPERTY_LOCK_MSG = 1299;
    static constexpr std::int16_t CS_EQUIP_BAPTIZE_MSG = 1300;
    static constexpr std::int16_t SC_EQUIP_BAPTIZE_MSG = 1301;
    // A request in its own right despite the ACK: it goes to the server, is awaited and has the
    // answer 1303. The answer to CS_EQUIP_BAPTIZE_MSG is 1301.
    static constexpr std::int16_t CS_EQUIP_BAPTIZE_ACK_MSG = 1302;
    static constexpr std::int16_t SC_EQUIP_BAPTIZE_ACK_MSG = 1303;

    // Here the list has a request, unlike the stage, tank and item lists from 1102 to 1104. All
    // three requests of the block are awaited.
    static constexpr std::int16_t CS_DUNGEON_LIST_MSG = 1310;
    static constexpr std::int16_t SC_DUNGEON_LIST_MSG = 1311;
    static constexpr std::int16_t CS_DUNGEON_SWEEP_MSG = 1312;
    static constexpr std::int16_t SC_DUNGEON_SWEEP_MSG = 1313;
    static constexpr std::int16_t CS_DUNGEON_STAR_LIST_MSG = 1314;
    static constexpr std::int16_t SC_DUNGEON_STAR_LIST_MSG = 1315;

    // Eleven pairs fill 1320 to 1341, each with an even, awaited request. The block runs on past
    // 1330 and 1340, so the tens don't separate blocks either.
    static constexpr std::int16_t CS_ARENA_MEMBER_LIST_MSG = 1320;
    static constexpr std::int16_t SC_ARENA_MEMBER_LIST_MSG = 1321;
    static constexpr std::int16_t CS_ARENA_RIVAL_LIST_MSG = 1322;
    static constexpr std::int16_t SC_ARENA_RIVAL_LIST_MSG = 1323;
    static constexpr std::int16_t CS_ARENA_REVENGE_MSG = 1324;
    static constexpr std::int16_t SC_ARENA_REVENGE_MSG = 1325;
    // Not to be mixed up with CS_CHALLENGE_MSG at 1110: both are awaited, but the answers are 1327
    // here and 1111 there.
    static constexpr std::int16_t CS_ARENA_CHALLENGE_MSG = 1326;
    static constexpr std::int16_t SC_ARENA_CHALLENGE_MSG = 1327;
    static constexpr std::int16_t CS_ARENA_REPORT_MSG = 1328;
    static constexpr std::int16_t SC_ARENA_REPORT_MSG = 1329;
    static constexpr std::int16_t CS_ARENA_SET_DEFENSE_MSG = 1330;
    static constexpr std::int16_t SC_ARENA_SET_DEFENSE_MSG = 1331;
    static constexpr std::int16_t CS_ARENA_MEMBER_INFO_MSG = 1332;
    static constexpr std::int16_t SC_ARENA_MEMBER_INFO_MSG = 1333;
    static constexpr std::int16_t CS_ARENA_RECORD_MSG = 1334;
    static constexpr std::int16_t SC_ARENA_RECORD_MSG = 1335;
    static constexpr std::int16_t CS_ARENA_BUY_CHALLENGE_MSG = 1336;
    static constexpr std::int16_t SC_ARENA_BUY_CHALLENGE_MSG = 1337;
    static constexpr std::int16_t CS_ARENA_REWARD_LIST_MSG = 1338;
    static constexpr std::int16_t SC_ARENA_REWARD_LIST_MSG = 1339;
    static constexpr std::int16_t CS_ARENA_REWARD_RECEIVE_MSG = 1340;
    static constexpr std::int16_t SC_ARENA_REWARD_RECEIVE_MSG = 1341;

    // The only client code above zero that has no server code one higher. It is not in
    // AwaitedRequests; an entry there would mean waiting for an answer that has no code.
    static constexpr std::int16_t CS_FOLLOW_FB = 1400;

    // Has no request; the awaited request of this block is 1411, answered by 1412.
    static constexpr std::int16_t SC_SEVEN_ACTIVITY_LIST_MSG = 1410;
    static constexpr std::int16_t CS_SEVEN_ACTIVITY_RECEIVE_MSG = 1411;
    static constexpr std::int16_t SC_SEVEN_ACTIVITY_RECEIVE_MSG = 1412;

    // Arranged like the block at 1410, though GIFT appears only in the name of this code and not
    // in those of the pair.
    static constexpr std::int16_t SC_FIRST_PAY_GIFT_LIST_MSG = 1420;
    static constexpr std::int16_t CS_FIRST_PAY_RECEIVE_MSG = 1421;
    static constexpr std::int16_t SC_FIRST_PAY_RECEIVE_MSG = 1422;

    // Both fund requests are awaited, the one for the list as well as the one to receive.
    static constexpr std::int16_t CS_FUND_LIST_MSG = 1430;
    static constexpr std::int16_t SC_FUND_LIST_MSG = 1431;
    static constexpr std::int16_t CS_FUND_RECEIVE_MSG = 1432;
    static constexpr std::int16_t SC_FUND_RECEIVE_MSG = 1433;

    // Again a code without a request before a single awaited pair, 1451 and 1452.
    static constexpr std::int16_t SC_ONLINE_REWARD_LIST_MSG = 1450;
    static constexpr std::int16_t CS_ONLINE_REWARD_RECEIVE_MSG = 1451;
    static constexpr std::int16_t SC_ONLINE_REWARD_RECEIVE_MSG = 1452;

    // All three requests of this block are awaited, and its pairs fill 1460 to 1465.
    static constexpr std::int16_t CS_PERIOD_GIFT_LIST_MSG = 1460;
    static constexpr std::int16_t SC_PERIOD_GIFT_LIST_MSG = 1461;
    static constexpr std::int16_t CS_PERIOD_GIFT_CHOOSE_MSG = 1462;
    static constexpr std::int16_t SC_PERIOD_GIFT_CHOOSE_MSG = 1463;
    static constexpr std::int16_t CS_PERIOD_GIFT_RECEIVE_FREE_MSG = 1464;
    static constexpr std::int16_t SC_PERIOD_GIFT_RECEIVE_FREE_MSG = 1465;

    // The three gift codes from here to 1491 have no requests. 1490 and 1491 are neighbours
    // without being request and answer.
    static constexpr std::int16_t SC_TANK_GIFT_MSG = 1480;
    static constexpr std::int16_t SC_PUSH_GIFT_LIST_MSG = 1490;
    static constexpr std::int16_t SC_PUSH_GIFT_MSG = 1491;

    // Three pairs fill 1500 to 1505, and all three requests are awaited.
    static constexpr std::int16_t CS_LIMIT_TIME_LIST_MSG = 1500;
    static constexpr std::int16_t SC_LIMIT_TIME_LIST_MSG = 1501;
    static constexpr std::int16_t CS_NEW_HELP_LIST_MSG = 1502;
    static constexpr std::int16_t SC_NEW_HELP_LIST_MSG = 1503;
    static constexpr std::int16_t CS_NEW_HELP_RECEIVE_MSG = 1504;
    static constexpr std::int16_t SC_NEW_HELP_RECEIVE_MSG = 1505;

    // Both month card requests are awaited, with the answers 1521 and 1523.
    static constexpr std::int16_t CS_MONTH_CARD_LIST_MSG = 1520;
    static constexpr std::int16_t SC_MONTH_CARD_LIST_MSG = 1521;
    static constexpr std::int16_t CS_MONTH_CARD_RECEIVE_MSG = 1522;
    static constexpr std::int16_t SC_MONTH_CARD_RECEIVE_MSG = 1523;

    // These are the highest codes, well under the 32767 that an int16_t can hold. AwaitedRequests
    // ends with the same two requests, so an awaited one with a higher code goes at its end.
    static constexpr std::int16_t CS_AVATAR_LIST_MSG = 1530;
    static constexpr std::int16_t SC_AVATAR_LIST_MSG = 1531;
    static constexpr std::int16_t CS_AVATAR_SET_MSG = 1532;
    static constexpr std::int16_t SC_AVATAR_SET_MSG = 1533;

    /// The requests whose answer the client waits for, under a time-out and the waiting mask; in order of value.
    static constexpr std::array AwaitedRequests = {
        CS_CHALLENGE_MSG,
        CS_BATTLE_REPORT_MSG,
        CS_BATTLE_EXTRA_VIDEO_MSG,
        CS_TANK_UP_LEVEL_MSG,
        CS_TANK_UP_STAR_MSG,
        CS_EQUIP_STRENGTHEN_MSG,
        CS_EQUIP_MOVE_MSG,
        CS_USE_CHOOSE_ITEM_MSG,
        CS_HOOK_ITEM_SHOW_MSG,
        CS_USE_HOOK_ITEM_MSG,
        CS_EQUIP_RESOLVE_MSG,
        CS_EQUIP_RESOLVE_SHOW_MSG,
        CS_HOOK_SHOW_MSG,
        CS_HOOK_RECEIVE_REWARD_MSG,
        CS_HOOK_ADD_TANK_MSG,
        CS_EMAIL_READ_MSG,
        CS_EMAIL_ONCE_RECEIVE_MSG,
        CS_EMAIL_RECEIVE_MSG,
        CS_EMAIL_ONCE_DEL_MSG,
        CS_TASK_RECEIVE_MSG,
        CS_TASK_EXP_RECEIVE_MSG,
        CS_GUIDE_MSG,
        CS_BUY_BATTLE_PASS_LEVEL_MSG,
        CS_RECEIVE_BATTLE_PASS_LEVEL_MSG,
        CS_EXTRA_BATTLE_PASS_MSG,
        CS_SIGN_REWARD_MSG,
        CS_SIGN_ONCE_MSG,
        CS_NEW_SIGN_RECEIVE_MSG,
        CS_TURNTABLE_DETAIL_MSG,
        CS_TURNTABLE_MSG,
        CS_OPEN_BOX_MSG,
        CS_PAY_MSG,
        CS_CHAIN_GIFT_RECEIVE_MSG,
        CS_OPEN_SERVER_RECEIVE_MSG,
        CS_OPEN_SERVER_END_REWARD_MSG,
        CS_OPEN_TALNET_MSG,
        CS_TALNET_RESET_MSG,
        CS_TEAM_SET_MSG,
        CS_TANK_RESET_LEVEL_MSG,
        CS_EQUIP_ONCE_PUT_MSG,
        CS_EQUIP_ONCE_DROP_MSG,
        CS_EQUIP_UP_QUALITY_MSG,
        CS_EQUIP_PROPERTY_LOCK_MSG,
        CS_EQUIP_BAPTIZE_MSG,
        CS_EQUIP_BAPTIZE_ACK_MSG,
        CS_DUNGEON_LIST_MSG,
        CS_DUNGEON_SWEEP_MSG,
        CS_DUNGEON_STAR_LIST_MSG,
        CS_ARENA_MEMBER_LIST_MSG,
        CS_ARENA_RIVAL_LIST_MSG,
        CS_ARENA_REVENGE_MSG,
        CS_ARENA_CHALLENGE_MSG,
        CS_ARENA_REPORT_MSG,
        CS_ARENA_SET_DEFENSE_MSG,
        CS_ARENA_MEMBER_INFO_MSG,
        CS_ARENA_RECORD_MSG,
        CS_ARENA_BUY_CHALLENGE_MSG,
        CS_ARENA_REWARD_LIST_MSG,
        CS_ARENA_REWARD_RECEIVE_MSG,
        CS_SEVEN_ACTIVITY_RECEIVE_MSG,
        CS_FIRST_PAY_RECEIVE_MSG,
        CS_FUND_LIST_MSG,
        CS_FUND_RECEIVE_MSG,
        CS_ONLINE_REWARD_RECEIVE_MSG,
        CS_PERIOD_GIFT_LIST_MSG,
        CS_PERIOD_GIFT_CHOOSE_MSG,
        CS_PERIOD_GIFT_RECEIVE_FREE_MSG,
        CS_LIMIT_TIME_LIST_MSG,
        CS_NEW_HELP_LIST_MSG,
        CS_NEW_HELP_RECEIVE_MSG,
        CS_MONTH_CARD_LIST_MSG,
        CS_MONTH_CARD_RECEIVE_MSG,
        CS_AVATAR_LIST_MSG,
        CS_AVATAR_SET_MSG,
    };
};

} // namespace Protocol
