/*
 * Gives scripts a list of shared rewards with the usual operations for access, search and sorting.
 * Two checks carry the rest: `Present` keeps nil out, so that the searches may dereference each
 * element, and `At` turns an index into an iterator or throws. Searches and sorting call back into
 * scripts and therefore run on copies of the vector, which share the rewards themselves.
 */
#include "framework/network/RewardInfoList.h"

#include "engine/core/Describe.h"
#include "protocol/ItemList.pb.h"

#include <algorithm>

namespace LumoFramework {
namespace {

using Reward = std::shared_ptr<Protocol::RewardInfo>;
using Match = Engine::Callback<bool(Reward)>;

// Returns its argument, so that the check fits inside the expression that stores the reward.
const Reward& Present(const Reward& reward) {
    if (!reward)
        throw std::invalid_argument("A list of rewards can't hold nil");
    return reward;
}

/// `last` is the highest index that is allowed.
auto At(RewardInfoList& list, int index, std::ptrdiff_t last) {
    // With three rewards, `Get` allows 0 to 2, and `Insert` allows 3 as well, which appends. For
    // an empty list the signed size makes `last` -1, so `Get` refuses every index.
    if (index < 0 || index > last)
        throw std::out_of_range("Index " + std::to_string(index) + " is outside the list of rewards");
    return list.Items.begin() + index;
}

auto At(RewardInfoList& list, int index) {
    return At(list, index, std::ssize(list.Items) - 1);
}

Reward Get(RewardInfoList& list, int index) {
    return *At(list, index);
}

void Set(RewardInfoList& list, int index, const Reward& reward) {
    *At(list, index) = Present(reward);
}

// Whatever calls a script works on a copy, since the script may change the list.

int FindIndex(const RewardInfoList& list, const Match& match) {
    const std::vector<Reward> items = list.Items;
    const auto found = std::ranges::find_if(items, match);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

Reward Find(const RewardInfoList& list, const Match& match) {
    for (const Reward& reward : std::vector(list.Items))
        if (match(reward))
            return reward;
    return nullptr;
}

// Each reward goes in front of the first one that compares greater, so equal ones keep their
// order. With a comparison by difference, 3, 1, 2 grows as 3, then 1 3, then 1 2 3.
void Sort(RewardInfoList& list, const Engine::Callback<double(Reward, Reward)>& compare) {
    // Inserting by binary search stays inside the list even when the script's comparison contradicts itself.
    std::vector<Reward> sorted;
    for (const Reward& reward : std::vector(list.Items))
        sorted.insert(
            std::ranges::partition_point(sorted, [&](const Reward& other) { return compare(other, reward) <= 0; }),
            reward);
    // Replaced only at the end: an exception from the comparison leaves the list as it was, and
    // changes that the script makes to it meanwhile are overwritten.
    list.Items = std::move(sorted);
}

int IndexOf(const RewardInfoList& list, const Reward& reward) {
    // Compares contents, not identity, and finds the first match. Nil matches nothing and gives
    // -1.
    return FindIndex(list, [&](const Reward& other) { return reward && Protocol::Equals(*reward, *other); });
}

bool Remove(RewardInfoList& list, const Reward& reward) {
    // Removes the first reward with equal contents, which may be another object than the one
    // passed in.
    const int index = IndexOf(list, reward);
    if (index >= 0)
        list.Items.erase(At(list, index));
    return index >= 0;
}

} // namespace

void RewardInfoList::Describe(Engine::TypeBuilder<RewardInfoList>& type) {
    using List = RewardInfoList;
    // `Capacity` can only grow: `reserve` ignores a value below the present one. `ToArray` returns
    // a copy of the vector, so adding to it doesn't change the list, though the rewards in it are
    // the same objects.
    type.Name("Com.Orvanta.Online.Message.Proto.RewardInfoList")
        .Property("Count", [](List& list) { return list.Items.size(); })
        .Property(
            "Capacity", [](List& list) { return list.Items.capacity(); },
            [](List& list, std::uint32_t capacity) { list.Items.reserve(capacity); })
        .Method("Get", &Get)
        .Method("[]", &Get)
        .Method("Set", &Set)
        .Method("[]=", &Set)
        .Method("Add", [](List& list, const Reward& reward) { list.Items.push_back(Present(reward)); })
        .Method("Insert",
                [](List& list, int index, const Reward& reward) {
                    list.Items.insert(At(list, index, std::ssize(list.Items)), Present(reward));
                })
        .Method("Remove", &Remove)
        .Method("RemoveAt", [](List& list, int index) { list.Items.erase(At(list, index)); })
        .Method("Clear", [](List& list) { list.Items.clear(); })
        .Method("Contains", [](List& list, const Reward& reward) { return IndexOf(list, reward) >= 0; })
        .Method("IndexOf", &IndexOf)
        .Method("Find", &Find)
        .Method("FindIndex", &FindIndex)
        .Method("Sort", &Sort)
        .Method("Reverse", [](List& list) { std::ranges::reverse(list.Items); })
        .Method("ToArray", [](List& list) { return list.Items; });
}

} // namespace LumoFramework
