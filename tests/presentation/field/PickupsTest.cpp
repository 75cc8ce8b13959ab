/*
 * Checks dropped items from their flight out of the enemy, through the rise, to the pull towards
 * the hero, together with the names they wear. Game time moves the flight and the rise, while the
 * pull advances only when SelfUpdate is called, so the tests call it themselves. The last test
 * fills the field and requires that steady frames allocate no memory.
 */
#include "battle/entities/HeroEntity.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Loop.h"
#include "engine/render/WorldText.h"
#include "presentation/field/BleedCritiView.h"
#include "presentation/field/Elements.h"
#include "presentation/field/UIDropItemBase.h"
#include "tests/support/Allocations.h"
#include "tests/support/game/Arena.h"
#include "tests/support/game/SpawnNow.h"

using namespace Engine;

namespace {

class Pickups : public Arena {
protected:
    static constexpr Vec3 From{6, 0, 8}, To{8, 0, 8};

    UIDropItemBase& Drop(std::string_view name, int itemId) {
        UIDropItemBase& pickup = *SpawnNow(name).GetComponent<UIDropItemBase>();
        // The target must be known before the flight begins, so it is set ahead of SetData.
        pickup.m_TargetPos = To;
        pickup.SetData({From, itemId, 1, RewardType::Normal}, nullptr, 0, false);
        return pickup;
    }

    /// The share of its way to the hero that one step pulls it.
    static float PullOnce(UIDropItemBase& pickup) {
        const float before = glm::distance(pickup.GetTransform().Position(), Middle);
        Steps();
        pickup.SelfUpdate();
        // If the distance falls from 2 to 1.48, the share is 1 - 0.74 = 0.26.
        return 1 - glm::distance(pickup.GetTransform().Position(), Middle) / before;
    }
};

TEST_F(Pickups, RiseWhereTheyAreAndArePulledFasterFromTheSameStartInEachUse) {
    Start();
    AddHero(Middle);
    for (int use = 0; use < 2; ++use) {
        UIDropItemBase& pickup = Drop("prefab_DropEnergyItem", 4);
        Run(0.4f);
        const float x = pickup.GetTransform().Position().x;
        // Without a call to Recycle there is no pull; the small allowance is for the flight, which
        // is still moving the item.
        EXPECT_LT(PullOnce(pickup), 0.1f) << "it leaves unasked";
        pickup.KillMoveAni();
        pickup.Recycle(false);
        Run(0.32f);
        EXPECT_NEAR(pickup.GetTransform().Position().x, x, 0.1f);
        EXPECT_EQ(pickup.GetTransform().Position().y, 5);

        // The share grows by 0.02 with each pull. In the second use it must start from 0.26 again,
        // or the speed of the first use has been carried over.
        EXPECT_NEAR(PullOnce(pickup), 0.26f, 1e-4);
        EXPECT_NEAR(PullOnce(pickup), 0.28f, 1e-4);
        pickup.Recycle(false); // this rise ends in the pool, or in the next use
        // The limit of 20 turns an item that never arrives into a failed check instead of an
        // endless loop.
        for (int step = 0; step < 20 && pickup.IsActiveAndEnabled(); ++step)
            pickup.SelfUpdate();
        EXPECT_FALSE(pickup.IsActiveAndEnabled());
    }
}

TEST_F(Pickups, FinishTheirFlightWhenAskedTooEarly) {
    Start();
    UIDropItemBase& pickup = Drop("prefab_DropCoinPurpleItem", 6);
    pickup.Recycle(false);
    // The early request is only logged and must not break off the flight: x and z still end on the
    // target. The height of 5 is where the rise ends.
    EXPECT_TRUE(m_Log.Has("动画没完成 不能回收 "));
    Run(1.4f);
    EXPECT_EQ(pickup.GetTransform().Position(), To + Vec3(0, 5, 0));
}

TEST_F(Pickups, GoldHopsInTheCoinDungeonAndOnlyThatHaltsInAPause) {
    AddRow("Stage", "ID=900000 Type=2");
    Start();
    Transform& gold = Drop("prefab_DropGoldItem", 1).GetTransform();
    Transform& energy = Drop("prefab_DropEnergyItem", 4).GetTransform();
    Run(0.34f);
    GameLogic::SetPause(true);
    Run(1);
    // The hop covers 2 units of x in one second, so after 0.34 s it is at 6.68. A whole second of
    // pause must leave it there while the energy item lands. The remaining 0.7 s then bring the
    // gold down.
    EXPECT_NEAR(gold.Position().y, 5, 0.05f);
    EXPECT_NEAR(gold.Position().x, 6.68f, 0.05f);
    EXPECT_EQ(energy.Position(), To);
    GameLogic::SetPause(false);
    Run(0.7f);
    EXPECT_EQ(gold.Position(), To);
}

TEST_F(Pickups, ItemsWearTheirNameAndQuality) {
    AddRow("Item", "ID=900001 Name=900001 Quality=3");
    AddRow("Equip", "ID=900001 Lv=7");
    AddRow("Item", "ID=900002 Name=900002 Quality=7");
    Start();
    UIDropItemBase& pickup = Drop("prefab_DropItem", 900001);
    const WorldText& name = *RequireElement<WorldText>(pickup.GetTransform(), "Name_Shadow/name");
    // The same pickup is filled again below, so these references stay good and show what each
    // SetData changes.
    const SceneObject& glow = pickup.GetTransform().Find("Blue")->GetObject();
    const Color blue{49 / 255.0f, 97 / 255.0f, 1, 1};
    EXPECT_EQ(name.Text(), "Lv.7 Coins");
    EXPECT_EQ(name.GetColor(), blue);
    EXPECT_TRUE(glow.ActiveSelf());

    // This item has no Equip row and so no level in its name. Its quality of 7 switches the glow
    // off and leaves the name in its previous colour.
    pickup.SetData({From, 900002, 1}, nullptr, 0, false);
    EXPECT_FALSE(name.Text().starts_with("Lv."));
    EXPECT_EQ(name.GetColor(), blue);
    EXPECT_FALSE(glow.ActiveSelf());

    // An item without a row loses its name but still flies to its target.
    pickup.SetData({From, 900003, 1}, nullptr, 0, false); // no row
    Run(1.1f);
    EXPECT_EQ(name.Text(), "");
    EXPECT_EQ(pickup.GetTransform().Position(), To);
}

TEST_F(Pickups, WithBarsAndTextsAllocateNothingInASteadyFrame) {
    Start();
    Transform& hero = AddHero(Middle).GetTransform();
    for (int i = 0; i < 100; ++i)
        AddEnemy({6 + static_cast<float>(i % 10) * 1.1f, 0, 8 + static_cast<float>(i / 10) * 1.5f});
    Run(1);
    std::vector<UIDropItemBase*> pickups;
    for (int i = 0; i < 300; ++i)
        pickups.push_back(&Drop("prefab_DropGoldItem", 1));
    for (int i = 0; i < 200; ++i)
        SpawnNow("prefab_UI_Scene_Fnt_Hit_Standard", GameNode::UI3DRoot())
            .GetComponent<BleedCritiView>()
            ->SetTextValue(&hero, "123");
    // Bars, texts and pickups may allocate while they are being set up. These steps keep that out
    // of the measured frames.
    Steps(5);
    const auto frames = [&] {
        Loop::Frames(10);
        for (UIDropItemBase* pickup : pickups)
            pickup->SelfUpdate();
    };
    EXPECT_EQ(AllocationsOf(frames), 0u);
}

} // namespace
