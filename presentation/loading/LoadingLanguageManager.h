#pragma once

#include "engine/core/Asset.h"

#include <string>
#include <vector>

/// One tip of the loading screen, in both languages.
struct LoadingLanguageInfo {
    static void Describe(Engine::TypeBuilder<LoadingLanguageInfo>& type);

    int Id = 0;
    std::string ChineseSimplified;
    std::string English;
};

/// The built-in resource "LoadingLanguageData". The language tables can't serve: they are among what is being loaded.
class LoadingLanguageData final : public Engine::Asset {
public:
    static void Describe(Engine::TypeBuilder<LoadingLanguageData>& type);

    std::vector<LoadingLanguageInfo> Dict;
};

/// The loading screen's tips in the player's language. It loads them on first use.
class LoadingLanguageManager {
public:
    static constexpr int DownloadingTip = 512;
    static constexpr int StartingTip = 513;

    /// Empty for an unknown id.
    static std::string Get(int id);
    /// Any tip but those that are kept for an occasion (512 to 516); empty when there is none.
    static std::string Random();
    /// Forgets the tips until the next use.
    static void Release();
};
