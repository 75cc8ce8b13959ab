/*
 * Starts the running game, lets a fake server push messages to the Lua scripts, and checks what
 * screens and script models make of them. Lua source run through the script state is both tool and
 * probe: it encodes messages, changes tables and reads results. Script globals outlive the call
 * that sets them, so a value stored by one call can be read by a later one. Screens are worked by
 * widget path and judged by the texts they show. Several tests end by requiring an empty error
 * log, which also catches script errors that changed nothing on the screen.
 */
#include "engine/core/Loop.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/sound/SoundManager.h"
#include "framework/ui/UIManager.h"
#include "protocol/Frame.h"
#include "protocol/OpCodes.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/RunningGame.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using Protocol::OpCodes;

namespace {

struct SampleScripts : RunningGame {
    // Names assigned without `local` stay in the state after the call returns; `heard`, `ids`,
    // `attributes` and `card` below depend on that.
    static Value Run(const std::string& source) { return InjectorFactory::Get<LuaManager>().State().DoString(source); }

    void AwaitText(std::string_view text) {
        Await([&] { return UIProbe::Shows(text); }, text);
    }

    /// Has the server push a message, written as a script's table, and waits until the scripts have had it.
    void Push(std::int16_t opCode, const std::string& message, const std::string& table) {
        // The listener is added before the message goes out, and `heard` is put back to false, so
        // neither a quick delivery nor an earlier push can be mistaken for this one.
        Run("heard = false; Events.On(" + std::to_string(opCode) + ", function() heard = true end)");
        // The table's text is pasted into Lua source, so it may hold expressions such as
        // `Util.GetTime() + 1e6`, worked out when the message is encoded.
        const Value body =
            Run("return require('pb').encode('com.orvanta.online.message.proto." + message + "', " + table + ")");
        // The dereference needs a string back from `encode`.
        m_Server->Push(Protocol::Frame{opCode, 0, *body.If<std::string>()}.ToBytes());
        Await([] { return Run("return heard") == Value(true); }, message);
    }

    // Compares through Lua's `tostring`, so numbers, booleans and nil are all written as text in
    // the cases: a missing value is expected as "nil". Each entry must be an expression, not a
    // statement, because it is pasted between parentheses.
    static void ExpectValues(std::initializer_list<std::pair<std::string, const char*>> cases) {
        for (const auto& [expression, value] : cases)
            EXPECT_EQ(Run("return tostring(" + expression + ")").ToString(), value) << expression;
    }
};

TEST_F(SampleScripts, TheHomeScreenFollowsTheServerAndItsButtonsAnswer) {
    StartAtHome();
    // This listener throws when the money message comes. The purse must change all the same, and
    // the error must appear in the log exactly once.
    Run("Net.On('MoneyChange', function() error('one listener fails') end)");
    Push(OpCodes::SC_MONEY_CHANGE_MSG, "MoneyChange", "{ moneyType = 2, money = 1299999 }");
    // The amount is cut, not rounded: 1299999 is 1.299999 million and shows as 1.2M, where
    // rounding would give 1.3M.
    EXPECT_THAT(UIProbe::Texts("UIHome/Ingots"), testing::ElementsAre("1.2M"));
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre(testing::HasSubstr("one listener fails")));
    // The expected error has to go, or the check for an empty log at the end would fail on it.
    m_Log.Clear();

