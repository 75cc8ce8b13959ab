/*
 * Runs the whole game inside a test against a local server. `Start` brings up the server, points
 * the game at it and loads the first scene; after that, frames pass when a test waits or asks for
 * them. `Await` is the base of the waiting steps: `AwaitPanel` and `Click` hand it a condition,
 * and it advances the loop until that holds. `TearDown` releases the modules.
 */
#include "tests/support/game/RunningGame.h"

#include "app/GameRooms.h"
#include "app/GameSetup.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/ui/UIProbe.h"
#include "engine/window/Screen.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "shell/game/IGameRooms.h"
#include "tests/support/TestContent.h"
#include "tests/support/game/TryClick.h"

#include <fmt/format.h>

#include <thread>

using namespace Engine;
using namespace LumoFramework;

void RunningGame::Start(bool tutorial) {
    setenv("LC_ALL", "en_US.UTF-8", 1);
    m_Server =
        std::make_unique<DevServer>(DevServer::Options{.ResourceFolder = System::DataFolder() / "served",
                                                       .PlayersFile = m_PlayersFile,
                                                       .Tutorial = tutorial,
                                                       .TablesFolder = TestContent::SourceFolder() / "content/tables",
                                                       .KeepRequests = true});
    m_Server->Start();
    UseServer(m_Server->Url());
    RegisterGameTypes();
    m_Prepare();
    // This check comes after `m_Prepare`, so rooms registered there are found and kept.
    if (!InjectorFactory::Find<IGameRooms>()) // a test may bring its own
        InstallGameRooms();
    ASSERT_TRUE(SceneLoader::Load("start"));
}

void RunningGame::StartAtHome() {
    // Consent has to be stored before `Start`, which already loads the first scene.
    UPlayerPrefs::SetBool("PrivacyPolicy", true);
    Start();
    AwaitPanel("prefab_UIHome");
}

// The condition is tested before the first frame, so one that already holds costs no game time. A
// time-out throws, which also ends the steps of the calling test.
void RunningGame::Await(const std::function<bool()>& condition, std::string_view what) {
    using namespace std::chrono;
    // Game time runs a few times faster than real time: enough for the server to beat every time-out.
    for (const auto end = steady_clock::now() + 20s; !condition(); std::this_thread::sleep_for(4ms)) {
        if (steady_clock::now() > end)
            throw std::runtime_error(fmt::format("Waited in vain for {0}. Errors:\n{1}\nOn the screen:\n{2}", what,
                                                 fmt::join(m_Log.Errors(), "\n"), fmt::join(UIProbe::Texts(), "\n")));
        Loop::Advance();
    }
}

void RunningGame::AwaitPanel(std::string_view name) {
    Await([name] { return UIManager::IsInit() && UIManager::GetUI(name); }, name);
}

// `TryClick` is both the test and the act: the first success ends the wait, so the element gets
// one click.
void RunningGame::Click(std::string_view path) {
    Await([path] { return TryClick(path); }, path);
}

void RunningGame::ChooseMode(int number) {
    constexpr char List[] = "prefab_UIDungeonTianFu";
    constexpr int EntriesInSight = 5;
    // A list that is still opening counts as open, or the button would be clicked a second time.
    if (!UIManager::GetUI(List) && !UIManager::IsOpening(List))
        Click("UIHome/Modes");
    AwaitPanel(List);
    Loop::Frames(15); // it grows into place, and fills
    // Entries 1 to 5 are clicked where they are; 6 and up need the drag first. It covers 0.6 of
    // the screen's height, so 600 on a screen 1000 high, centred on the list.
    if (number > EntriesInSight) {
        const Vec2 middle = UIProbe::PointOf("UIDungeonTianFu/Window/List");
        const Vec2 reach(0, Screen::Size().y * 0.3f);
        UIProbe::Drag(middle - reach, middle + reach);
        Loop::Frames(120);
    }
    Click("Mode" + std::to_string(number));
}

void RunningGame::TearDown() {
    // A test that never started the game may have no modules to release.
    if (auto* modules = InjectorFactory::Find<BaseControllerCenter>())
        modules->Release();
}
