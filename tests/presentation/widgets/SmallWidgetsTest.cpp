/*
 * Exercises small touch widgets inside the running game: click catchers, tips, a wheel, a
 * repeating button, dragged tanks and the loading cover. The fixture starts at the home screen and
 * lays a full-size cover over it, to which the widgets are added, so simulated touches find them
 * by paths such as "Cover/Filter". Scripts take part through small Lua functions that write to the
 * global `seen`, which the tests read back. Time passes in frames, so waits are exact and can be
 * placed just before and after an event.
 */
#include "battle/state/BattleManager.h"
#include "battle/world/LayerManager.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "framework/ui/UIManager.h"
#include "presentation/loading/UILoadingDialog.h"
#include "presentation/widgets/DraggedTanks.h"
#include "presentation/widgets/PressWidgets.h"
#include "presentation/widgets/SimpleTips.h"
#include "presentation/widgets/UIRotate.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/RunningGame.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class SmallWidgets : public RunningGame {
protected:
    void SetUp() override {
        StartAtHome();
        // The parent has to be given here, because Box otherwise falls back on m_Cover, which is
        // still null.
        m_Cover = &Box("Cover", {0, 0}, UIManager::TipsLayerParent());
        m_Cover->Stretch();
    }

    /// A square that takes touches.
    RectTransform& Box(std::string name, Vec2 at, Transform* parent = nullptr) {
        RectTransform& box = RectTransform::Create(std::move(name), parent ? parent : m_Cover);
        box.SetAnchoredPosition(at);
        box.GetObject().AddComponent<Image>();
        return box;
    }
    template <class T>
    T& Add(std::string name, Vec2 at = {0, 0}) {
        return Box(std::move(name), at).GetObject().AddComponent<T>();
    }
    static Value Lua(std::string_view source) { return InjectorFactory::Get<LuaManager>().State().DoString(source); }
    static std::string Seen() { return Lua("return seen").ToString(); }
    // Counts 60 frames to the second, so 2.7 seconds are 162 frames.
    static void Wait(float seconds) { Loop::Frames(RoundToInt(seconds * 60)); }

    /// Keeps touches from the home screen.
    RectTransform* m_Cover = nullptr;
};

TEST_F(SmallWidgets, CatchersTellInsideFromOutside) {
    auto& catcher = Add<UIAnyClickCloseView>("Catcher", {0, 200});
    auto& sides = Add<UIClickOutSideButton>("Filter");
    // The filter's own rectangle is the area in which a click does not close the catcher.
    catcher.filterRect = RectTransform::Of(&sides.GetTransform());
    std::string heard;
    sides.m_ClickInSideEvent.Add([&] { heard += 'i'; });
    sides.m_ClickOutSideEvent.Add([&] { heard += 'o'; });
    UIProbe::Click("Cover/Filter");
    EXPECT_TRUE(catcher.IsActiveAndEnabled());

    // The catcher derives the table from its path: "UI/Items/Bag.lua" leads to Bag. While a path
    // is set, the script is told and the view stays open; without one, the view closes itself.
    Lua("Bag = { AnyClickDo = function(rect, view) seen = view.LuaPath end }");
    catcher.LuaPath = "UI/Items/Bag.lua";
    UIProbe::Click("Cover/Catcher");
    EXPECT_EQ(Seen(), "UI/Items/Bag.lua");
    EXPECT_TRUE(catcher.IsActiveAndEnabled());

    catcher.LuaPath.clear();
    UIProbe::Click("Cover/Catcher");
    EXPECT_FALSE(catcher.IsActiveAndEnabled());
    // One click fell on the filter and two on the catcher outside it.
    EXPECT_EQ(heard, "ioo");
}

TEST_F(SmallWidgets, ATipStaysOnTheScreenUntilTheNextPress) {
    auto& opener = Add<UISimpleClickView>("Opener", {-300, 0});
    opener.TitleLan = 900001;
    opener.DesLan = 900002;
    UIProbe::Click("Cover/Opener");
    Handle<UISimpleTipView> tip;
    // The condition also stores what it finds, so `tip` is set as soon as the wait ends.
    Await([&] { return bool(tip = Scene::FindComponent<UISimpleTipView>()); }, "the tip");
    EXPECT_TRUE(UIProbe::Shows("Coins") && UIProbe::Shows("Gems"));
    EXPECT_EQ(tip->ContentMove->LocalPosition().x, -120);
    EXPECT_NEAR(tip->ContentMove->LocalPosition().y, -90, 0.1f);
    // Targets this far up and down would pull the tip off the screen, so its position is held at
    // 535 and -335.
    for (const auto& [target, y] : {std::pair(900, 535), {-900, -335}}) {
        tip->SetData("", "", Box("Target", {0, target}));
        EXPECT_EQ(tip->ContentMove->LocalPosition().y, y);
    }
    UIProbe::Click("Cover");
    EXPECT_FALSE(tip);
}

