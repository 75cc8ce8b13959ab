/*
 * Binds a protobuf reward message to the script type system under the name RewardInfo. Field
 * access, comparison, hashing, printing and encoding work on the wrapped Message, so scripts need
 * no protobuf calls of their own. ListOf turns messages held by native code into such wrappers.
 */
#include "battle/state/ScriptRewardInfo.h"

#include "engine/core/Describe.h"

using namespace Engine;

// Equals tests the pointer before it reads the other message, so a null argument compares as
// false. The two MergeFrom overloads differ by argument: another reward, or a string of encoded
// bytes.
void ScriptRewardInfo::Describe(TypeBuilder<ScriptRewardInfo>& type) {
    using Self = ScriptRewardInfo;
    // The braces make each constant a plain int and refuse to compile a value that doesn't fit.
    type.Name("RewardInfo")
        .Constant("RewardIdFieldNumber", int{Protocol::RewardInfo::kRewardIdFieldNumber})
        .Constant("RewardNumFieldNumber", int{Protocol::RewardInfo::kRewardNumFieldNumber})
        .Property(
            "RewardId", [](const Self& self) { return self.Message.rewardid(); },
            [](Self& self, int id) { self.Message.set_rewardid(id); })
        .Property(
            "RewardNum", [](const Self& self) { return self.Message.rewardnum(); },
            [](Self& self, int count) { self.Message.set_rewardnum(count); })
        .Static("New", [] { return Self(); })
        .Method("Clone", [](const Self& self) { return self; })
        .Method("Equals", [](const Self& self,
                             const Self* other) { return other && Protocol::Equals(self.Message, other->Message); })
        .Method("GetHashCode", [](const Self& self) { return Protocol::GetHashCode(self.Message); })
        .Method("ToString", [](const Self& self) { return Protocol::ToString(self.Message); })
        .Method("CalculateSize",
                [](const Self& self) { return static_cast<int>(Protocol::CalculateSize(self.Message)); })
        // Scripts have no streams: the wire form comes and goes as a string.
        .Method("WriteTo", [](const Self& self) { return Protocol::Encode(self.Message); })
        .Method("MergeFrom", [](Self& self, const Self& other) { Protocol::MergeFrom(self.Message, other.Message); })
        .Method("MergeFrom",
                [](Self& self, const std::string& bytes) { return Protocol::MergeFrom(self.Message, bytes); });
}

// Copies the messages in order, so the result doesn't depend on the lifetime of the input.
std::vector<ScriptRewardInfo> ScriptRewardInfo::ListOf(const std::vector<Protocol::RewardInfo>& rewards) {
    std::vector<ScriptRewardInfo> list;
    for (const Protocol::RewardInfo& reward : rewards)
        list.push_back({reward});
    return list;
}
