/*
 * Checks the panel that announces received items: how many lines it shows, when it closes by
 * itself and what it does with malformed entries. An entry is text such as "1&3", an item and its
 * count, passed on opening or later through InsertItemTips.
 */
#include "presentation/hud/UIGetItemTipItem.h"
#include "presentation/hud/UIGetItemTips.h"
#include "tests/presentation/hud/Hud.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr char Tips[] = "prefab_UIGetItemTips";

using ItemTips = Hud;

TEST_F(ItemTips, ShowFourLinesAtMostAndCloseAfterTheLast) {
    Start();
    ValueList entries;
    for (int count = 1; count <= 10; ++count)
        entries.emplace_back(fmt::format("1&{}", count));
    EXPECT_EQ(Open<UIGetItemTips>(Tips, entries).Layer(), UILayer::Tips);
    Steps();
    EXPECT_EQ(Part("Content").GetChild(1).Find("Text")->GetComponent<Text>()->GetText(),
              "Received <color=#ffe600>Coins</color> x1");
    Run(1.4f);
    EXPECT_EQ(UIProbe::Texts("UIGetItemTips").size(), 4u);
    EXPECT_FALSE(UIProbe::Shows("Received Coins x1"));
    Run(3.1f);
    // About 4.5 seconds have run here and about 5 at the next check, so the closing must fall
    // between them.
    EXPECT_TRUE(UIManager::GetUI(Tips));
    Run(0.5f);
    EXPECT_FALSE(UIManager::GetUI(Tips));
}

TEST_F(ItemTips, WaitForEntriesAndCountBadOnesAsFinished) {
    Start();
    Battle().SetBattleFinish(true);
    UIGetItemTips& tips = Open<UIGetItemTips>(Tips);
    EXPECT_EQ(tips.Layer(), UILayer::Toast);
    Run(3);
    m_Log.Clear();
    // Each of these logs one error and shows no line, but must still count as finished, or the
    // panel would wait for it and stay open.
    tips.InsertItemTips({"", "1", "1&x", "987654&1"});
    Run(0.7f);
    EXPECT_TRUE(UIProbe::Texts("UIGetItemTips").empty());
    Run(0.4f);
    EXPECT_FALSE(UIManager::GetUI(Tips));
    EXPECT_EQ(m_Log.Errors().size(), 4u);
}

TEST(ItemTipColours, RoundHalvesToEven) {
    // 0.5 * 255 is 127.5, halfway between 127 and 128; the even neighbour is 128, or 80 in hex.
    EXPECT_EQ(UIGetItemTipItem::ColorToHex({1, 0.5f, 0, 1}), "FF8000");
}

} // namespace
