/*
 * Checks from Lua that RewardInfo and RewardInfoList behave as messages and as a list. All of it
 * runs in one script, so the first failed `assert` ends the test.
 */
#include "engine/script/ScriptState.h"
#include "framework/network/NetworkTypes.h"

#include <gtest/gtest.h>

namespace {

TEST(RewardInfo, ScriptsUseRewardsAndTheirList) {
    LumoFramework::RegisterNetworkTypes();
    Engine::ScriptState scripts(std::make_shared<Engine::ScriptFileReader>());
    scripts.PublishClasses();
    // Field 1 with value 1 and field 2 with value 100 encode as 8 1 16 100, four bytes; a lone 8
    // is a tag without its value and fails. The list counts from 0, but ToArray gives a Lua table
    // that counts from 1. It goes from 3, 1 to 3, 1, 2 by the insertion and to 1, 2, 3 by the
    // sort. It holds the objects themselves, so a change through Get(0) shows in `coins`, while
    // Remove goes by equal content.
    EXPECT_NO_THROW(scripts.DoString(R"(
        local Proto = Com.Orvanta.Online.Message.Proto
        local function Reward(id, num)
            local reward = Proto.RewardInfo.New()
            reward.RewardId, reward.RewardNum = id, num
            return reward
        end

        local coins = Reward(1, 100)
        assert(coins:WriteTo() == "\8\1\16\100" and coins:CalculateSize() == 4)
        assert(tostring(coins) == '{"rewardId":1,"rewardNum":100}')
        assert(Proto.RewardInfo.Parser:ParseFrom(coins:WriteTo()):Equals(coins) and not coins:Equals(nil))
        assert(not pcall(coins.MergeFrom, coins:Clone(), "\8"))
        assert(Proto.RewardInfo.Descriptor.Fields.rewardNum == Proto.RewardInfo.RewardNumFieldNumber)

        local list = Proto.RewardInfoList.New()
        list:Add(Reward(3, 1))
        list:Add(coins)
        list:Insert(2, Reward(2, 5))
        list:Sort(function(a, b) return a.RewardId - b.RewardId end)
        list:Get(0).RewardNum = 7
        assert(coins.RewardNum == 7)
        assert(list:Find(function(reward) return reward.RewardNum == 5 end).RewardId == 2)
        assert(list:Remove(Reward(2, 5)) and list.Count == 2 and list:ToArray()[2].RewardId == 3)
        assert(not pcall(list.Get, list, 2) and not pcall(list.Add, list, nil))
        list[1] = Reward(9, 1)
        assert(list[0].RewardNum == 7 and list[1].RewardId == 9 and not pcall(function() return list[2] end))

        assert(LumoFramework.ErrorConstants.BATTLE_REPORT_ERROR == 600152)
    )"));
}

} // namespace