TEST_F(SmallWidgets, TheWheelStopsOnItsSectorWhilePaused) {
    auto& wheel = Add<UIRotate>("Wheel");
    wheel.RotTrans = &wheel.GetTransform();
    int calls = 0;
    // The wheel must turn on unscaled time, or it would stand still here and the callback would
    // never come.
    Time::SetTimeScale(0);
    wheel.Go(2, [&] { ++calls; });
    Wait(2.7f);
    EXPECT_EQ(calls, 0);
    Wait(0.2f);
    EXPECT_EQ(calls, 1);
    // -480 is one full turn and 120 degrees more. DeltaAngle ignores full turns, so the check is
    // on where the wheel stops.
    EXPECT_NEAR(DeltaAngle(wheel.RotTrans->EulerAngles().z, -480), 0, 0.1f);

    Time::SetTimeScale(1);
    // Without a sector the callback still comes between 2.7 and 2.9 seconds, and the wheel is back
    // at zero half a second later.
    wheel.Go(UIRotate::NoSector, [&] { ++calls; });
    Wait(2.7f);
    EXPECT_EQ(calls, 1);
    Wait(0.2f);
    EXPECT_EQ(calls, 2);
    Wait(0.5f);
    EXPECT_NEAR(DeltaAngle(wheel.RotTrans->EulerAngles().z, 0), 0, 0.1f);
}

TEST_F(SmallWidgets, AHeldButtonRepeatsEverFasterAndDoesNotClick) {
    auto& button = Add<SelfChooseItemPressButton>("More");
    int clicks = 0, repeats = 0;
    button.OnClick.Add([&] { ++clicks; });
    button.onLongPress.Add([&] { ++repeats; });
    Lua("seen = '' function Listen(button) button.onPointerUp:AddListener(function() seen = seen .. 'u' end) end");
    InjectorFactory::Get<LuaManager>().CallFunction("Listen", &button);
    const auto repeatsIn = [&](float seconds) {
        Wait(seconds);
        // Returns the count and clears it, so each call reports the repeats of its own span.
        return std::exchange(repeats, 0);
    };
    UIProbe::Click("Cover/More");
    UIProbe::Press(UIProbe::PointOf("Cover/More"));
    // A hold starts to repeat after 0.85 seconds; the next second brings about 10 repeats and the
    // one after it about 29.
    EXPECT_EQ(repeatsIn(0.85f), 0);
    EXPECT_NEAR(repeatsIn(1), 10, 1);
    EXPECT_NEAR(repeatsIn(1), 29, 2);
    // Stops the repeats while the button is still held. The release clears the flag again, so the
    // next hold can repeat.
    button.longPressStop = true;
    EXPECT_EQ(repeatsIn(0.5f), 0);
    UIProbe::LetGo();
    EXPECT_FALSE(button.longPressStop);
    // The one click is the short one made before the hold; both releases, however, reach the
    // script.
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Seen(), "uu");
}

TEST_F(SmallWidgets, AListItemMovesOnlyToAnEmptySlot) {
    RectTransform &home = Box("A", {-200, 0}), &taken = Box("B", {0, 0}), &empty = Box("C", {200, 0});
    // The tag marks a box as a slot. "NoSlot" goes without it, and "B" is taken because it has a
    // child.
    for (RectTransform* slot : {&home, &taken, &empty})
        slot->GetObject().SetTag("ArenaTankItem");
    RectTransform::Create("Occupant", &taken);
    Box("NoSlot", {0, 200});
    auto& item = Box("Item", {0, 0}, &home).GetObject().AddComponent<ArenaTankItem>();
    item.canvasParent = m_Cover;
    // The empty slot must come last: each drag starts at "A", where the item is again after the
    // two refused drops.
    for (const auto& [to, parent] : {std::pair("Cover/B", &home), {"Cover/NoSlot", &home}, {"Cover/C", &empty}}) {
        UIProbe::Drag(UIProbe::PointOf("Cover/A"), UIProbe::PointOf(to));
        EXPECT_EQ(item.GetTransform().Parent(), parent) << to;
        EXPECT_EQ(item.GetTransform().LocalPosition(), Vec3(0)) << to;
    }
}

