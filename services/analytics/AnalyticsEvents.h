#pragma once

// The catalogue: `EVENT(name, keys...)` for every event, spelled as the back ends expect it, slips included.
// `GameAnalyze` makes an operation and its script binding of each line.

// clang-format off
#define ANALYTICS_EVENTS(EVENT) \
    EVENT(userBase, packName, country, phoneModel, phoneLanguage, phoneSystem, installChannel, campaignID, channel) \
    EVENT(userLogin, orRelogin) \
    EVENT(userLevelup) \
    EVENT(getItem, remainDiamond, remainCoin, itemID, itemCount, itemType, itemColor, source, orderNum, sourceMark) \
    EVENT(costItem, remainDiamond, remainCoin, itemID, itemCount, lastCount, itemType, itemColor, source, \
          sourceMark) \
    EVENT(iapClick, iapID) \
    EVENT(iapRequest, iapID, orderNum) \
    EVENT(iapFail, iapID, reason) \
    EVENT(iapSuccess, iapID, price, orderNum, orSandBox) \
    EVENT(iapProcess, iapID, orderNum) \
    EVENT(iapProcessFail, iapID, orderNum, reason) \
    EVENT(adButtonShow, EnterID) \
    EVENT(adButtonClick, EnterID, isAdReady, remainDiamond, remainCoin, remainEnergy) \
    EVENT(adShow, EnterID, isAdSuccess, adPlatform, placeID) \
    EVENT(adShowResult, EnterID, isReward, adPlatform, placeID, awardData) \
    EVENT(battlePass, season, seasonDay, bpType, awardLv, awardType, awardData) \
    EVENT(coinTurnTable, tableLv, tableLvEnd, remainTimes, costDiamond, purchaseType, coinCount) \
    EVENT(hangUp, receiveType, duration, sourceMark) \
    EVENT(hangUpQuickly, todayTimes, sourceMark) \
    EVENT(openShop) \
    EVENT(chainPackage, remainDiamond, remainCoin, startTime, groupID, orderID, awardData) \
    EVENT(sevenDay, activityDay, taskID, sourceMark) \
    EVENT(sign, signDaya, awardData) \
    EVENT(mainlineEnter, tankData, equipData, attrData, stageID, orRC, skillPoolLv, stageMark) \
    EVENT(mainlinePass, tankData, equipData, attrData, stageID, orRC, skillPoolLv, stageLevel, result, reviveATimes, \
          reviveCTimes, reviveSTimes, duration, stageMark) \
    EVENT(mainlineLevelEnter, tankData, equipData, attrData, stageID, stageLevel, orRC, skillPoolLv, stageMark) \
    EVENT(mainlineLevelPass, tankData, equipData, attrData, stageID, stageLevel, orRC, skillPoolLv, result, \
          reviveATimes, reviveCTimes, reviveSTimes, duration, hpStart, hpEnd, contorlTimes, beHitData, battleData, \
          avgFrameRate, stageMark) \
    EVENT(stageEnter, tankData, equipData, attrData, stageID, skillPoolLv, stageMark) \
    EVENT(stagePass, tankData, equipData, attrData, stageID, stageLevel, skillPoolLv, result, starRate, boxCount, \
          killCount, reviveATimes, reviveCTimes, reviveSTimes, duration, hpStart, hpEnd, contorlTimes, beHitData, \
          ownBattleData, avgFrameRate, stageMark) \
    EVENT(arenaEnter, tankData, equipData, attrData, targetUid, ownPoint, targetPoint, ownPower, targetPower, type, \
          arenaMark) \
    EVENT(arenaPass, targetUid, ownPoint, targetPoint, ownPower, targetPower, ownBattleData, targetBattleData, \
          result, arenaMark, ownPointChange, targetPointChange, type, ownRank, targetRank) \
    EVENT(saoDang, stageID, times) \
    EVENT(guideFunction, guideID, guideStep, action, duration) \
    EVENT(guide, stepID, duration) \
    EVENT(Revive, stageType, stageID, stageLevel, times, reviveType, stageMark) \
    EVENT(tankDeath, stageType, stageID, stageLevel, tankID, stageMark) \
    EVENT(buffSelected, stageType, stageID, stageLevel, times, stageMark, skillPoolLv, randBuff_1, randBuff_2, \
          randBuff_3, buffSelected) \
    EVENT(npcSkillShop, stageType, stageID, stageLevel, stageMark, randBuff_1, randBuff_2, randBuff_3, randBuff_4, \
          randBuff_5, randBuff_6, ownCoin, costCoin, buffSelected_1, buffSelected_2, buffSelected_3, buffSelected_4) \
    EVENT(npcSkillMaster, stageType, stageID, stageLevel, stageMark, buff, orGot) \
    EVENT(npcSkillAngel, stageType, stageID, stageLevel, stageMark, randBuff_1, randBuff_2, buffSelected) \
    EVENT(npcSkillDemon, stageType, stageID, stageLevel, stageMark, buff, orGot) \
    EVENT(openTankChest, remainDiamond, remainCoin, openType, sourceMark) \
    EVENT(openEquipChest, remainDiamond, remainCoin, openType, sourceMark) \
    EVENT(connectLoginServer) \
    EVENT(connectLoginServerResult, orSuccess, failReason, duration) \
    EVENT(connectGameServer) \
    EVENT(connectGameServerResult, stepID, duration) \
    EVENT(connectGameServerErrorCode, errorCode) \
    ANALYTICS_MILESTONES(EVENT)

