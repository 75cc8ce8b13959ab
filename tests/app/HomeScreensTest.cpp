/*
 * Plays through the purchase and idle-mode screens as a player would, by clicking paths in the
 * running game and waiting for texts and panels. The order of the clicks matters, since the payout
 * and team of one step show in the figures of the next. The tests end by asking for a log without
 * errors.
 */
#include "battle/entities/EntityManager.h"
#include "engine/core/Loop.h"
#include "engine/ui/UIProbe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/ui/UIManager.h"
#include "protocol/Frame.h"
#include "protocol/Hook.pb.h"
#include "protocol/Messages.h"
#include "services/store/PurchaseManager.h"
#include "tests/support/game/RunningGame.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct HomeScreens : RunningGame {
    // The text is both what is waited for and the name the wait goes by.
    void AwaitText(std::string_view text) {
        Await([text] { return UIProbe::Shows(text); }, text);
    }

    void AwaitClosed(const std::string& name) {
        Await([&name] { return !UIManager::GetUI(name); }, name + " to close");
    }
};

TEST_F(HomeScreens, APurchaseFillsThePurseAndClosesItsOrder) {
    StartAtHome();
    Click("UIHome/Ingots");
    AwaitText("$4.99");
    Click("Product2/Buy");
    AwaitText("You have 620 gems");
    // The text alone doesn't prove that the order is closed, so that is waited for on its own.
    Await([] { return PurchaseManager::PendingProduct().empty(); }, "the order to close");
    Click("Window/Close");
    AwaitClosed("prefab_UIBuyIngotDialog");
    EXPECT_TRUE(UIProbe::Shows("620"));

    // These offers are only opened and closed again; nothing is bought.
    for (const char* offer : {"prefab_UITankPackage", "prefab_UIFirstPayPackage"}) {
        UIManager::ShowUI(offer, UIOpenType::Stack);
        AwaitText("$0.99");
        Click("Window/Close");
        AwaitClosed(offer);
    }
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

TEST_F(HomeScreens, AnIdleStayPaysOutAndKeepsItsTeam) {
    StartAtHome();
    Click("UIHome/Bar/Idle");
    Click("BottomBox/BoxRoot");
    AwaitText("130"); // ten minutes, with three tanks
    Click("Window/Collect");
    AwaitClosed("prefab_UIHook");

    Click("BottomBox/Team");
    AwaitPanel("prefab_UIHookMultiTank");
    Loop::Frames(15);
    // One card moved to the bench takes the team from three tanks to two.
    UIProbe::Drag(UIProbe::PointOf("Cards/Tank1002"), UIProbe::PointOf("Window/Bench"));
    Click("Window/Send");
    AwaitClosed("prefab_UIHookMultiTank");

    Click("BottomBox/Quick");
    // With three tanks, 130 for ten minutes made 13 a minute; 720 for an hour makes 12, so the
    // smaller team has been counted.
    AwaitText("720"); // an hour, with two
    Click("Window/Watch");
    AwaitClosed("prefab_UIHookQuick");
    Loop::Frames(600);

    Click("Content/Back");
    AwaitPanel("prefab_UIHome");
    // The 130 collected and the 720 of the quick run make 850.
    AwaitText("850 / 1000");
    Loop::Frames(60);
    EXPECT_EQ(InjectorFactory::Get<EntityManager>().EntityCount(), 0);

    Click("UIHome/Bar/Idle");
    Click("BottomBox/BoxRoot");
    // The payout was collected, so the time counts from zero again and there is nothing to collect
    // yet.
    AwaitText("On patrol for 0 h 0 min, with a team bonus of 20%");
    EXPECT_FALSE(UIProbe::Shows("Collect"));
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

TEST_F(HomeScreens, AnIdleStayWithoutATeamLeadsBackAndToTheChoiceOfOne) {
    Protocol::HookShowList noTeam;
    noTeam.set_addtanknum(3);
    // Two answers to 1145 are replaced, as the idle mode is entered twice below; the list in them
    // names no team.
    const Fault answer{
        .What = Fault::Replace, .Times = 2, .Bytes = Protocol::Frame{1146, 0, Protocol::Encode(noTeam)}.ToBytes()};
    // The lambda refers to the answer, which therefore has to live until the start has run it.
    m_Prepare = [&] { m_Server->Misbehave(1145, answer); };
    StartAtHome();
    Click("UIHome/Bar/Idle");
    Click("Content/Back");
    AwaitPanel("prefab_UIHome");

    Click("UIHome/Bar/Idle");
    Click("BottomBox/Team");
    Click("UIHookMultiTank/Window/Fill");
    Loop::Frames(200);
    Click("UIHookMultiTank/Window/Send");
    AwaitClosed("prefab_UIHookMultiTank");
    const EntityManager& entities = InjectorFactory::Get<EntityManager>();
    Await([&] { return entities.GetSelfGroupCount(EntityType::Hero) == 3; }, "the team");
    EXPECT_THAT(m_Log.Errors(), testing::ElementsAre());
}

} // namespace
