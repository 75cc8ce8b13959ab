/*
 * Two components for trying things out by keyboard. One opens in-game panels from a key table,
 * plus a wheel filled with sample prizes; the other takes a target through world, screen and
 * parent space, logs the steps and moves an image to the result. Both poll the keys each frame.
 */
#include "presentation/widgets/DeveloperKeys.h"

#include "battle/state/StageGateStoreLuaData.h"
#include "engine/core/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/window/Input.h"
#include "framework/ui/UIManager.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

struct PanelKey {
    Key Pressed;
    std::string_view Panel;
    UIOpenType OpenType = UIOpenType::Replace;
};

constexpr PanelKey PanelKeys[] = {
    {Key::Q, ViewConst::prefab_UIInGameAladDialog},
    {Key::W, ViewConst::prefab_UIInGameDevilFactoryDialog},
    {Key::E, ViewConst::prefab_UIInGameRandomSkillDialog},
    {Key::R, ViewConst::prefab_UIInGameSkillShop},
    {Key::T, ViewConst::prefab_UIInGameTrainFactoryDialog},
    {Key::X, ViewConst::prefab_UIDamageRecord},
    {Key::P, ViewConst::prefab_UIBuyIngotDialog, UIOpenType::Stack},
};

/// Six free prizes, one for each sector of the wheel.
std::shared_ptr<StageGateStoreLuaData> SampleStore() {
    auto store = std::make_shared<StageGateStoreLuaData>();
    store->index = 3;
    store->storeType = 1;
    // Runs from 1001 with 2 up to 1006 with 7, so that each entry can be told from the others.
    for (int i = 0; i < 6; ++i)
        store->itemList.push_back(std::make_shared<StageStoreItemLuaData>(0, 0, 1001 + i, 2 + i));
    return store;
}

} // namespace

void InGamePageTesty::OnFrame(float) {
    // There is no early exit, so several keys pressed in the same frame each open their panel.
    for (const PanelKey& entry : PanelKeys)
        if (Input::WasPressed(entry.Pressed))
            UIManager::ShowUI(entry.Panel, entry.OpenType);
    // Kept out of the table because this panel also needs a store passed as an argument.
    if (Input::WasPressed(Key::Y))
        UIManager::ShowUI(ViewConst::prefab_UIInGameTurntableDialog, UIOpenType::Stack, {}, {ToValue(SampleStore())});
}

void TestNoviceGuide::Describe(TypeBuilder<TestNoviceGuide>& type) {
    type.Base<Component>().Field("target", &TestNoviceGuide::target).Field("image", &TestNoviceGuide::image);
}

void TestNoviceGuide::OnAwake() {
    LoggerHelper::Log("3.4");
    LoggerHelper::Log("3");
}

void TestNoviceGuide::OnFrame(float) {
    if (!Input::WasPressed(Key::A) || !target || !image)
        return;
    const Canvas* canvas = Canvas::Above(target.Get());
    // Stays null without a canvas above the target, and the conversions below then get no camera.
    const Camera* camera = canvas ? canvas->EventCamera() : nullptr;
    const RectTransform* parent = RectTransform::Of(target->Parent());
    const Vec3 own = target->LocalPosition();
    const Vec3 world = target->Position();
    const Vec2 screen = RectTransform::WorldToScreen(world, camera);
    // Falls back to the target's own local position if it has no RectTransform parent or the
    // screen point can't be converted.
    const Vec2 local = parent ? parent->ScreenToLocal(screen, camera).value_or(Vec2(own)) : Vec2(own);

    LoggerHelper::LogFormat("({:.2f}, {:.2f}, {:.2f})", own.x, own.y, own.z);
    LoggerHelper::Log("------");
    LoggerHelper::LogFormat("({:.2f}, {:.2f}, {:.2f})", world.x, world.y, world.z);
    LoggerHelper::LogFormat("screen ({:.2f}, {:.2f})", screen.x, screen.y);
    LoggerHelper::LogFormat("shuchu ({:.2f}, {:.2f})", local.x, local.y);
    // The point is in the space of the target's parent, so the image lands on the target only if
    // its own parent shares that space. Depth is set to 0.
    image->SetLocalPosition(Vec3(local, 0));
}