    m_Server->Misbehave(OpCodes::CS_CHALLENGE_MSG, {.What = Fault::ErrorNotice, .Times = 1, .ErrorId = 600012});
    Click("UIHome/Battle");
    AwaitText("That isn't unlocked yet.");
    // Nothing is clicked here; the tip has to go away by itself within these frames.
    Loop::Frames(4, 1);
    EXPECT_FALSE(UIManager::GetUI("prefab_UICommonTips"));
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

TEST_F(SampleScripts, TheRosterScrollsAndChoosesTheLeader) {
    StartAtHome();
    // Opening and closing the roster twice before the real visit shows that it still fills and
    // answers when it is opened again.
    for (int visit = 0; visit < 2; ++visit) {
        Click("UIHome/Bar/Tanks");
        AwaitText("Badger");
        Click("UITanks/Window/Close");
    }
    Click("UIHome/Bar/Tanks");
    // The length and the last row come from the table itself, so the test holds when tanks are
    // added. With 12 rows, `last` would be "Cell 12".
    const std::string count = Run("return #TankDataList").ToString(), last = "Cell " + count;
    const auto textOfLast = [](const std::string& field) {
        return Run("return CommonUtil.Text(TankDataList[#TankDataList]." + field + ")").ToString();
    };
    AwaitText("3 of " + count + " collected");
    Push(OpCodes::SC_TANK_MSG, "TankDetail", "{ tankId = TankDataList[#TankDataList].Id, level = 4, star = 2 }");
    // The scroller counts from 0 and Lua tables from 1, hence the minus one. The jump comes before
    // the click because the last cell may lie outside the visible part of the list.
    Run("LumoFramework.UIManager.GetUI('prefab_UITanks').scroller:JumpToDataIndex(#TankDataList - 1)");
    AwaitText(textOfLast("Role") + " · Level 4");
    Click(last);
    AwaitText(textOfLast("Name") + " leads your team.");
    EXPECT_THAT(UIProbe::Texts(last), testing::Contains("Leader"));
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

TEST_F(SampleScripts, SettingsApplyAtTheStartAndAreStored) {
    // Written before the game starts, since the point is that the sound manager takes up a stored
    // setting at its start.
    UPlayerPrefs::SetBool(PrefsConst::User_Setting_Music, false);
    StartAtHome();
    const SoundManager& sounds = InjectorFactory::Get<SoundManager>();
    EXPECT_FALSE(sounds.BgmEnable());

    Click("UIHome/Bar/Settings");
    // The switches turn a setting over: music goes from the stored off to on, sound from on to
    // off.
    Click("UISettings/Window/Music/Switch");
    Click("UISettings/Window/Sound/Switch");
    Await([&] { return sounds.IsPlayingMusic(); }, "music");
    EXPECT_FALSE(sounds.SfxEnable());
    // The fallback given is true, so a false answer can only come from a stored value.
    EXPECT_FALSE(UPlayerPrefs::GetBool(PrefsConst::User_Setting_Sound, true));
    EXPECT_TRUE(UPlayerPrefs::GetBool(PrefsConst::User_Setting_Music));

    Click("UISettings/Window/Language/ChineseSimplified");
    AwaitText("第 1-1 章");
    Click("UISettings/Window/Close");
    Click("UIHome/Bar/Settings");
    Click("UISettings/Window/Language/English");
    AwaitText("Chapter 1-1");
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

TEST_F(SampleScripts, ThePromptsLogInAgain) {
    StartAtHome();
    m_Server->Stop();
    AwaitText("The server can't be reached.");
    EXPECT_TRUE(UIProbe::Shows("Not connected to the server"));
    m_Server->Start();
    Click("UIReloginTip/Window/Ok");
    Await([&] { return m_Log.Has("游戏服务器重新登录成功！"); }, "the second login");
    EXPECT_FALSE(UIProbe::Shows("Not connected to the server"));

    // NetDownError { errorId = 600016 }
    m_Server->Push(Protocol::Frame{OpCodes::SC_ERROR_MSG, 0, "\x10\xD0\xCF\x24"}.ToBytes());
    AwaitText("Your account has logged in on another device.");
    // The prompt must outlive this call, because its Ok button is clicked next.
    UIManager::ClearPopUI(); // as every door of a battle does
    Click("UILogOutTip/Window/Ok");
    EXPECT_FALSE(UIManager::GetUI("prefab_UILogOutTip"));
}

TEST_F(SampleScripts, ATankGrowsWithItsLevelAndItsStarsAsFarAsItsSkillsDo) {
    StartAtHome();
    // Both tanks get the same level and stars below, yet 1007 is expected to reach attack level 2
    // and 1011 level 1. What differs is the table row, where SkillLevels is set here for 1007.
    Run("TankDataList.GetById(1007).SkillLevels = 2");
    for (const int tankId : {1007, 1011})
        Push(OpCodes::SC_TANK_MSG, "TankDetail", fmt::format("{{ tankId = {0}, level = 3, star = 3 }}", tankId));
    ExpectValues({{"TankModel.Find(1007).attrInfo.Hp .. ' ' .. TankModel.Find(1007).attrInfo.Atk", "1920 120"},
                  {"TankModel.Find(1007).attackLevel .. ' ' .. TankModel.Find(1011).attackLevel", "2 1"}});
}

TEST_F(SampleScripts, ThreeChoicesMakeAnyTeamWhichLasts) {
    StartAtHome();
    for (const int tankId : {1007, 1011})
        Push(OpCodes::SC_TANK_MSG, "TankDetail", fmt::format("{{ tankId = {0}, level = 1, star = 1 }}", tankId));
    // The chosen tank moves to the front, the others keep their order, and the team stays at
    // three. Choosing 1001 from 1007 1001 1002 gives 1001 1007 1002; choosing 1003 then pushes
    // 1002 out. The server's list is pushed after each choice and must not undo it.
    for (const auto& [chosen, team] : {std::pair(1007, "1007 1001 1002"),
                                       {1001, "1001 1007 1002"},
                                       {1003, "1003 1001 1007"},
                                       {1011, "1011 1003 1001"},
                                       {1007, "1007 1011 1003"}}) {
        Run(fmt::format("TeamModel.ChooseLeader({0})", chosen));
        Push(OpCodes::SC_TEAM_LIST_MSG, "TeamList", "{ list = { { tankIdList = { 1001, 1002, 1003 } } } }"); // a login
        // A fresh table on each round keeps ids of the round before out of the comparison.
        Run("ids = {}; for index, tank in ipairs(TeamModel.GetCurrentTanks()) do ids[index] = tank.tankId end");
        ExpectValues({{"table.concat(ids, ' ')", team}});
    }
}

TEST_F(SampleScripts, TheModelsAnswerWhatCompiledCodeAsks) {
    StartAtHome();
    // Property 1 with 900 is read back as Hp and property 106 with 50 as TeamCrit, while Atk is
    // expected at 100 though no property here carries it.
    Push(OpCodes::SC_TANK_MSG, "TankDetail",
         "{ tankId = 1002, star = 3, propertyFloat = { { PropertyKey = 1, PropertyValue = 900 }, "
         "{ PropertyKey = 106, PropertyValue = 50 } } }");
    // Three ids are sent, but the model is expected to hold two tanks, with 1001 second.
    Push(OpCodes::SC_TEAM_LIST_MSG, "TeamList", "{ list = { { tankIdList = { 1002, 1001, 1005 } } } }");
    Push(OpCodes::SC_DUNGEON_STAR_LIST_MSG, "DungeonStarListResult", "{ tankNum = 1 }");
    Push(OpCodes::SC_ITEM_LIST_MSG, "ItemList", "{ bagList = { { dbId = 'a', itemId = 14003, count = 2 } } }");
    Push(OpCodes::SC_HOOK_SHOW_MSG, "HookShowList",
         "{ time = 90, tankList = { 1001 }, addTankNum = 2, additionList = { { addition = 0.15 } } }");
    Push(OpCodes::SC_MONTH_CARD_LIST_MSG, "MonthCardListResult",
         "{ list = { { cardId = 2, time = Util.GetTime() + 1e6 } } }");
    Push(OpCodes::SC_BATTLE_REPORT_MSG, "BattleReportResult", "{ stageId = 10201 }");
    // AttrCenter fills the table it is handed. The two calls after it come before the plain fields
    // of the same models are read below.
    Run(R"(attributes = {}; AttrCenter.RefreshAttrItemData(attributes, 1002)
        TeamModel.GetCurrentTanks(); MonthlyCardModel.isSuperCard())");
    // ToBigNumber leaves 9999 whole and shortens 10050 to 10K, dropping an empty decimal. It cuts
    // towards zero, so -999999 becomes -999.9K. The last case is the largest signed 64-bit number.
    // The addition of 0.15 is read back as 15.
    ExpectValues({{"TankModel.CurTankId", "1002"},
                  {"TankModel.LastGetTankData.star", "3"},
                  {"table.concat({ attributes.Hp, attributes.Atk, attributes.TeamCrit }, ' ')", "900 100 50"},
                  {"#TeamModel.currentTankDatas .. ' ' .. TeamModel.currentTankDatas[2].tankId", "2 1001"},
                  {"#DungeonModel.tankDataList", "1"},
                  {"PlayerModel.GetBagItem(14003).data.Icon", "Item_14003"},
                  {"PlayerModel.GetBagItem(1)", "nil"},
                  {"PlayerModel.IsUnlockNewWorld and CommonUtil.SharedData(1000).MainStageId", "10201"},
                  {"HookModel.time .. ' ' .. HookModel.additionValue", "90 15"},
                  {"HookManagerLua.CaoweiTaskFinish() and not HookManagerLua.FastTaskFinish()", "true"},
                  {"HookDataList.GetByWorldId(7).HangUpMap", "IdleMeadow"},
                  {"MonthlyCardModel.isValidSuperCard", "true"},
                  {"CommonUtil.ToBigNumber('9999')", "9999"},
                  {"CommonUtil.ToBigNumber('10050')", "10K"},
                  {"CommonUtil.ToBigNumber('-999999')", "-999.9K"},
                  {"CommonUtil.ToBigNumber('9223372036854775807')", "9.2Qi"}});

    // Moves a card away and lets go, catches it two frames later, moves it again and lets go. It
    // must end at (0, 0, 0), its place before the first drag, and not at the point where it was
    // caught.
    Run(R"(card = Engine.SceneObject.Create("Card").Transform
        UIEquipmentV2.BeginDrag(card); card.LocalPosition = Engine.Vec3(50, 0, 0); UIEquipmentV2.EndDrag(card))");
    Loop::Frames(2);
    Run("UIEquipmentV2.BeginDrag(card)"); // caught on its way back
    Loop::Frames(20);
    Run("card.LocalPosition = Engine.Vec3(70, 0, 0); UIEquipmentV2.EndDrag(card)");
    Loop::Frames(20);
    // A component that can't be found must reach the caller as a script error, and the log must
    // still be empty afterwards.
    EXPECT_THROW(Run("Panel.Find(LumoFramework.UIManager.GetUI('prefab_UIHome'), 'Bar', Engine.Toggle)"), ScriptError);
    ExpectValues({{"card.LocalPosition", "(0, 0, 0)"}});
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

} // namespace
