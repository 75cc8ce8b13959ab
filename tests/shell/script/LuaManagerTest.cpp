/*
 * Checks how the Lua manager finds scripts, starts them, calls into them and shuts down. A path is
 * first mapped to a bundle, an asset and a module name; DoFile and require then load from that
 * bundle, or from plain files before the start. Start runs the main script and its Main function,
 * and later work comes from frame ticks. The fixture tests share m_Lua, m_Resources and m_Content,
 * and scripts go into m_Content before Start.
 */
#include "engine/core/Files.h"
#include "engine/render/Quality.h"
#include "shell/game/ShellSignals.h"
#include "shell/script/LuaConst.h"
#include "shell/script/LuaLoader.h"
#include "tests/shell/script/BridgeFixture.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

using Bridge = BridgeFixture;

// Folders are lowercased and joined to "lua" with underscores; the empty part before a leading
// slash counts too, so "/A/X" gives "lua__a". A path ending in ".lua" loses each ".lua" in its
// asset name, so "A.lua.b.lua" becomes "A.b", while "A.lua.b" keeps its asset name and drops the
// inner one only in the module.
TEST(LuaLoader, APathNamesItsBundleAssetAndModule) {
    const std::array<const char*, 4> cases[] = {{"Main", "lua", "Main", "Main"},
                                                {"Common/Functions", "lua_common", "Functions", "Functions"},
                                                {"UI/Home/UIHome.lua", "lua_ui_home", "UIHome", "UIHome"},
                                                {"/X", "lua", "/X", "X"},
                                                {"/A/X", "lua__a", "X", "X"},
                                                {"A.lua.b.lua", "lua", "A.b", "A.b"},
                                                {"A.lua.b", "lua", "A.lua.b", "A.b"}};
    for (const auto& [path, bundle, asset, module] : cases) {
        EXPECT_EQ(LuaLoader::PlaceOf(path).Bundle, bundle) << path;
        EXPECT_EQ(LuaLoader::PlaceOf(path).Asset, asset) << path;
        EXPECT_EQ(LuaLoader::ModuleOf(path), module) << path;
    }
}

TEST_F(Bridge, RunsMainOnceAndThenTicks) {
    // The file's body runs first, then Main without arguments, and the tick waits for a frame.
    Start("Note('file'); function Main(...) Note('main', ...); Ticks.Frame:Add(function() Note('tick') end) end");
    Loop::Frames();
    EXPECT_THAT(m_Notes, ElementsAre("file", "main", "tick"));
}

// The error must come out of Start as an exception, so that the caller learns of it.
TEST_F(Bridge, AnErrorInMainReachesTheStarter) {
    EXPECT_THROW(Start("function Main() error('no') end"), ScriptError);
}

TEST_F(Bridge, ReadsPlainFilesBeforeTheStart) {
    WriteFile(LuaConst::luaDir() / "A/B.lua", "Early = {}");
    // Calls Init alone, without Start: scripts under luaDir must be readable at this stage, with
    // the ".lua" ending added to the path.
    m_Lua.Init(SceneObject::Create("Root"));
    m_Lua.DoFile("A/B");
    EXPECT_TRUE(m_Lua.GetLuaModelTable("Early"));
}

TEST_F(Bridge, OpensAScriptBundleOnceAndFindsItAgainAfterAnUnload) {
    m_Content.Add("scripts/UI/Home/A.lua", "Note('a')").Add("scripts/UI/Home/B.lua", "Note('b')");
    Start();
    m_Lua.DoFile("UI/Home/A.lua");
    Run("require 'UI.Home.B'");
    // Both ways of loading lead to the same bundle. Its count must be back at 0, or the unload
    // below would keep it.
    EXPECT_EQ(m_Resources->FindLoaded("lua_ui_home.motor3d")->RefCount, 0);

    m_Resources->UnloadUnusedAssetBundle();
    // DoFile runs the file again each time, unlike require, and must reopen the bundle that was
    // dropped. Asset names are case-sensitive, so "a" doesn't find "A".
    m_Lua.DoFile("UI/Home/A");
    EXPECT_THAT(m_Notes, ElementsAre("a", "b", "a"));
    EXPECT_THROW(m_Lua.DoFile("UI/Home/a"), ScriptError);
    EXPECT_THROW(m_Lua.DoFile("UI/None/A"), ScriptError);
}