/// Events without keys. The scripts decide when a milestone is reached, and see to it that it is sent once.
#define ANALYTICS_MILESTONES(EVENT) \
    EVENT(e_Diamond0_24h) EVENT(e_Diamond50_24h) EVENT(e_Diamond200_24h) EVENT(e_Diamond300_24h) \
    EVENT(e_Diamond500_24h) EVENT(e_Diamond50_72h) EVENT(e_Diamond200_72h) EVENT(e_Diamond300_72h) \
    EVENT(e_Diamond500_72h) EVENT(e_Openequipmentchest2_24h) EVENT(e_Openequipmentchest5_72h) \
    EVENT(e_Opentankchest2_24h) EVENT(e_Opentankchest5_72h) EVENT(e_Passworld1_24h) EVENT(e_Passworld2_24h) \
    EVENT(e_Passworld3_24h) EVENT(e_Passworld4_24h) EVENT(e_Passworld5_24h) EVENT(e_Passworld1_72h) \
    EVENT(e_Passworld2_72h) EVENT(e_Passworld3_72h) EVENT(e_Passworld4_72h) EVENT(e_Passworld5_72h) \
    EVENT(e_Tanklevel5_24h) EVENT(e_Tanklevel10_24h) EVENT(e_Tanklevel15_24h) EVENT(e_Tanklevel20_24h) \
    EVENT(e_Tanklevel5_72h) EVENT(e_Tanklevel10_72h) EVENT(e_Tanklevel15_72h) EVENT(e_Tanklevel20_72h) \
    EVENT(e_Tanklevel30_72h) EVENT(e_Achievement5_24h) EVENT(e_Achievement10_24h) EVENT(e_Achievement10_72h) \
    EVENT(e_Achievement20_72h) EVENT(e_BattlePass2_24h) EVENT(e_BattlePass3_24h) EVENT(e_BattlePass3_72h) \
    EVENT(e_BattlePass5_72h) EVENT(e_UseLife40_24h) EVENT(e_UseLife100_24h) EVENT(e_UseLife150_24h) \
    EVENT(e_WatchAd2_24h) EVENT(e_WatchAd3_24h) EVENT(e_WatchAd5_24h) EVENT(e_WatchAd7_24h) EVENT(e_WatchAd9_24h) \
    EVENT(e_WatchAd5_72h) EVENT(e_WatchAd10_72h) EVENT(e_WatchAd15_72h) EVENT(e_WatchAd20_72h)
// clang-format on
