// The arena, from the mode list to the home screen.

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/world/GameNode.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UIProbe.h"
#include "presentation/hud/UIGameSkill.h"
#include "protocol/ErrorConstants.h"
#include "tables/lookups/ActorLookups.h"
#include "tests/support/game/PlayedGame.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

// Steps that the arena tests share. `Enter` leads to the placing of tanks, `FightToTheEnd` from
// there to the damage record, and `Leave` from the record to the home screen, so they are called
// in this order.
struct ArenaPlay : PlayedGame {
    void Enter() {
        ChooseMode(9);
        WaitFor("You vs Rusty");
    }

    static const EntityManager::Entities& Side(EntityType type) {
        return InjectorFactory::Get<EntityManager>().GetEntityGroup(type);
    }

    // Looks the tank up at the moment of the call, so the point is right even after the tank has
    // moved to another place. A tank that isn't placed throws, which fails the test here rather
    // than at a later count.
    static Vec2 PointOfTank(int tankId) {
        for (const Entity* tank : Side(EntityType::Hero))
            if (tank->ActorData->ID == tankId)
                return Vec2(Camera::Main()->WorldToScreenPoint(tank->GetTransform().Position() + Vec3(0, 0.3f, 0)));
        throw std::runtime_error(fmt::format("Tank {0} isn't on the field", tankId));
    }

    static Vec2 PointOfPlace(int place) { return UIProbe::PointOf(fmt::format("Places/Place{0}", place)); }

    void Drag(Vec2 from, Vec2 to) {
        UIProbe::Drag(from, to);
        // Gives the game a moment to act on the drop before the caller looks at the field.
        Wait(0.1f);
    }

    void FightToTheEnd() {
        Tap("Bench/Fight");
        WaitUntil([] { return IsOpen("UIDamageRecord"); }, "the record");
    }

    void Leave() {
        Tap("UIDamageRecord/Window/Ok");
        ExpectHome(/*reports=*/0);
    }
};

TEST_F(ArenaPlay, TanksArePlacedByDragsAndTapsAndTheirWinIsPaid) {
    StartAtHome();
    Equip(Tanks::Overwhelming);
    Enter();
    EXPECT_EQ(Side(EntityType::OppositeHero).size(), 3u);
    // Neither a fight without tanks nor a card dropped outside the places may put a tank on the
    // field, and the placing must still go on afterwards.
    UIProbe::ClickAt(UIProbe::PointOf("Bench/Fight"));
    Drag(UIProbe::PointOf("Card1"), UIProbe::PointOf("Versus"));
    EXPECT_THAT(Side(EntityType::Hero), testing::IsEmpty());

    Drag(UIProbe::PointOf("Card1"), PointOfPlace(0));
    // Tank 1001 stands on place 0, so the second card is turned away and the count stays at 1.
    Drag(UIProbe::PointOf("Card2"), PointOfTank(1001)); // taken
    EXPECT_EQ(Side(EntityType::Hero).size(), 1u);
    Drag(UIProbe::PointOf("Card2"), PointOfPlace(8));
    Tap("Card3");
    // Before this, 1001 is on place 0 and 1002 on place 8; the swap puts 1001 on 8 and 1002 on 0,
    // and the next drag takes 1002 on to 2.
    Drag(PointOfTank(1001), PointOfTank(1002)); // they change places
    Drag(PointOfTank(1002), PointOfPlace(2));
    EXPECT_EQ(Side(EntityType::Hero).size(), 3u);

    // A tank goes back to the bench in two ways, by a click on it and by a drag to the seats; the
    // third tank tries both, and so it alone is left on the bench.
    UIProbe::ClickAt(PointOfTank(1003));
    EXPECT_EQ(Side(EntityType::Hero).size(), 2u);
    Tap("Card3");
    Drag(PointOfTank(1003), UIProbe::PointOf("Bench/Seats"));
    EXPECT_THAT(UIProbe::Texts("Bench/Seats"), ElementsAre("Tortoise"));

    FightToTheEnd();
    EXPECT_THAT(UIProbe::Texts("UIDamageRecord"), testing::IsSupersetOf({"Victory!", "+250", "Badger", "Bison"}));
    EXPECT_THAT(UIProbe::Texts("Window/Own"), testing::Not(testing::Contains("Tortoise")));
    Leave();
    EXPECT_THAT(UIProbe::Texts("UIHome/Player/Exp"), ElementsAre("250 / 1000"));

    EXPECT_EQ(m_Server->Requests("1326").size(), 1u);
    const auto reports = Sent<Protocol::ArenaReportRequest>(1328);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].result(), 1);
    // The two lists run in parallel: 1001 is on place 8 and 1002 on place 2, as the drags above
    // left them.
    EXPECT_THAT(reports[0].tankid(), ElementsAre(1001, 1002));
    EXPECT_THAT(reports[0].indexlist(), ElementsAre(8, 2));
    EXPECT_EQ(reports[0].damagelist_size(), 2);
    // The formation of the fight is sent as the defense too.
    EXPECT_THAT(Sent<Protocol::ArenaSetDefenseRequest>(1330).at(0).indexlist(), ElementsAre(8, 2));
}

TEST_F(ArenaPlay, ALossAndARefusedReportLeadHomeTooAndTheFormationIsKept) {
    StartAtHome();
    Equip(Tanks::Frail);
    Enter();
    Tap("Card2");
    FightToTheEnd();
    EXPECT_THAT(UIProbe::Texts("UIDamageRecord/Window/Title"), ElementsAre("Defeated"));
    Tap("Window/Tab3");
    EXPECT_THAT(UIProbe::Texts("Window/Own"), ElementsAre("Your team", "Swift", "0"));
    Leave();
    EXPECT_EQ(Sent<Protocol::ArenaReportRequest>(1328).at(0).result(), 0);

    // From here on the server answers the report with an error, so the second fight is won but
    // shows no reward, and the way home must still work.
    m_Server->Misbehave(1328, {.What = Fault::ErrorNotice, .ErrorId = Protocol::ErrorConstants::PARAM_ERROE});
    Equip(Tanks::Overwhelming);
    Enter();
    // No card was tapped this time: the one tank comes from the formation of the lost fight.
    EXPECT_EQ(Side(EntityType::Hero).size(), 1u);
    FightToTheEnd();
    EXPECT_FALSE(UIProbe::Shows("+150"));
    Leave();
}

TEST_F(ArenaPlay, LeftWhilePlacingOrFightingItLeavesNothingToTheNextBattle) {
    StartAtHome();
    // Taken at home, before the arena is first entered, as the state that each departure has to
    // restore exactly.
    const Vec3 rig = Camera::Main()->GetTransform().Position();
    const float size = Camera::Main()->OrthographicSize();
    // The first round leaves while tanks are still being placed, the second after the fight has
    // begun.
    for (const bool fights : {false, true}) {
        Enter();
        Tap("Card1");
        if (fights)
            Tap("Bench/Fight");
        Wait(1);
        LeaveByThePause();
        EXPECT_EQ(Camera::Main()->GetTransform().Position(), rig);
        EXPECT_EQ(Camera::Main()->OrthographicSize(), size);
    }
    // A battle that is broken off sends no result in either round.
    EXPECT_THAT(m_Server->Requests("1328"), testing::IsEmpty());

    // An ordinary battle follows in the same session, to show that the player has control again
    // and can play through to a win.
    Equip(Tanks::Overwhelming);
    ChooseMode(1);
    WaitForTheField();
    EXPECT_TRUE(UIGameSkill::CanControl);
    DriveToTheEnd();
    LeaveAsWinner();
}

} // namespace
