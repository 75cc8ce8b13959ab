#include "tests/presentation/hud/Hud.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using Guides = Hud;

// A panel that another one replaces hears `OnClose` then, and again when it is closed.
TEST_F(Guides, GiveBackOnlyTheirOwnPauseHoweverOftenTheyAreClosed) {
    Start();
    for (const char* name : {"prefab_UIInGameGuide", "prefab_UIInGameUpShootGuide"}) {
        SCOPED_TRACE(name);
        auto& guide = Open<UIBase>(name);
        EXPECT_TRUE(GameLogic::Paused());
        GameLogic::SetPause(true); // another dialog's
        guide.OnClose();
        guide.Close(true);
        EXPECT_TRUE(GameLogic::Paused());
        GameLogic::SetPause(false);
        EXPECT_FALSE(GameLogic::Paused());
    }
}

} // namespace
