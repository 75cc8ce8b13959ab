/*
 * Describes to the script engine the types that scripts meet when they use the network.
 * `NetworkManager` and `RewardInfoList` bring descriptions of their own, while those of
 * `RewardInfo`, its parser and the error ids are written here as lists of names with the C++ code
 * behind them. Both ways of reading a reward from bytes, the parser's and the reward's own
 * `MergeFrom`, share one function that throws on malformed input. `RegisterNetworkTypes` has to
 * run before scripts use any of these names.
 */
#include "framework/network/NetworkTypes.h"

#include "engine/core/Describe.h"
#include "framework/network/NetworkManager.h"
#include "framework/network/OpCodeConst.h"
#include "framework/network/RewardInfoList.h"
#include "protocol/ItemList.pb.h"

namespace LumoFramework {
namespace {

using Protocol::RewardInfo;

// Turns the failed result into an exception, since neither `ParseFrom` nor `MergeFrom` has a
// result that could tell a script of it.
void MergeBytes(RewardInfo& reward, std::string_view bytes) {
    if (!Protocol::MergeFrom(reward, bytes))
        throw std::runtime_error("The bytes are no valid RewardInfo");
}

/// What scripts get as `RewardInfo.Parser`.
struct RewardInfoParser {
    static void Describe(Engine::TypeBuilder<RewardInfoParser>& type) {
        type.Name("Com.Orvanta.Online.Message.Proto.RewardInfoParser")
            .Method("ParseFrom", [](RewardInfoParser&, std::string_view bytes) {
                // Starts from an empty reward that is returned only after a successful merge, so a
                // script never gets a half-read one from here.
                RewardInfo reward;
                MergeBytes(reward, bytes);
                return reward;
            });
    }
};

/// What scripts get as `RewardInfo.Descriptor`: a table with the names and the field numbers.
Engine::ValueMap RewardInfoDescriptor() {
    // `field(i)` counts the fields by their place in the declaration, while `number()` is the one
    // used on the wire. A first field that is declared with number 5 is found at index 0 and
    // listed as 5.
    const google::protobuf::Descriptor& type = *RewardInfo::descriptor();
    Engine::ValueMap fields;
    for (int i = 0; i < type.field_count(); ++i)
        fields.emplace_back(type.field(i)->name(), type.field(i)->number());
    return {{"Name", type.name()}, {"FullName", type.full_name()}, {"Fields", Engine::Value(fields)}};
}

void DescribeRewardInfo(Engine::TypeBuilder<RewardInfo>& type) {
    // `New` without an argument gets null and makes an empty reward; with one it makes a copy, as
    // `Clone` does. The second `Equals` answers for values that are no `RewardInfo`, so comparing
    // with them gives false. `int{...}` makes a plain int of the generated constant.
    type.Name("Com.Orvanta.Online.Message.Proto.RewardInfo")
        .Static("New", [](const RewardInfo* other) { return other ? *other : RewardInfo(); })
        .Constant("RewardIdFieldNumber", int{RewardInfo::kRewardIdFieldNumber})
        .Constant("RewardNumFieldNumber", int{RewardInfo::kRewardNumFieldNumber})
        .Constant("Parser", RewardInfoParser())
        .StaticProperty("Descriptor", &RewardInfoDescriptor)
        .Property("RewardId", &RewardInfo::rewardid, &RewardInfo::set_rewardid)
        .Property("RewardNum", &RewardInfo::rewardnum, &RewardInfo::set_rewardnum)
        .Method("Clone", [](RewardInfo& reward) { return reward; })
        .Method("Equals", [](RewardInfo& reward, RewardInfo& other) { return Protocol::Equals(reward, other); })
        .Method("Equals", [](RewardInfo&, const Engine::Value&) { return false; })
        .Method("GetHashCode", [](RewardInfo& reward) { return Protocol::GetHashCode(reward); })
        .Method("ToString", [](RewardInfo& reward) { return Protocol::ToString(reward); })
        .Method("CalculateSize", [](RewardInfo& reward) { return Protocol::CalculateSize(reward); })
        // Scripts have no streams: they get the bytes as the result.
        .Method("WriteTo", [](RewardInfo& reward) { return Protocol::Encode(reward); })
        .Method("MergeFrom", [](RewardInfo& reward, RewardInfo& other) { Protocol::MergeFrom(reward, other); })
        .Method("MergeFrom", &MergeBytes);
}

// Each name is spelt just like its C++ constant, odd spellings included, because scripts look it
// up by that string. The list is kept by hand: an id that is added to `ErrorConstants` is unknown
// to scripts until it is added here too.
void DescribeErrorConstants(Engine::TypeBuilder<ErrorConstants>& type) {
    type.Name("LumoFramework.ErrorConstants")
        .Constant("PARAM_ERROE", ErrorConstants::PARAM_ERROE)
        .Constant("ONLINE_MAX_PLAYER_COUNT", ErrorConstants::ONLINE_MAX_PLAYER_COUNT)
        .Constant("CHARACTER_NOT_ALTER", ErrorConstants::CHARACTER_NOT_ALTER)
        .Constant("MESSAGE_DECORD_ERROR", ErrorConstants::MESSAGE_DECORD_ERROR)
        .Constant("SERVER_CLOSE", ErrorConstants::SERVER_CLOSE)
        .Constant("CURRENT_STATE_ERROR_ACTION", ErrorConstants::CURRENT_STATE_ERROR_ACTION)
        .Constant("SERVER_INNER_ERROR", ErrorConstants::SERVER_INNER_ERROR)
        .Constant("SERVER_END", ErrorConstants::SERVER_END)
        .Constant("CLIENT_VERSION_LOWER", ErrorConstants::CLIENT_VERSION_LOWER)
        .Constant("NOT_KNOW_MESSAGE", ErrorConstants::NOT_KNOW_MESSAGE)
        .Constant("NOT_KNOW_HANDLER", ErrorConstants::NOT_KNOW_HANDLER)
        .Constant("ACCOUNT_CLOSE", ErrorConstants::ACCOUNT_CLOSE)
        .Constant("FUNCTION_LOCK", ErrorConstants::FUNCTION_LOCK)
        .Constant("CHECK_NEW_USER", ErrorConstants::CHECK_NEW_USER)
        .Constant("ILLEGAL_CHAT", ErrorConstants::ILLEGAL_CHAT)
        .Constant("FUNCTION_TEMP_CLOSE_", ErrorConstants::FUNCTION_TEMP_CLOSE_)
        .Constant("ACCOUNT_DEVICE_LOGIN", ErrorConstants::ACCOUNT_DEVICE_LOGIN)
        .Constant("BATTLE_REPORT_ERROR", ErrorConstants::BATTLE_REPORT_ERROR);
}

} // namespace

void RegisterNetworkTypes() {
    Engine::Register<NetworkManager, RewardInfoList>();
    // Scripts only meet instances of these, whose members are unknown until their descriptions have run.
    Engine::TypeOf<SocketWsClient>();
    Engine::TypeOf<IncommingMessage>();
    // `RewardInfo` is generated by the protobuf compiler, so its description can't be a member and
    // is passed as a function.
    Engine::Describe<RewardInfo>(DescribeRewardInfo);
    Engine::Describe<ErrorConstants>(DescribeErrorConstants);
}

} // namespace LumoFramework
