/*
 * Checks the texts of the loading screen by sending it progress by hand, and the choice of its
 * tips by language. The fixture leaves the start-up waiting at the privacy panel, so that the
 * figures on the screen are those the test has sent.
 */
#include "engine/core/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UIProbe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/resources/download/UpdateSignals.h"
#include "framework/ui/UIManager.h"
#include "presentation/loading/LoadingLanguageManager.h"
#include "shell/game/GameCommandEvent.h"
#include "tests/support/game/RunningGame.h"

#include <set>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

/// The start-up is held at its question about privacy, with the loading screen behind.
struct LoadingScreen : RunningGame {
    LoadingScreen() {
        Start();
        AwaitPanel("prefab_UIPrivacyPolicy");
    }

    static std::vector<std::string> TextsOnceSettled() {
        Loop::Frames(30);
        return UIProbe::Texts("UILoading");
    }
};

TEST_F(LoadingScreen, ShowsAPercentageOrTheSizesOfADownload) {
    constexpr float Megabyte = 1024 * 1024;
    // Sizes go in as bytes and come out in units of 1024 * 1024, with two decimals and the
    // thousands set apart.
    InjectorFactory::ToSingleton<ResBundleDonwloadProgressSignal>()->Dispatch(5 * Megabyte, 1234.5f * Megabyte);
    EXPECT_THAT(TextsOnceSettled(), ElementsAre("TARN", "Fetching the latest supplies…", "5.00MB / 1,234.50MB"));

    // A share of 0.5 shows as 60 and 1.0 as 100, so the figure is not simply the share in percent.
    // The sign is a text of its own.
    Events().Dispatch(GameCommandEvent::GameLoadingEvent, 0.5f);
    EXPECT_THAT(TextsOnceSettled(), ElementsAre("TARN", "Warming up the engines…", "60", "%"));
    Events().Dispatch(GameCommandEvent::GameLoadingEvent, 1.0f);
    EXPECT_THAT(TextsOnceSettled(), ElementsAre("TARN", testing::EndsWith("."), "100", "%"));
}

TEST_F(LoadingScreen, DrawsEveryTipButTheReservedOnesInThePlayersLanguage) {
    std::set<std::string> drawn, expected;
    for (int draw = 0; draw < 500; ++draw)
        drawn.insert(LoadingLanguageManager::Random());
    for (int id = 1; !LoadingLanguageManager::Get(id).empty(); ++id)
        expected.insert(LoadingLanguageManager::Get(id));
    // The sets must be equal: 500 draws have to bring up every tip numbered from 1 to the first
    // gap, and none beyond it.
    EXPECT_EQ(drawn, expected);

    LoadingLanguageManager::Release();
    // French gets the English tip. The release comes once, before both languages, so the second
    // change has to take effect without another.
    for (const auto& [language, tip] :
         {std::pair("ChineseSimplified", "正在预热引擎…"), {"French", "Warming up the engines…"}}) {
        UPlayerPrefs::SetString(PrefsConst::User_Language, language);
        EXPECT_EQ(LoadingLanguageManager::Get(513), tip);
    }
}

} // namespace