TEST_F(SmallWidgets, ADraggedTankButtonTellsItsScriptAndDoesNotClick) {
    Lua("UIEquipmentV2 = { BeginDrag = function() seen = 'begun' end }");
    RectTransform& box = Box("Tank", {0, 0});
    const RectTransform& group = Box("TankGroup", {0, 0}, &box);
    // Goal just marks a point on the screen; if it caught rays, it could take touches meant for
    // the tank.
    Box("Goal", {40, 0}).GetComponent<Image>()->SetCatchesRays(false);
    box.GetObject().AddComponent<TankUIDragButton>().OnClick.Add([] { ADD_FAILURE() << "clicked"; });
    UIProbe::Drag(UIProbe::PointOf("Cover/Tank"), UIProbe::PointOf("Cover/Goal"));
    EXPECT_NEAR(group.LocalPosition().x, 40, 0.5f);
    EXPECT_EQ(group.LocalPosition().z, 0);
    EXPECT_EQ(Seen(), "begun");
    // The script table defines BeginDrag alone, so the end of the drag has to log the missing
    // function and carry on.
    EXPECT_TRUE(m_Log.Has("UIEquipmentV2.EndDrag is missing"));
}

TEST_F(SmallWidgets, ABoardTankStaysOnTheFloor) {
    Lua("function ArenaModel.BeginDragTank() end; function ArenaModel.EndDragTank(id) seen = 'put ' .. id end");
    auto& tank = SceneObject::Create("Tank").AddComponent<ArenaDragTank>();
    tank.SetPostionList(7);
    const Camera& camera = *Camera::Main();
    // Lies 20 units straight ahead of the camera, so a ray through its screen point meets the
    // floor placed there.
    const Vec3 spot = camera.GetTransform().Position() + camera.GetTransform().Forward() * 20.0f;
    SceneObject& floor = SceneObject::Create("Floor");
    floor.SetLayer(LayerManager::FloorLayerId);
    floor.GetTransform().SetPosition(spot);
    floor.AddComponent<BoxCollider>();
    // The listener stays on the battle's event after this test body ends, so it shares ownership
    // of the list instead of referring to a local.
    const auto taken = std::make_shared<std::vector<int>>();
    Battle().PvpExitBattleEvent.Add([taken](int id) { taken->push_back(id); });

    PointerEvent event;
    event.Position = Vec2(camera.WorldToScreenPoint(spot));
    tank.OnBeginDrag(event);
    tank.OnDrag(event);
    // With the floor gone the pointer hits nothing, and the tank must stay at its last place on
    // it.
    floor.SetActive(false);
    tank.OnDrag(event);
    EXPECT_LT(glm::distance(tank.GetTransform().Position(), spot), 1);
    tank.OnPointerClick(event);
    tank.OnEndDrag(event);
    EXPECT_EQ(Seen(), "put 7");
    tank.OnPointerClick(event);
    // The click during the drag was ignored and just the one after it raised the event, so 7
    // appears once.
    EXPECT_EQ(*taken, std::vector{7});
}

TEST_F(SmallWidgets, TheLoadingCoverShowsAfterASecond) {
    RectTransform& ani = Box("Ani", {0, 0});
    const Image& shade = *Box("bg", {0, 0}, &ani).GetComponent<Image>();
    const RectTransform& spinner = Box("LoadingImage", {0, 0}, &ani);
    auto& dialog = m_Cover->GetObject().AddComponent<UILoadingDialog>();
    dialog.OnCreate();
    dialog.OnOpen();
    // The cover has to appear even while game time stands still.
    Time::SetTimeScale(0);
    Wait(0.9f);
    // Still fully transparent at 0.9 seconds, so a short load shows no flash of the shade.
    EXPECT_EQ(shade.GetColor().a, 0);
    Wait(2.6f);
    EXPECT_FLOAT_EQ(shade.GetColor().a, 0.88f);
    dialog.OnClose();
    Wait(0.5f);
    EXPECT_NEAR(spinner.LocalEulerAngles().z, 90, 4);
    // The time scale is global and would otherwise stay at zero for whatever runs next.
    Time::SetTimeScale(1);
}

} // namespace
