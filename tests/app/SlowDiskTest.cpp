/*
 * Delays one asset bundle to check that a home screen still loading gives way to a battle asked
 * for after it.
 */
#include "engine/assets/AssetBundle.h"
#include "engine/script/ScriptState.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/UIManager.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/PlayedGame.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

struct SlowDisk : PlayedGame {};

TEST_F(SlowDisk, AScreenOfHomeDoesNotOpenOverTheBattleThatWasAskedForMeanwhile) {
    StartAtHome();
    // The first request, the chapter map's, lags by 900; the later ones don't lag.
    AssetBundleRequest::SetLag([asked = 0]() mutable { return asked++ == 0 ? 900u : 0u; });
    Tap("UIHome/Chapter");
    EXPECT_TRUE(UIManager::IsOpening("prefab_UIChapterMap"));
    Tap("UIHome/Battle");
    WaitForTheField();
    // Gives the late map time to turn up.
    Wait(20);
    EXPECT_FALSE(IsOpen("UIChapterMap"));

    InjectorFactory::Get<LuaManager>().State().DoString("Battle.Start(Battle.TestDriveStageId, 1011)"); // the shop's
    Wait(1);
    EXPECT_NE(Battle().CurStageReocrd(), nullptr);
    // Still the first battle's request: the test drive sends none.
    EXPECT_EQ(m_Server->Requests("1110").size(), 1u);
}

} // namespace
