/*
 * Serves loading tips from one built-in asset, held in file-level state that the static methods
 * share. Get and Random both call Load first, so callers need no set-up; Random draws an id and
 * passes it to Get for the text.
 */
#include "presentation/loading/LoadingLanguageManager.h"

#include "engine/assets/BuiltIn.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include "framework/ui/LanguageManager.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int FirstReservedTip = 512;
constexpr int LastReservedTip = 516;

std::shared_ptr<const LoadingLanguageData> s_LanguageData;
/// The ids that chance may draw.
std::vector<int> s_Keys;

// Does nothing once the asset is held. After a failed load the pointer is still null, so the next
// call tries again.
void Load() {
    if (s_LanguageData)
        return;
    s_LanguageData = BuiltIn::Load<LoadingLanguageData>("LoadingLanguageData");
    if (!s_LanguageData)
        return;
    for (const LoadingLanguageInfo& tip : s_LanguageData->Dict)
        if (tip.Id < FirstReservedTip || tip.Id > LastReservedTip)
            s_Keys.push_back(tip.Id);
}

} // namespace

void LoadingLanguageInfo::Describe(TypeBuilder<LoadingLanguageInfo>& type) {
    type.Field("Id", &LoadingLanguageInfo::Id)
        .Field("ChineseSimplified", &LoadingLanguageInfo::ChineseSimplified)
        .Field("English", &LoadingLanguageInfo::English);
}

void LoadingLanguageData::Describe(TypeBuilder<LoadingLanguageData>& type) {
    type.Base<Asset>().Field("Dict", &LoadingLanguageData::Dict);
}

std::string LoadingLanguageManager::Get(int id) {
    Load();
    if (!s_LanguageData)
        return {};
    const auto tip = std::ranges::find(s_LanguageData->Dict, id, &LoadingLanguageInfo::Id);
    if (tip == s_LanguageData->Dict.end())
        return {};
    // Any language but simplified Chinese gets the English text.
    return LanguageManager::LanguageType() == "ChineseSimplified" ? tip->ChineseSimplified : tip->English;
}

std::string LoadingLanguageManager::Random() {
    Load();
    if (s_Keys.empty())
        return {};
    // A decoration: a battle's chances mustn't depend on how the game was loaded.
    const int drawn = Engine::Random::Decoration::Range(0, static_cast<int>(s_Keys.size()));
    return Get(s_Keys[static_cast<std::size_t>(drawn)]);
}

// Both must go together: if the ids stayed, the next Load would append them a second time.
void LoadingLanguageManager::Release() {
    s_LanguageData.reset();
    s_Keys.clear();
}