TEST_F(Bridge, AMissingFunctionIsSkippedSilently) {
    Start("NetResponse = { Echo = function(code, bytes) return code .. ':' .. #bytes end }");
    // The explicit length keeps the zero byte and what follows it; a result of 3 shows that Lua
    // received all the bytes.
    EXPECT_EQ(m_Lua.CallFunction("NetResponse.Echo", std::int16_t{-2}, std::string_view("a\0b", 3)), Value("-2:3"));
    EXPECT_FALSE(m_Lua.GetFunction("NetResponse.Missing"));
    // A missing function gives an empty value and no logged error, so callers can offer optional
    // hooks without testing for them.
    EXPECT_TRUE(m_Lua.CallFunction("NetResponse.Missing", 1).IsNone());
    EXPECT_FALSE(m_Lua.GetLuaModelTable("Missing"));
    EXPECT_THAT(m_Log.Errors(), ElementsAre());
}

TEST_F(Bridge, OffersTheLibrariesAndTheSchemas) {
    m_Content.Add("bundles/lua_protos/pb_Tiny.txt", "syntax = 'proto3'; message Tiny { int32 a = 1; }");
    Start();
    // The schema is loaded from its source text and must be in place before decode.
    Run("manager = LuaHelper.GetLuaManager(); require('pb').load(manager:GetProtoBytes('bytes_pb_Tiny'))");
    // The bytes 8 and 7 are the tag of field 1 as a varint and its value. A missing schema gives
    // an empty string, not nil.
    ExpectValues({{"require('pb').decode('Tiny', '\\8\\7').a", "7"},
                  {"#manager:GetProtoBytes('bytes_pb_None')", "0"},
                  {"pcall(require, 'cjson')", "false"}});
    for (const std::string module : {"pb.io", "pb.conv", "pb.buffer", "pb.slice", "socket.core", "mime.core"})
        EXPECT_EQ(Eval("type(require '" + module + "')"), "table") << module;
}

TEST_F(Bridge, ChangesTheQuality) {
    for (const auto& [name, samples] : {std::pair{"High", "8"}, {"Medium", "2"}, {"Low", "1"}})
        m_Content.Add(std::string("bundles/quality/UniversalRP_") + name + "Quality.asset",
                      std::string(R"({"class": "RenderSettings", "Samples": )") + samples + "}");
    Start();
    // Each case holds the script's quality, the engine level and the samples expected. Qualities 1
    // to 3 run opposite to the levels, as level = 3 - quality, so 1 is High with 8 samples. 0 and
    // 4 lie outside and end at Medium.
    for (const auto& [quality, level, samples] : {std::array{3, 0, 1}, {1, 2, 8}, {2, 1, 2}, {0, 1, 2}, {4, 1, 2}}) {
        m_Lua.ChangeQuality(quality);
        EXPECT_EQ(Quality::Level(), level) << quality;
        EXPECT_EQ(Quality::Settings().Samples, samples) << quality;
    }
}

TEST_F(Bridge, AScriptMayCloseItsOwnState) {
    // Close is called from inside a running Lua function, so the state has to survive until that
    // call returns. Three frames with one tick show that the ticks end with it.
    Start("function Main() Ticks.Frame:Add(function() Note('tick'); LuaHelper.GetLuaManager():Close() end) end");
    NoteSignal<HookRefreshSceneSignal>("refresh");
    Run("LuaHelper.GetLuaManager():RefreshHookScene()");
    Loop::Frames(3);
    EXPECT_THAT(m_Notes, ElementsAre("refresh", "tick"));
    // After Close, a lookup gives an empty result instead of failing.
    EXPECT_FALSE(m_Lua.GetFunction("Main"));
    EXPECT_THAT(m_Log.Errors(), ElementsAre());
}

} // namespace
